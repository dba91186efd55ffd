/*
 * Brings the mapper up after the wizard, in an order in which each step finds what it needs. The
 * DMX thread object is made first, because networks and trigger editing take it; then come
 * commands, docks and inputs, then the first project and the window, and only then do the ticker
 * and the thread run. What may open a box is put off until the event loop has control. Many
 * callbacks keep a pointer to this object, so it has to live for as long as the mapper can call
 * them.
 */
#include "grelmo/shell/start_road.h"

#include <QDeadlineTimer>
#include <QFileInfo>
#include <QScreen>
#include <QTimer>

#include "common/widgets/program/screen_place.h"
#include "common/widgets/program/window_places.h"
#include "common/windows/shell/program_commands.h"
#include "common/windows/shell/splash.h"
#include "grelmo/effects/gl/gl_thread.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/shell/close_road.h"
#include "grelmo/shell/frame/stand_alone_mode.h"
#include "grelmo/shell/grelmo.h"
#include "grelmo/shell/links/time_line_link.h"
#include "grelmo/windows/beat/dock_bpm_wnd.h"
#include "grelmo/windows/matrices/matrix_commands.h"
#include "grelmo/windows/output/video_outputs.h"
#include "grelmo/windows/profiles/edit_profile_dlg.h"
#include "grelmo/windows/scenes/dock_scenes_wnd.h"
#include "grelmo/windows/scenes/editor/scene_editing.h"
#include "grelmo/windows/selections/dock_blend_modes_wnd.h"
#include "grelmo/windows/selections/dock_selections_wnd.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"
#include "grelmo/windows/transitions/dock_play_transition_wnd.h"
#include "grelmo/windows/transitions/dock_transitions_wnd.h"
#include "grelmo/windows/triggers/dock_triggers_wnd.h"
#include "grelmo/windows/triggers/shortcut_lists.h"
#include "grelmo/windows/views/dock_matrix_view_wnd.h"
#include "grelmo/windows/views/tools/flat_view_tools.h"
#include "grelmo/windows/wizard/wizard_dlg.h"

namespace {

// The wait for the window manager, in milliseconds, and the width in pixels by which a maximized
// window may fall short of the screen.
constexpr int kManagerPatienceMs = 1000, kWidestFrame = 32;
constexpr double kRestoredShare = 0.8;  // of the screen

/// Returns when the window has its size: docks and pictures would be fitted to a wrong one, and creep with each start.
void ShowMaximized(QWidget &window) {
    const QRect room = window.screen()->availableGeometry();
    // The size for when the user leaves the maximized state: with 1920 by 1080 available it is
    // 1536 by 864, in the middle. It has to be set before showMaximized.
    QRect restored(QPoint(), room.size() * kRestoredShare);
    restored.moveCenter(room.center());
    window.setGeometry(restored);
    window.showMaximized();
    // With 1920 pixels available, a width of 1889 or more counts as maximized.
    const auto fillsScreen = [&] { return window.width() > room.width() - kWidestFrame; };
    const QDeadlineTimer patience(kManagerPatienceMs);
    // The window manager answers through events, so they have to be handled while waiting. User
    // input stays out, as the program is only half started.
    while (!fillsScreen() && !patience.hasExpired()) {
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents, 1);
    }
    if (!fillsScreen()) {  // there is no window manager
        window.setGeometry(room);
    }
}

}  // namespace

void CStartRoad::ShowWizard() {
    wizard = new CWizardDlg(mapper.devices, mapper.midiIn, mapper.midiOut, &mapper);
    // The mapper is the context of both connections, so they end with it.
    QObject::connect(wizard, &CWizardDlg::ok, &mapper, [this] { OnWizardOk(); });
    QObject::connect(wizard, &CWizardDlg::cancel, &mapper, [this] { OnWizardClose(); });
    wizard->Start();
}

void CStartRoad::OnWizardClose() {
    wizard->deleteLater();
    // Nothing has been started yet at this point, so closing is all there is to do.
    mapper.close();
}

