/*
 * Declares the main window as a set of members held by value, which are destroyed in the reverse
 * of their declared order. Windows see it through CDesk and CMainWnd, whose overrides return a
 * member or hand the call to one. CStartRoad works on the public members directly and fills what
 * stays empty after construction: the window pointers, the tools and the DMX thread.
 */
#pragma once

#include <QMainWindow>

#include "common/devices/late_devices.h"
#include "common/files/settings_keeper.h"
#include "common/media/beat_detector.h"
#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/midi/midi_watch.h"
#include "common/network/download_manager.h"
#include "common/serial/rs232_manager.h"
#include "common/windows/files/open_file.h"
#include "common/windows/shell/error_icons.h"
#include "common/windows/shell/trigger_output.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/files/filed_show.h"
#include "tarvik/shell/files/patch_export.h"
#include "tarvik/shell/files/show_imports.h"
#include "tarvik/shell/files/trigger_files.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/frame/options_road.h"
#include "tarvik/shell/frame/pane_layout.h"
#include "tarvik/shell/frame/scene_adder.h"
#include "tarvik/shell/frame/tool_dialogs.h"
#include "tarvik/shell/frame/tool_tabs.h"
#include "tarvik/shell/frame/user_lock.h"
#include "tarvik/shell/links/audio_choice.h"
#include "tarvik/shell/links/device_links.h"
#include "tarvik/shell/links/remote_link.h"
#include "tarvik/shell/links/visualiser_link.h"
#include "tarvik/shell/playing/beat_clock.h"
#include "tarvik/shell/playing/edit_state.h"
#include "tarvik/shell/playing/live_controls.h"
#include "tarvik/shell/playing/release_commands.h"
#include "tarvik/shell/playing/scene_notices.h"
#include "tarvik/shell/start_road.h"
#include "tarvik/shell/ticker.h"
#include "tarvik/shell/triggers/trigger_dispatcher.h"
#include "tarvik/shell/triggers/trigger_editing.h"
#include "tarvik/shell/triggers/trigger_sources.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"

// Only declared here. std::unique_ptr needs the full type to delete it, so the constructor and
// destructor stay in tarvik.cpp, which includes dmx_thread.h.
class CDmxThread;

/// The main window of the desk. It owns the show, the settings, the managers and an object for each concern, and only
/// hands on: what the show tells the desk, what the windows ask of it, and the keys.
///
/// The constructor starts no thread, timer or socket; CStartRoad does, once the user has chosen the interfaces.
class Tarvik : public QMainWindow, public CDesk, public CMainWnd {
    Q_OBJECT

public:
    // The path goes to startRoad, which opens it only if it names an existing file, and otherwise
    // turns to the last show or a new one.
    explicit Tarvik(const QString &fileToOpen = {});
    ~Tarvik() override;

    /// Another start of the program sends a show file, or a key: "-F5".
    void HandleMessage(const QString &text);

    // Each member only uses those above it when it is built.

    CShow document;
    COptionsStore options;
    CSettingsKeeper settingsKeeper;
    // Above devices, which gets the raw pointer from it: the driver is built before them and
    // outlives them.
    const std::unique_ptr<FtdiDriver> ftdi;
    CDeviceManager devices;
    CLateDevices lateDevices{devices,
                             {options.localAddresses.devices, options.linkCards[Connection::Network],
                              options.devicesOpen, options.deviceConfigs, options.devicesInUse}};
    MidiPortChoices midiInChoices, midiOutChoices;
    CMidiInManager midiIn;
    CMidiOutManager midiOut;
    // Idle until CStartRoad::StartInputs starts it with a handler for the MIDI error icon.
    CMidiWatch midiWatch{midiIn, midiOut};
    // Gets its line settings and ports in CStartRoad::StartInputs, not in the constructor.
    CRS232Manager serial;
    // Shared by beats and audio, which are both built on it.
    CBeatDetector beatDetector;
    CDownloadManager downloads;

