#pragma once

#include <QtCore/QCoreApplication>
#include <map>
#include <memory>

#include "common/base/change_count.h"
#include "tarvik/model/settings/app_settings.h"

class CEffectsFile;
class CSettingsKeeper;
template <class Owner>
class SettingsKey;

/// All settings of the desk and its effect library. The main window owns the one object; GetOptions() finds it.
class COptionsStore : public CAppSettings {
public:
    /// The files lie in `folder`, beside the program.
    explicit COptionsStore(const QString &folder = QCoreApplication::applicationDirPath());
    ~COptionsStore();

    /// Reads the settings file and the effect library. What is missing or damaged keeps its default.
    void Load();
    /// Writes both; an old file stays when the new one can't be written, and `error` says why. Lines that nobody knows
    /// are written again. A file that couldn't be read is kept beside the new one, as ".old".
    bool Save(QString *error = nullptr);
    /// Hands over what has changed since the last call.
    void Keep(CSettingsKeeper &keeper);

    void SetLockPassword(const QString &password);  // empty for none
    bool CheckLockPassword(const QString &password) const;

    // --- While the program runs

    bool dmxEditOutput = true;      // what is edited reaches the output
    bool dmxEditOutputPrev = true;  // the same before the last change
    int triggerDlgTab = 1;
    bool learnsDmxTriggers = false;  // the trigger dialog takes faders of the DMX input
    enum Dialog { PatchDialog, TriggerDialog, BpmDialog, AddressDialog, PositionDialog };
    std::array<QRect, 5> dialogRects;
    QByteArray sceneEditorState;
    int subGroupsLastMode = 0;

    // --- Stored

    bool startScenes = true;     // opening a show starts what played when it was saved
    bool startSpServer = false;  // the server of the remote programs
    struct {
        bool on = true;
        int volume = 100;  // percent
    } sound;
    struct {
        int baudRate = 9600, byteSize = 8;
        int parity = 0;    // none, odd, even, mark, space
        int stopBits = 0;  // one, one and a half, two
    } rs232;
    struct {
        int height = -1;
        bool onTop = false;
    } liveOptionsWindow;
    struct {
        int currentPage = 0;
        int currentTab = 0;
        bool pagesTabs = true, fixturesTabs = true, timelineTabs = true;
        bool livePanel = false;
        bool sideBySide = true;
        QVector<int> outerSplitterSizes, innerSplitterSizes;
    } windowParams;
    std::array<QRect, 5> toolWindows;  // of the tabs that float: presets, cursors, live commands, fading, time line
    struct {
        int mode = 0;  // hidden, docked, dialog
        bool releaseMode = true;
        QVector<int> sizes;
        QRect rect;
    } subGroups;
    QRect offsetWindow;
    bool triggerWindowCloses = false;  // after a trigger was learned; key "TriggerWnd"

    static constexpr int kToolsInLivePanel = 2;  ///< the one flag that is no lock
    /// Flags 0 and 1 guard the features 1 and 2, and 3 to 17 those of the same number.
    std::array<bool, 18> lockFlags{false, false, true};
    bool &LockFlag(int feature) { return lockFlags[size_t(feature > kToolsInLivePanel ? feature : feature - 1)]; }

    /// The triggers of the global commands, group by group.
    enum Command {
        ReleaseScenes,
        ReleaseEffects,
        ReleaseLive,
        ReleaseCommands,
        ReleaseAll,
        DmxMute,
        BlackOut,
        BeamOn,
        Pause,
        Dimmer,
        Speed,
        Phasing,
        CommonBlackOut,
        CommonBeamOn,
        CommonNext,
        CommonPause,
        CommonDimmer,
        CommonSpeed,
        PlayFading,
        StopFading,
        CursorFading,
        PlayTimeLine,
        StopTimeLine,
        GoTimeLine,
        PrevTimeLine,
        NextTimeLine
    };
    static constexpr int kCommands = 26;
    std::array<CTriggerSet, kCommands> commandTriggers;
    /// These, and those of the beat.
    QVector<CTriggerSet *> CommandSets();

    struct {
        bool in = false, out = false;
        int rate = 1;  // 24, 25 or 30 frames a second
    } midiTimeCode;

    std::map<int, std::unique_ptr<CEffect>> effectLibrary;  // what the user applied last, by EffectType
    CChangeCount effectChanges;                             // of the library

private:
    static const std::vector<SettingsKey<COptionsStore>> &Keys();
    QByteArray Content();
    bool PutUnreadAside(QString *error);
    void LoadEffectLibrary();
    std::shared_ptr<const CEffectsFile> EffectLibraryFile();

    QString lockPassword;        // protected; that of an older file is in the clear until it is saved
    SettingsLines unknownLines;  // of the file
    bool settingsUnreadable = false;
    const QString effectLibraryPath;
    bool effectLibraryRead = false;  // what lies there is known, so that it may be replaced
};