void CStartRoad::OnWizardOk() {
    wizard->deleteLater();  // it is still in one of its own functions
    ShowSplashMessage(Translate(Text::Loading));
    // Loading the driver would hold up the first scene.
    CGlThread::ForEffects().Start();
    CGlThread::ForViews().Start();

    // Makes the thread object on which the ticker and the networks depend; it doesn't run until
    // the end of this method.
    StartInterfaces();
    OfferCommands();
    BuildDocks();
    // After BuildDocks, because that offers commands too: recording and adding a matrix.
    mapper.commands.Build();
    mapper.statusIcons.Build(mapper.commands.ToolBar());
    StartInputs();
    const QString first = FirstProject();
    mapper.file.OpenFirst(first);
    // The path is empty here although the last show is wanted, so its file isn't there now. The
    // mapper begins with a new project and opens the file when it appears.
    if (first.isEmpty() && mapper.options.lastShow.openAtStart) {
        mapper.file.OpenWhenItComes(mapper.options.lastShow.path);
    }
    ShowMainWindow();
    CloseSplash();

    // Set before the ticker starts. The put-off steps below test it to see whether the program is
    // still up.
    mapper.isStarted = true;
    mapper.ticker.Start();
    mapper.triggerInputs.Start();
    // By now the first project is open and the window is shown.
    mapper.dmxThread->start(QThread::InheritPriority);
    mapper.settingsKeeper.Start([this] {
        // A busy mapper may be halfway through a change, so nothing is stored then.
        if (!mapper.IsBusy()) {
            CCloseRoad(mapper).StoreSettings();
            mapper.options.Keep(mapper.settingsKeeper);
            mapper.layouts.Keep(mapper.settingsKeeper);
            KeepShapes();
        }
    });
    // From here on boxes may open: the show runs, no splash hides them, and the program can close in order.
    QTimer::singleShot(0, &mapper, [this] {
        if (mapper.isStarted) {
            mapper.networks.StartWanted();
        }
        // Asked again before each step: the one before may have opened a box, and the program may
        // have been closed meanwhile.
        if (mapper.isStarted && mapper.options.remoteServer.startsWithProgram) {
            mapper.remote.SetRunning(true);
        }
        if (mapper.isStarted) {
            mapper.file.TellOfFirst();  // last: the light doesn't wait until somebody has read it
        }
    });
}

void CStartRoad::KeepShapes() {
    CShapes &shapes = mapper.project.shapes;
    if (shapes.changes.HasUnsaved()) {
        // Marked as saved when the copy is taken, so that a change made during the writing counts
        // as unsaved again.
        shapes.changes.SetSaved();
        // The function gets its own copy of the shapes, so later edits don't reach it. The folder
        // is made absolute now, so it no longer depends on the current directory when the function
        // runs.
        mapper.settingsKeeper.Write(
            [shapes, folder = QFileInfo(CShapes::kFolder).absoluteFilePath()] { shapes.SaveCustomShapes(folder); });
    }
}

void CStartRoad::StartInterfaces() {
    mapper.dmxThread = std::make_unique<CDmxThread>(mapper.devices, mapper.triggerInputs, mapper.options.lowRate);
    CDmxThread &thread = *mapper.dmxThread;
    // The universes have to be set before output starts.
    thread.SetUniverses(kUniverses);
    mapper.networks.SetThread(thread);
    mapper.triggerEditing.SetInput(thread.Input());
    mapper.devices.SwitchSaMode(true);
    thread.StartOutput();
    // A device that turns up later needs output to be started once more.
    QObject::connect(&mapper.lateDevices, &CLateDevices::found, &mapper, [&thread] { thread.StartOutput(); });
    QObject::connect(&mapper.lateDevices, &CLateDevices::missing, &mapper.statusIcons, &CErrorIcons::SetMissing);
    const auto &wizard = mapper.options.wizard;
    // With unicast switched off the list is empty, even if addresses are stored.
    mapper.lateDevices.places = mapper.options.unicast.on ? mapper.options.unicast.addresses : QStringList();
    // If the wizard's start page is switched off, the USB flag is true whatever useUsb says. The
    // Ethernet flag follows its own option alone.
    mapper.lateDevices.Start(kUniverses, {wizard.useUsb || !wizard.showStartPage, wizard.useEthernet});
}