    // Its window pointers stay null until CStartRoad::BuildWindows, so code that may run earlier
    // checks them.
    CDeskWindows windows;
    // Filled by OfferCommands at the end of the constructor; CStartRoad calls Build later, before
    // it makes the windows.
    CMainActions commands;
    // Its steps are set in CStartRoad::StartInputs, and it starts after the first show is open.
    CTicker ticker;
    CUserLock lock;
    // Fed from several sides: late interfaces that are missing, the MIDI watch, lost serial ports
    // and the device links.
    CErrorIcons errorIcons;
    CDeviceLinks links;
    CVisualiserLink visualiser;
    CRemoteLink remote;
    CTriggerOutput feedback;
    CTriggerEditing triggerEditing;
    CTriggerDispatcher dispatcher;
    // Where the inputs meet: keys from keyPressEvent, named keys from HandleMessage, MIDI and
    // serial through Connect, and DMX input in a step of the ticker.
    CTriggerSources triggerSources;
    CSceneNotices notices;
    CLiveControls live;
    CReleaseCommands releases;
    CEditState editing;
    CBeatClock beats;
    CAudioChoice audio;
    CTriggerFiles triggerFiles;
    // Above file, which is built on it. Its signals tell the links, the visualiser and the remote
    // clients of an opened or changed show.
    CFiledShow filedShow;
    COpenFile file;
    CShowImports imports;
    CPatchExport patchExport;
    CSceneAdder sceneAdder;
    CToolDialogs dialogs;
    COptionsRoad optionsRoad;
    CPaneLayout panes;
    // Retranslate can run before the start road sets this, so it checks the pointer.
    std::unique_ptr<CToolTabs> tools;  // while the desk has tools
    CStartRoad startRoad;
    // Null until CStartRoad::FinishStartUp. The destructor resets it by hand, since it deletes the
    // windows in its body, before any member would go by itself.
    std::unique_ptr<CDmxThread> dmxThread;  // from the start road on

    // What the show tells
    void SceneStarted(CPage &page, CScene &scene) override;
    void SceneEnding(CPage &page, CScene &scene) override;
    void SceneEnded(CPage &page, CScene &scene) override;
    void CommandRun(CPage &page, CTriggerButtonData &button, bool on) override;
    void ViewsOutdated(Views views) override;
    void StepsEdited(int kind, const QString &name) override;
    void SceneGone(CScene &scene) override;
    void RunButton(CPage &page, CTriggerButtonData &button, bool on) override;
    void TimeLineGoTo(int ms) override;
    void TimeLineGoToMarker(CTimeMarker &marker) override;
    void TimeLineStop() override;
    void TimeLinePause(bool pause) override;
    void TurnPreset(int set, int channelType, int index, int value, bool toggles) override;
    void StoreViews() override;

    // What windows ask for
    UserLock &Lock() override { return lock; }
    TriggerEditing &Triggers() override { return triggerEditing; }
    TriggerOutput &Feedback() override { return feedback; }
    LiveControls &Live() override { return live; }
    Releases &Release() override { return releases; }
    DeskEditing &Editing() override { return editing; }
    BeatClock &Beats() override { return beats; }
    DeviceLinks &Links() override { return links; }
    SwitchedLink &RemoteServer() override { return remote; }
    SwitchedLink &Visualiser() override { return visualiser; }
    AudioDevices &Audio() override { return audio; }
    std::optional<DeskEngine> Engine() override;
    CDeskWindows &Windows() override { return windows; }
    QAction *Action(SharedAction action) override;
    void AutoSave() override { file.SaveByItself(); }
    void PatchChanged(const PatchNews &news) override;
    void ScenesChanged() override { remote.ScenesChanged(); }
    void ConvertEffectToScene(CPage &page, CEffectScene &running) override;
    void OpenManual(int index) override { dialogs.OpenManual(index); }
    void UpdateSoftware() override { dialogs.UpdateSoftware(); }
    // Goes through QWidget::close and so through closeEvent, which may refuse.
    void Close() override { close(); }
    void Maximize() override { panes.Maximize(); }
    void Minimize() override { panes.Minimize(); }

    void Retranslate();

signals:
    // Emitted from closeEvent, and only when the close was accepted.
    void closed();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    // Called last in the constructor, because some offers depend on what was set up before.
    void OfferCommands();

    // Declared last, so these two are built when all members above exist and are gone before any
    // of those is destroyed.
    CPublished published;
    CPublishedMainWnd publishedWindow;
};
