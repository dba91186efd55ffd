/*
 * Connects the desk's parts and passes calls between them. The constructor builds the members,
 * loads the settings, opens the MIDI devices, sets the global hooks and offers the commands; the
 * destructor takes the hooks back after the windows are gone. Most other methods hand a call to
 * one member or to every window. Those that need a certain window check its pointer first, so a
 * call that comes before CStartRoad has built the windows is dropped.
 */
#include "tarvik/shell/tarvik.h"

#include <QApplication>
#include <QCloseEvent>
#include <QFileInfo>

#include "common/base/texts.h"
#include "common/widgets/program/single_instance.h"
#include "common/windows/shell/splash.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/shell/close_road.h"
#include "tarvik/shell/links/error_rows.h"
#include "tarvik/shell/triggers/trigger_dialog.h"
#include "tarvik/widgets/program_look.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/widgets/sliders/trigger_slider.h"
#include "tarvik/widgets/user_lock.h"
#include "tarvik/windows/effects/add_effects_dlg.h"
#include "tarvik/windows/live/bpm_wnd.h"
#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/presets_window.h"
#include "tarvik/windows/time_line_window.h"

// Members are built in the order of their declaration in the class, not in the order of this list,
// so moving one means moving its declaration. Many receive *this while the window is only partly
// built and must not call into it yet.
Tarvik::Tarvik(const QString &fileToOpen)
    : ftdi(MakeSystemFtdiDriver()),
      devices(DeviceManagerOptions::ForDesk(), TestDeviceKeys(), SystemUsbBus(), ftdi.get()),
      midiIn(midiInChoices),
      midiOut(midiOutChoices),
      commands(*this),
      ticker(windows),
      lock(*this),
      errorIcons(options.errorFlags, DeskErrorRows()),
      links(*this, devices, errorIcons),
      visualiser(links, commands, ticker),
      remote(windows, links, commands),
      feedback(midiIn, midiOut, serial),
      triggerEditing(*this),
      dispatcher(windows, commands),
      triggerSources(dispatcher, triggerEditing, windows, commands),
      notices(windows, remote),
      live(windows, remote),
      releases(commands),
      editing(windows, commands, releases),
      beats(beatDetector, commands, *this),
      audio(beatDetector, *this),
      triggerFiles(*this),
      filedShow(*this, windows, devices, ticker, lock, triggerFiles),
      file(*this, filedShow, commands.RecentFiles(), {"ol3", {"ol1", "ol2", "ol3", "vns", "vnp"}, {}},
           {options.autoSave, options.lastShow.path, options.lastShow.recent}),
      imports(*this, windows, filedShow, file),
      patchExport(*this),
      sceneAdder(*this, windows),
      dialogs(*this, downloads, devices),
      optionsRoad(*this),
      panes(*this, commands),
      startRoad(*this, fileToOpen),
      published(document, options, *this),
      publishedWindow(*this) {
    const Branding &branding = GetBranding();
    LoadTranslations(QStringLiteral(":/Tarvik/Resources/"));
    CSkinManager::Load(branding.skin);
    SetTheme(&GetSkinTheme());
    GetSkinTheme().SetMainWindow(this);
    const auto takeColors = [this] { state.newColors = GetNewColors(); };
    takeColors();
    // Qt calls these two in the order of their connection, so state.newColors is fresh when
    // Retranslate tells the windows.
    connect(&GetSkinTheme(), &CTheme::changed, this, takeColors);
    connect(&GetSkinTheme(), &CTheme::changed, this, &Tarvik::Retranslate);
    // The font, the stay-on-top flag, the MIDI ports and the time code rate below are read from
    // the options, so they must come after this.
    options.Load();
    ApplyProgramFont(options.themeFont);

    SetSplashPicture(branding.splashPicture);
    setWindowIcon(QIcon(branding.windowIcon));
    setWindowTitle(branding.displayName);
    setWindowFlag(Qt::WindowStaysOnTopHint, options.stayOnTop);
    setFocusPolicy(Qt::StrongFocus);

    // The choices were handed to the MIDI managers when those were built; they have to be filled
    // before OpenDevices.
    midiInChoices.Take(options.midiIn);
    midiOutChoices.Take(options.midiOut);
    midiIn.OpenDevices();
    midiOut.OpenDevices();
    midiOut.SetTimeCodeRate(options.midiTimeCode.rate);
    triggerSources.Connect(midiIn);
    triggerEditing.makeDialog = MakeTriggerDialog;
    // This hook and the next are global and hold this window's pointer, so the destructor has to
    // clear them.
    SetTriggerEditing([this](CTriggerSet &set) { return triggerEditing.EditTriggerOnAlt(set); });
    SetLockCheck([this](int feature) { return lock.CheckLock(feature); });
    // Has to be set before OfferCommands, which offers the beat window only if there is a way to
    // make it.
    beats.makeWindow = [](QWidget *parent) { return new CBPMWnd(parent); };
    connect(&filedShow, &CFiledShow::showOpened, &links, &CDeviceLinks::TakeShowNodes);
    connect(&filedShow, &CFiledShow::showOpened, &remote, &CRemoteLink::TakeShowLevels);
    // A changed show or patch goes to the visualiser and the remote clients. ScenesChanged only
    // marks the list for the next tick, while the commands and the colour are sent from here.
    connect(&filedShow, &CFiledShow::showChanged, this, [this] {
        visualiser.Send3DPatch();
        remote.ScenesChanged();
        remote.SendCommands();
        remote.SendColor();
    });
    OfferCommands();
}

