/*
 * Takes the desk from the interface wizard to a running state. ShowWizard connects the wizard's
 * two signals and starts it: ok leads to OnWizardOk, which builds the desk and shows it, cancel to
 * OnWizardClose, which closes it. FinishStartUp holds the order the rest relies on: universe
 * count, DMX thread, commands, windows, output, inputs, first show, then the timers and the
 * thread's start. The lambdas keep a pointer to this object, which Tarvik holds as a member, so it
 * must live as long as the desk's connections.
 */
#include "tarvik/shell/start_road.h"

#include <QAction>
#include <QFileInfo>
#include <QScreen>
#include <QToolBar>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/program/window_places.h"
#include "common/windows/shell/splash.h"
#include "tarvik/document/show_file.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/shell/close_road.h"
#include "tarvik/shell/links/time_line_link.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/widgets/tabs/tools_wnd.h"
#include "tarvik/windows/devices/wizard_dlg.h"
#include "tarvik/windows/fading/fading_wnd.h"
#include "tarvik/windows/fixtures/fixtures_wnd.h"
#include "tarvik/windows/levels/cursors_wnd.h"
#include "tarvik/windows/levels/dmx_levels_dlg.h"
#include "tarvik/windows/live/commands/live_commands_wnd.h"
#include "tarvik/windows/pages/pages_wnd.h"
#include "tarvik/windows/presets/presets_wnd.h"
#include "tarvik/windows/timeline/time_line_wnd.h"

namespace {

constexpr int kDeskKind = 2;  // how the wizard opens interfaces

}  // namespace

void CStartRoad::ShowWizard() {
    wizard = new CWizardDlg(kDeskKind, desk.devices, desk.midiIn, desk.midiOut, &desk);
    // This class is no QObject, so the desk serves as context: the connection ends when the desk
    // or the wizard goes.
    QObject::connect(wizard, &CWizardDlg::ok, &desk, [this] { OnWizardOk(); });
    QObject::connect(wizard, &CWizardDlg::cancel, &desk, [this] { OnWizardClose(); });

    wizard->Start();
}

// The wizard is still emitting its signal, hence deleteLater. The close goes through
// Tarvik::closeEvent, here with dmxThread still null and no desk window built.
void CStartRoad::OnWizardClose() {
    wizard->deleteLater();
    desk.close();
}

void CStartRoad::OnWizardOk() {
    wizard->deleteLater();  // it is still in one of its own functions
    ShowSplashMessage(Translate(Text::Loading));
    // deleteLater only acts once control is back in the event loop, so the wizard can still be
    // asked here.
    FinishStartUp(wizard->InterfacesOpened());
    CloseSplash();
    ShowMainWindow();
}

// The universe count is the greater of the setting and what the first show needs, kept within 1
// and kMaxUniverses. A setting of 2 and a show that counts 5 give 5, if the maximum allows it; 0
// and 0 give 1. The result is written back to the options, so it is stored with them.
void CStartRoad::FinishStartUp(bool interfacesOpened) {
    COptionsStore &options = desk.options;
    // Nobody may be there to start the desk once more for a greater show.
    options.nbUniverses = std::clamp(std::max(options.nbUniverses, CountUniverses(FirstShow())), 1, kMaxUniverses);
    // Has to come before the thread, whose constructor is given the document's count.
    desk.document.SetUniverseCount(options.nbUniverses);
    // Only the object is made here; its loop begins with start() further down. The steps between
    // hand it to the links, the editing, the monitor and the ticker.
    desk.dmxThread = std::make_unique<CDmxThread>(desk.devices, desk.document.UniverseCount(), desk.triggerSources);
    desk.dmxThread->areInterfacesInUse = interfacesOpened;
    desk.links.SetThread(*desk.dmxThread);
    desk.editing.SetInputs(*desk.dmxThread, desk.devices);

    // The monitor and the cursors window connect to entries of desk.commands while they are built,
    // so the commands come first.
    desk.commands.Build();
    BuildWindows();
    StartOutput(interfacesOpened);
    StartInputs();
    OpenFirstShow();

    // The stored page is only taken if the show just opened has it, which is why this follows
    // OpenFirstShow. With 3 pages, 3 is set, while 0 and 4 leave the current page alone.
    const int page = options.windowParams.currentPage;
    if (page > 0 && page <= desk.document.Content().pages.Count()) {
        desk.windows.pages->SetCurrentPage(page);
    }
    if (desk.tools) {
        desk.tools->RestoreFront();
    }
    desk.panes.Apply();

    desk.windows.pages->StartTimer();
    desk.ticker.Start(*desk.dmxThread);
    // Tarvik::HandleMessage drops what it gets until this is set, and the posted call below looks
    // at it too.
    desk.state.started = true;
    desk.dmxThread->start(QThread::InheritPriority);
    // The desk's present state is first gathered into the options, which then go to the keeper.
    // While state.busy is set the call does nothing.
    desk.settingsKeeper.Start([this] {
        if (!desk.state.busy) {
            CCloseRoad(desk).StoreSettings();
            desk.options.Keep(desk.settingsKeeper);
        }
    });
    // The desk runs by then: a question doesn't keep it waiting, and it can close in order.
    QTimer::singleShot(0, &desk, [this] {
        // Checked when the event loop gets here, not when the call was posted: if the flag was
        // cleared in between, no link starts.
        if (desk.state.started) {
            StartLinks();
        }
        desk.file.TellOfFirst();  // last: the light doesn't wait until somebody has read it
    });
}