void CStartRoad::OfferCommands() {
    CMainActions &commands = mapper.commands;
    COpenFile &file = mapper.file;
    CToolWindows &tools = mapper.tools;
    commands.Offer(Command::New, [&file] { file.New(); });
    commands.Offer(Command::Open, [&file] { file.Open(); });
    commands.Offer(Command::Import, [this] { mapper.imports.ImportScenes(); });
    commands.Offer(Command::Save, [&file] { file.Save(); });
    commands.Offer(Command::SaveAs, [&file] { file.SaveAs(); });
    commands.Offer(Command::RecentFiles, {});
    commands.Offer(Command::Close, [this] { mapper.close(); });
    commands.Offer(Command::DmxLevels, [&tools] { tools.DmxLevels(); });
    commands.Offer(Command::Dimmer, [&tools] { tools.ShowDimmer(); });
    commands.Offer(Command::Options, [&tools] { tools.OnOptions(); });
    commands.Offer(Command::ShortCuts, [this] { ShowShortcuts(&mapper); });
    // Asks for the state at each press, so after a failed start the next press tries again.
    commands.Offer(Command::RemoteServer, [&remote = mapper.remote] { remote.SetRunning(!remote.IsRunning()); });
    commands.Offer(Command::EditProfile, [this] { CEditProfileDlg::Run(&mapper); });
    commands.Offer(Command::Sorvane, [this] { StartSorvane(&mapper); });
    commands.Offer(Command::ShowIp, [this] { ShowLocalAddresses(&mapper, Translate(Text::IpAddress)); });
    commands.Offer(Command::About, [&tools] { tools.About(); });
    if (CToolWindows::HasManual()) {
        commands.Offer(Command::Manual, [&tools] { tools.StartManual(); });
    }
    // Comes before BuildDocks, so the tool windows are added ahead of the docks.
    mapper.Windows().Add(tools);
    QObject::connect(&mapper.statusIcons, &CErrorIcons::pressed, &mapper, [this, &tools](Connection connection) {
        // Pressing one of the device icons also accepts that devices are missing, before the
        // options open.
        if (connection == Connection::Usb || connection == Connection::Network) {
            mapper.lateDevices.AcceptMissing();
        }
        tools.ShowOptionsOf(connection);
    });
}

/// In the order in which they hear of triggers, and in which layout files list them.
void CStartRoad::BuildDocks() {
    const auto add = [this](auto &dock) {
        mapper.layouts.AddDock(dock);
        mapper.Windows().Add(dock);
    };
    auto *view = new CDockMatrixViewWnd(&mapper);
    add(*view);
    auto *scenes = new CDockScenesWnd(&mapper);
    add(*scenes);
    // Has to exist before BuildLiveDocks, which connects the beat to it.
    mapper.ticker.sceneEditing = new CSceneEditing(*scenes);
    mapper.Windows().Add(*mapper.ticker.sceneEditing);
    BuildLiveDocks(*view, *scenes);
    auto *timeLines = new CDockTimeLineWnd(&mapper);
    add(*timeLines);
    // Needs no pointer here: it makes itself a child of the dock and is deleted with it.
    new CTimeLineLink(mapper, *timeLines);
    new CStandAloneMode(mapper, *timeLines);

    auto *outputs = new CVideoOutputs(mapper.commands.MenuAt(CMainActions::OutputMenu), *view);
    mapper.Windows().Add(*outputs);
    mapper.commands.Offer(Command::Record, [outputs] { outputs->SwitchRecordDialog(); });

    auto *matrices = new CMatrixCommands(mapper, *view, mapper.networks);
    mapper.matrixCommands = matrices;
    // Set before OnWizardOk opens the first project.
    mapper.filedProject.askFirstMatrix = [matrices](bool dmxOutput, const auto &make) {
        return matrices->AskFirstMatrix(dmxOutput, make);
    };
    mapper.commands.Offer(Command::AddMatrix, [this, matrices] {
        // The lock is asked at each press, since it can change while the program runs.
        if (mapper.lock.CheckLock(kLockAddButtons)) {
            matrices->AddMatrix();
        }
    });
}

