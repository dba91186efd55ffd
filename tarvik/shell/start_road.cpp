#include "tarvik/shell/start_road.h"

#include <QFileInfo>
#include <algorithm>

#include "tarvik/engine/dmx_thread.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/widgets/splash.h"
#include "tarvik/windows/pages/pages_wnd.h"

void CStartRoad::ShowWizard() {
    OnWizardOk(false);
}

void CStartRoad::OnWizardOk(bool interfacesOpened) {
    ShowSplashMessage(QStringLiteral("Loading..."));
    FinishStartUp(interfacesOpened);
    CloseSplash();
    ShowMainWindow();
}

void CStartRoad::FinishStartUp(bool interfacesOpened) {
    const COptionsStore &options = desk.options;
    desk.document.SetUniverseCount(std::clamp(options.nbUniverses, 1, kMaxUniverses));
    desk.dmxThread = std::make_unique<CDmxThread>(desk.devices, desk.document.UniverseCount(), desk.triggerSources);
    desk.dmxThread->areInterfacesInUse = interfacesOpened;
    desk.links.SetThread(*desk.dmxThread);
    desk.editing.SetInputs(*desk.dmxThread, desk.devices);

    desk.commands.Build();
    BuildWindows();
    StartOutput(interfacesOpened);
    StartInputs();
    OpenFirstShow();

    desk.links.UpdateDmxInputState();
    if (options.dmxMode != CAppSettings::Interfaces) {
        desk.links.RestartArtNet(true);
    }
    if (desk.windows.pages) {
        desk.windows.pages->SetCurrentPage(
            std::clamp(options.windowParams.currentPage, 1, std::max(desk.document.Content().pages.Count(), 1)));
    }
    if (desk.tools) {
        desk.tools->Restore();
    }
    desk.panes.Apply();
    if (options.startSpServer) {
        desk.remote.StartSpServer();
    }

    if (desk.windows.pages) {
        desk.windows.pages->StartTimer();
    }
    desk.ticker.Start(*desk.dmxThread);
    desk.state.started = true;
    desk.dmxThread->start(QThread::InheritPriority);
    if (desk.state.restartRequired) {
        // The desk is complete by then and can close in order.
        QTimer::singleShot(0, &desk, [this] { desk.showFiles.ReportUniverseChange(); });
    }
}

void CStartRoad::BuildWindows() {
    auto *pages = new CPagesWnd(&desk);
    desk.windows.Add(*pages);
    desk.windows.pages = pages;
    desk.panes.SetPanes(nullptr, pages, nullptr);
}

void CStartRoad::StartOutput(bool interfacesOpened) {
    CToolDialogs::SetStandAloneLimits(desk.devices);
    if (!interfacesOpened) {
        return;  // it starts with the first Art-Net node
    }
    QObject::connect(&desk.devices, &CDeviceManager::error, &desk,
                     [this](int type, bool failed) { desk.links.Error(type, failed); });
    desk.devices.SwitchSaMode(true);
    desk.dmxThread->StartOutput();
}

void CStartRoad::StartInputs() {
    CTicker::Steps &steps = desk.ticker.steps;
    steps.beats = [this](int elapsedMs) { desk.beats.Tick(elapsedMs); };
    steps.inputs = [this] { desk.triggerSources.Process(desk.dmxThread->Input()); };
    steps.releaseActions = [this] { desk.releases.UpdateReleaseActions(); };
    steps.links = [this](int elapsedMs) {
        desk.errorIcons.Tick(elapsedMs);
        desk.remote.Tick();
        desk.editing.Tick();
    };

    // Their controls join the tool bar in this order.
    desk.audio.Start(desk.commands);
    desk.beats.Start();
    desk.errorIcons.Build(desk.commands);

    const auto &rs232 = desk.options.rs232;
    desk.serial.settings = {rs232.baudRate, rs232.byteSize, rs232.parity, rs232.stopBits};
    desk.triggerSources.Connect(desk.serial);
    desk.serial.ScanPorts();
    desk.serial.Start();
}

void CStartRoad::OpenFirstShow() {
    const auto &last = desk.options.lastShow;
    if (QFileInfo(fileToOpen).isFile()) {
        desk.showFiles.OpenShow(fileToOpen);
    } else if (last.openAtStart && QFileInfo(last.path).isFile()) {
        desk.showFiles.OpenShow(last.path);
    } else {
        desk.showFiles.NewShow();
    }
}

void CStartRoad::ShowMainWindow() {
    if (desk.options.geometry.isValid()) {
        desk.setGeometry(desk.options.geometry);
    }
    desk.showMaximized();
    desk.activateWindow();
}
