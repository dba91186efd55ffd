#pragma once

#include <QCoreApplication>
#include <map>
#include <memory>
#include <optional>

#include "common/files/settings_keeper.h"
#include "grelmo/project/forward.h"
#include "grelmo/project/settings/app_settings.h"

enum class EffectType;
template <class Owner>
class SettingsKey;

/// What the owner can lock with a password. The numbers are stored.
enum LockFeature {
    kLockClose = 1,
    kLockOptions,
    kLockEditButtons,  // and matrices
    kLockAddButtons,   // and removing them
    kLockMoveButtons,
    kLockLayout,  // never asks: the docks stay where they are
    kLockPlayTimeLine,
    kLockEditTimeLine
};

struct VideoOutputParams {
    enum DisplayMode { Stretch, Adjust, Center };

    bool dvi = false;  // one pixel of the matrix is one of the screen
    bool stayOnTop = true;
    bool maximized = false;
    QRect rect;
    int displayMode = Adjust;
};

/// All settings of the mapper: those of CAppSettings, and the options of views, editors, triggers and stand-alone
/// windows. The main window owns the one object; GetOptions() finds it.
class COptionsStore : public CAppSettings {
public:
    /// The file lies in `folder`, beside the program.
    explicit COptionsStore(const QString &folder = QCoreApplication::applicationDirPath());
    ~COptionsStore();

    /// What is missing or damaged keeps its default.
    void Load();
    /// The old file stays when the new one can't be written, and `error` says why.
    bool Save(QString *error = nullptr);
    /// Hands them over if they have changed since the last call.
    void Keep(CSettingsKeeper &keeper) { keeper.Keep(path, Content()); }

    void SetLockPassword(const QString &password);  // empty for none
    bool CheckLockPassword(const QString &password) const;
    bool &LockFlag(LockFeature feature) { return lockFlags[size_t(feature - kLockClose)]; }

    /// Of one matrix. Makes them where there are none yet. The reference holds until another output's are made.
    VideoOutputParams &VideoOutput(int number);
    /// Of all matrices together. Older settings have it behind those of the single ones, so it depends on their number.
    VideoOutputParams &WholeOutput(int matrices);

    /// The sets of all commands: time line, transitions, beats. No other control may share a trigger with them.
    QVector<CTriggerSet *> CommandTriggers();

    // --- Stored
    struct {
        int zoom = 1000, x = 0, y = 0;  // of the 2D view, in hundredths
        bool showIntensity = true;
    } view;
    bool rendering = true;  // the matrix views paint
    bool staticFades = false;
    bool triggerWindowCloses = false;  // after a trigger was learned
    struct {
        CTriggerSet play, stop, go, previous, next, addMarker;
    } timeLineTriggers;
    struct {
        bool in = false, out = false;
        int rate = 1;  // 24, 25 or 30 frames a second
    } midiTimeCode;
    struct {
        CTriggerSet play, playBack, pause, slider;
    } transitionTriggers;
    struct {
        std::array<quint8, 7> modes{0, 1, 2, 3, 4, 5, 6};  // 255 for none
        /// Play, colour, speed, dimmer, one unused, white, warm white, UV.
        std::array<int, 8> functions{1, 1, 1, 1, 0, 0, 0, 0};
        int animationDelay = 4;  // seconds
        std::array<bool, 15> animations{};
    } standAlone;
    std::array<QRgb, 8> saColors{0xFF0000FF, 0xFFFF00FF, 0xFFFF0000, 0xFFFFFF00,
                                 0xFF00FF00, 0xFF00FFFF, 0xFFFFFFFF, 0xFF8CE6FF};
    std::vector<VideoOutputParams> videoOutputs;
    std::optional<VideoOutputParams> wholeOutput = VideoOutputParams();  // none until older settings were asked for it
    QRect sceneEditorRect;

    // --- While the program runs
    bool previewOutput = true;                                   // what the curve and pan/tilt editors try goes out
    std::map<EffectType, std::unique_ptr<CEffect>> lastEffects;  // what the user applied last
    bool learnsDmxTriggers = false;                              // the trigger dialog takes faders of the DMX input
    int triggerDlgTab = 1;
    enum Dialog { TriggerDialog, ButtonEditor, ViewOptionsDialog, PatchDialog, OptionsDialog, ShortcutsDialog };
    std::array<QRect, 6> dialogRects;
    struct WhiteAutomation {
        int mode = 0;
        std::array<int, 3> values{100, 100, 100};  // -1 for unused
    };
    std::array<WhiteAutomation, 3> whiteAutomation;  // white, warm white, UV

private:
    static const std::vector<SettingsKey<COptionsStore>> &Keys();
    QByteArray Content();

    const QString path;
    QString lockPassword;  // protected; that of an older file is in the clear until it is saved
    std::array<bool, kLockEditTimeLine> lockFlags{};
};

/// Never null: fresh settings stand in while none are published.
COptionsStore *GetOptions();

/// Publishes the settings for as long as it lives.
class CPublishedOptions {
public:
    explicit CPublishedOptions(COptionsStore &options);
    ~CPublishedOptions();
    Q_DISABLE_COPY(CPublishedOptions)
};