/// They may ask the user for a network interface.
void CStartRoad::StartLinks() {
    if (desk.options.dmxMode != CAppSettings::Interfaces) {
        desk.links.RestartArtNet(true);
    }
    // Runs whatever the mode; the handler for late interfaces in StartOutput calls it again when
    // one turns up.
    desk.links.UpdateDmxInputState();
    if (desk.options.startSpServer) {
        desk.remote.StartSpServer();
    }
}

// Each window is registered with Add, for the calls that go to all of them through ForEach, and
// most also get a named pointer for direct calls. BuildMonitor connects to dmxThread, so the
// thread object must exist by now.
void CStartRoad::BuildWindows() {
    auto *fixtures = new CFixturesWnd(&desk);
    desk.windows.Add(*fixtures);
    desk.windows.fixtures = fixtures;
    auto *pages = new CPagesWnd(&desk);
    desk.windows.Add(*pages);
    desk.windows.pages = pages;
    // BuildTools runs as an argument, so the tool panel is complete before SetPanes gets it.
    desk.panes.SetPanes(fixtures, pages, BuildTools());
    BuildMonitor();
}

void CStartRoad::BuildMonitor() {
    auto *monitor = new CDMXLevelsDlg(&desk);
    desk.windows.Add(*monitor);
    desk.windows.monitor = monitor;
    const QAction *action = &desk.commands[Command::DmxLevels];
    // The action and the window follow each other: triggering toggles the window, and the window
    // reports back whether it is shown. This can't go round in circles, as setChecked emits
    // toggled but not triggered.
    QObject::connect(action, &QAction::triggered, monitor, &CLevelsDlg::Toggle);
    QObject::connect(monitor, &CLevelsDlg::shownChanged, action, &QAction::setChecked);
    QObject::connect(monitor, &CLevelsDlg::optionsWanted, &desk.commands[Command::Options], &QAction::trigger);
    // With the monitor as context the lambda runs in the monitor's thread. A signal from another
    // thread is queued, so the levels are those of the frame at the time of reading, not
    // necessarily of the merge that raised the signal.
    QObject::connect(desk.dmxThread.get(), &DmxEngine::mergeInOut, monitor, [this, monitor](int universe) {
        Levels levels{};
        desk.dmxThread->Frame().Get(universe, levels.data());
        monitor->OnUniverseMerged(universe, levels);
    });
}

/// In the order of their tabs.
CToolsWnd *CStartRoad::BuildTools() {
    auto *panel = new CToolsWnd(&desk);
    // Made before the first window, since each one is added to it as a tab.
    desk.tools = std::make_unique<CToolTabs>(desk, *panel);

    auto *presets = new CPresetsWnd(&desk);
    desk.windows.Add(*presets);
    desk.windows.presets = presets;
    desk.tools->AddTool(CToolTabs::Presets, *presets);

    auto *cursors = new CCursorsWnd(&desk);
    desk.windows.Add(*cursors);
    desk.windows.cursors = cursors;
    desk.tools->AddTool(CToolTabs::Cursors, *cursors);
    QObject::connect(cursors, &CCursorsWnd::optionsWanted, &desk.commands[Command::Options], &QAction::trigger);

    // This window gets no named pointer in desk.windows; it is reached through the list and its
    // tab.
    auto *commands = new CLiveCommandsWnd(&desk);
    desk.windows.Add(*commands);
    desk.tools->AddTool(CToolTabs::Commands, *commands);

    auto *fading = new CFadingWnd(&desk);
    desk.windows.Add(*fading);
    desk.windows.fading = fading;
    desk.tools->AddTool(CToolTabs::Fading, *fading);

    auto *timeLine = new CTimeLineWnd(&desk);
    desk.windows.Add(*timeLine);
    desk.windows.timeLine = timeLine;
    new CTimeLineLink(desk, *timeLine);
    // The pointer is captured by value, as the local variable is gone once this method returns.
    desk.tools->AddTool(CToolTabs::TimeLine, *timeLine, {}, [timeLine] { timeLine->AddTimeLine(); });
    return panel;
}