void CStartRoad::BuildLiveDocks(CDockMatrixViewWnd &view, CDockScenesWnd &scenes) {
    auto *selections = new CDockSelectionsWnd(&mapper);
    auto *transitions = new CDockTransitionsWnd(&mapper);
    // Takes the panels of the scenes, selections and transitions docks, so those are made first,
    // although this one is added before the latter two.
    auto *triggers = new CDockTriggersWnd({scenes.Panel(), selections->Panel(), transitions->Panel()}, &mapper);
    auto *bpm = new CDockBPMWnd(mapper.midiIn, &mapper);
    // First gives all docks to the layouts and then all to the windows, both in the order of the
    // arguments.
    const auto add = [this](auto *...docks) {
        (mapper.layouts.AddDock(*docks), ...);
        (mapper.Windows().Add(*docks), ...);
    };
    add(triggers, selections, transitions, new CDockBlendModesWnd(&mapper), new CDockPlayTransitionWnd(&mapper), bpm);

    auto *tools = new CFlatViewTools(view.MatrixView());
    view.SetTools(*tools);
    mapper.Windows().Add(*tools);
    // Receives beats through the object that BuildDocks stored in the ticker just before.
    QObject::connect(&bpm->beats, &CBeatControl::beat, mapper.ticker.sceneEditing, &CSceneEditing::OnNewBeat);
    mapper.triggerInputs.switchBeat = [bpm] {
        // With the same key as its shortcut it would be switched back at once.
        if (GetOptions()->beatTriggers.onOff.shortCut != "U") {
            bpm->beats.SwitchOnOff();
        }
    };
    // In time for the remote server, which starts at the earliest when the event loop runs.
    mapper.remote.SetPlayers(scenes, triggers->player);
    // From here on the remote link gets ticks and state changes like any other window.
    mapper.Windows().Add(mapper.remote);
}

void CStartRoad::StartInputs() {
    mapper.triggerInputs.Connect(mapper.midiIn);
    mapper.triggerInputs.Connect(mapper.serial);
    mapper.midiWatch.Start([this](bool hasFailed) { mapper.statusIcons.Error(Connection::Midi, hasFailed); });
    QObject::connect(&mapper.serial, &CRS232Manager::portsChanged, &mapper,
                     [this] { mapper.statusIcons.Error(Connection::Serial, mapper.serial.HasLost()); });
    const auto &rs232 = mapper.options.rs232;
    // Settings and ports have to be in place before the start.
    mapper.serial.settings = {rs232.baudRate, rs232.byteSize, rs232.parity, rs232.stopBits};
    mapper.serial.Take(mapper.options.serialPorts);
    mapper.serial.Start();
}

/// Empty for a new one.
QString CStartRoad::FirstProject() const {
    // A file given at the start wins over the last show. The last show counts only if it is wanted
    // and its file exists now; if it was on a drive that is unplugged, the result is empty.
    const auto &last = mapper.options.lastShow;
    return !fileToOpen.isEmpty()                               ? fileToOpen
           : last.openAtStart && QFileInfo(last.path).isFile() ? last.path
                                                               : QString();
}

void CStartRoad::ShowMainWindow() {
    CWindowPlaces::Restore(mapper, mapper.options.geometry);
    // The stored place may be on a screen that is gone; then the window is maximized instead.
    if (IsRectOnScreen(mapper.options.geometry)) {
        mapper.show();
    } else {
        ShowMaximized(mapper);
    }
    // Not earlier: a floating dock that comes onto the screen before the window stays behind it.
    mapper.layouts.LoadLayout(CLayoutStore::kLiveLayout);
    // Comes last, because loading the layout may have brought floating docks to the front.
    mapper.activateWindow();
}