// The DMX thread goes first, while all it was given still exists. Then the child widgets are
// deleted by hand, ahead of the members they use, which C++ would otherwise destroy before QWidget
// deletes its children. Only direct children are listed: each deletes its own, so a deeper list
// would hold pointers that are already gone.
Tarvik::~Tarvik() {
    dmxThread.reset();
    // Windows still use the show, the settings and this one while they go.
    qDeleteAll(findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly));
    // Cleared only now, as windows may still ask for the lock or the trigger editing while they
    // go.
    SetLockCheck({});
    SetTriggerEditing({});
    GetSkinTheme().SetMainWindow(nullptr);
}

// Messages are dropped, not kept, before the desk has started, while it is busy and while a modal
// dialog is open. "-F5" presses the key named "F5"; a text that begins with a dash is never tried
// as a file. Other text must name an existing file, or nothing happens.
void Tarvik::HandleMessage(const QString &text) {
    if (!state.started || state.busy || QApplication::activeModalWidget()) {
        return;
    }
    if (text.startsWith('-')) {
        triggerSources.PressNamedKey(text.mid(1));
    } else if (QFileInfo(text).isFile()) {
        BringToFront(*this);
        file.OpenNamed(text);
    }
}

// What the show tells

void Tarvik::SceneStarted(CPage &page, CScene &scene) {
    notices.SceneStarted(page, scene);
}

void Tarvik::SceneEnding(CPage &page, CScene &scene) {
    notices.SceneEnding(page, scene);
}

void Tarvik::SceneEnded(CPage &page, CScene &scene) {
    notices.SceneEnded(page, scene);
}

void Tarvik::CommandRun(CPage &page, CTriggerButtonData &button, bool on) {
    notices.CommandRun(page, button, on);
}

void Tarvik::ViewsOutdated(Views views) {
    editing.ViewsOutdated(views);
}

void Tarvik::StepsEdited(int kind, const QString &name) {
    editing.StepsEdited(kind, name);
}

void Tarvik::SceneGone(CScene &scene) {
    windows.ForEach(&CDeskWindow::SceneGone, scene);
}

void Tarvik::RunButton(CPage &page, CTriggerButtonData &button, bool on) {
    if (windows.pages) {
        windows.pages->RunButton(page, button, on, false);
    }
}

void Tarvik::TimeLineGoTo(int ms) {
    if (windows.timeLine) {
        windows.timeLine->GoTo(ms);
    }
}

void Tarvik::TimeLineGoToMarker(CTimeMarker &marker) {
    if (windows.timeLine) {
        windows.timeLine->GoToMarker(marker);
    }
}

void Tarvik::TimeLineStop() {
    if (windows.timeLine) {
        windows.timeLine->StopPlaying();
    }
}

void Tarvik::TimeLinePause(bool pause) {
    if (windows.timeLine) {
        windows.timeLine->Pause(pause);
    }
}

void Tarvik::TurnPreset(int set, int channelType, int index, int value, bool toggles) {
    if (windows.presets) {
        // set comes as a number but is used as a yes or no: 0 gives false, 1 or 2 gives true.
        windows.presets->TurnPreset(set != 0, channelType, index, value, toggles);
    }
}

void Tarvik::StoreViews() {
    windows.ForEach(&CDeskWindow::StoreView);
    links.StoreShowNodes();
}

// What windows ask for

std::optional<DeskEngine> Tarvik::Engine() {
    // Empty until CStartRoad has made the thread, and again once the destructor has dropped it, so
    // callers must check the result.
    if (!dmxThread) {
        return std::nullopt;
    }
    return DeskEngine{devices, *dmxThread, midiIn, midiOut, serial};
}

// The table is indexed by the number of the SharedAction, so its order must match that enum: 0
// gives AddScene, 6 ReleaseAll, 8 LivePanel. A value added to the enum needs its entry at the same
// position.
QAction *Tarvik::Action(SharedAction action) {
    static constexpr Command kCommands[] = {Command::AddScene,       Command::AddTrigger,  Command::ReleaseScenes,
                                            Command::ReleaseEffects, Command::ReleaseLive, Command::ReleaseCommands,
                                            Command::ReleaseAll,     Command::DmxMute,     Command::LivePanel};
    return &commands[kCommands[int(action)]];
}

// The windows and the visualiser hear of the new patch before the default effects for it are made.
void Tarvik::PatchChanged(const PatchNews &news) {
    state.showChanges.Add();
    windows.ForEach(&CDeskWindow::PatchChanged);
    visualiser.Send3DPatch();
    CreateDefaultEffects(news, this);
}

void Tarvik::ConvertEffectToScene(CPage &page, CEffectScene &running) {
    sceneAdder.ConvertEffectToScene(page, running);
}

void Tarvik::Retranslate() {
    commands.Retranslate();
    // A theme change can come while the wizard is still open, before there are any tools.
    if (tools) {
        tools->Retranslate();
    }
    windows.ForEach(&CDeskWindow::LanguageChanged);
}

// Events

void Tarvik::keyPressEvent(QKeyEvent *event) {
    triggerSources.PressKey(*event);
}

// CCloseRoad decides. If it refuses, the event is ignored, the window stays and closed() isn't
// emitted. A cancelled wizard ends up here too.
void Tarvik::closeEvent(QCloseEvent *event) {
    event->setAccepted(CCloseRoad(*this).Close());
    if (event->isAccepted()) {
        emit closed();
    }
}