// The handlers are connected before lateDevices.Start, so that nothing it reports is missed.
// Without an open interface the method ends early and leaves the output to the found handler or to
// Art-Net.
void CStartRoad::StartOutput(bool interfacesOpened) {
    CToolDialogs::SetStandAloneLimits(desk.devices);
    QObject::connect(&desk.devices, &CDeviceManager::error, &desk.links, &CDeviceLinks::Error);
    QObject::connect(&desk.lateDevices, &CLateDevices::found, &desk, [this] {
        // Makes up for what the start left out: the flag, false if the wizard opened nothing,
        // turns true before the output starts, and then the input state is worked out again.
        desk.dmxThread->areInterfacesInUse = true;
        desk.dmxThread->StartOutput();
        desk.links.UpdateDmxInputState();
    });
    QObject::connect(&desk.lateDevices, &CLateDevices::missing, &desk.errorIcons, &CErrorIcons::SetMissing);
    const auto &wizard = desk.options.wizard;
    // The first flag is false only when useUsb is off and the start page is shown; with the start
    // page switched off it is true whatever useUsb says. The second needs both the user's choice
    // and a branding with ethernet.
    desk.lateDevices.Start(desk.document.UniverseCount(),
                           {wizard.useUsb || !wizard.showStartPage, wizard.useEthernet && GetBranding().ethernet});
    if (!interfacesOpened) {
        return;  // it starts with the first Art-Net node, or a late interface
    }
    desk.devices.SwitchSaMode(true);
    desk.dmxThread->StartOutput();
}

// Stores the ticker's steps and starts the inputs. The steps only run after FinishStartUp has
// started the ticker, so they may use objects that are started further down or later. They go
// through desk.dmxThread, which must be set while the ticker runs.
void CStartRoad::StartInputs() {
    CTicker::Steps &steps = desk.ticker.steps;
    steps.beats = [this](int elapsedMs) { desk.beats.Tick(elapsedMs); };
    steps.inputs = [this] { desk.triggerSources.Process(desk.dmxThread->Input()); };
    steps.releaseActions = [this] { desk.releases.UpdateReleaseActions(); };
    steps.links = [this](int elapsedMs) {
        desk.errorIcons.Tick(elapsedMs);
        desk.commands.ShowBlackout(desk.document.live.blackOut);
        desk.remote.Tick();
        desk.editing.Tick();
    };
    // Gives the document's effect steps a way to call the ticker without depending on it.
    desk.document.effectSteps.breathe = [this] { desk.ticker.Breathe(); };

    // Their controls join the tool bar in this order.
    desk.audio.Start(desk.commands);
    desk.beats.Start();
    desk.errorIcons.Build(desk.commands.ToolBar());
    // Blackout goes in front of the first error icon. Without icons value(0) is null, and
    // insertAction then appends it at the end.
    desk.commands.ToolBar().insertAction(desk.errorIcons.Icons().value(0), &desk.commands.Blackout());
    desk.windows.pages->ShowWarnings(QList<QAction *>{&desk.commands[Command::DmxMute], &desk.commands.Blackout()} +
                                     desk.errorIcons.Icons());

    desk.midiWatch.Start([this](bool hasFailed) { desk.errorIcons.Error(Connection::Midi, hasFailed); });
    // The signal only says that the ports changed, so HasLost is asked each time and both answers
    // are passed on.
    QObject::connect(&desk.serial, &CRS232Manager::portsChanged, &desk,
                     [this] { desk.errorIcons.Error(Connection::Serial, desk.serial.HasLost()); });
    const auto &rs232 = desk.options.rs232;
    // The line settings, the trigger connection and the port list are all in place before Start,
    // so that the first data finds them ready.
    desk.serial.settings = {rs232.baudRate, rs232.byteSize, rs232.parity, rs232.stopBits};
    desk.triggerSources.Connect(desk.serial);
    desk.serial.Take(desk.options.serialPorts);
    desk.serial.Start();
}

// The file given at the start wins, then the last show if it is to be opened, else an empty
// string. isFile is false for an empty path, a folder or a missing file, so each of these falls
// through. FinishStartUp uses the same answer to count universes before OpenFirstShow opens the
// show.
QString CStartRoad::FirstShow() const {
    const auto &last = desk.options.lastShow;
    if (QFileInfo(fileToOpen).isFile()) {
        return fileToOpen;
    }
    return last.openAtStart && QFileInfo(last.path).isFile() ? last.path : QString();
}

void CStartRoad::OpenFirstShow() {
    const QString first = FirstShow();
    desk.file.OpenFirst(first);
    // The last show is wanted but its path is no file at present, say on a drive that isn't
    // connected yet: the desk starts with a new show and hands the path over for later. A given
    // file that exists leaves first filled and skips this.
    if (first.isEmpty() && desk.options.lastShow.openAtStart) {
        desk.file.OpenWhenItComes(desk.options.lastShow.path);
    }
}

// Sets a centred place of four fifths of the free screen, then lets the stored geometry replace
// it. A free area of 1920 x 1040 gives 1536 x 832, with 192 left at the sides and 104 above and
// below.
void CStartRoad::ShowMainWindow() {
    const QRect room = desk.screen()->availableGeometry();
    QRect place(QPoint(), room.size() * 4 / 5);  // for when it isn't maximised
    place.moveCenter(room.center());
    desk.setGeometry(place);
    CWindowPlaces::Restore(desk, desk.options.geometry, Qt::WindowMaximized);
    desk.showMaximized();
    desk.tools->Restore();
    desk.beats.RestoreWindow();
    // Comes last, so that the tool and beat windows restored just before don't keep the focus.
    desk.activateWindow();
}
