#include "tarvik/shell/links/device_links.h"

#include <QApplication>
#include <algorithm>

#include "common/base/texts.h"
#include "common/devices/device_manager.h"
#include "common/network/artnet_manager.h"
#include "common/network/network_addresses.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/devices/get_ni_dlg.h"
#include "tarvik/document/show.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/links/error_icons.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"

namespace {

constexpr int kPollMs = 1000;
constexpr size_t kStoredPorts = 2;

}  // namespace

CDeviceLinks::CDeviceLinks(QWidget &mainWindow, CDeviceManager &deviceManager, CErrorIcons &errorIcons)
    : window(mainWindow), devices(deviceManager), errors(errorIcons) {}

CDeviceLinks::~CDeviceLinks() = default;

void CDeviceLinks::SetThread(CDmxThread &dmxThread) {
    thread = &dmxThread;
}

void CDeviceLinks::Error(int type, bool on) {
    errors.Error(type, on);
}

QString CDeviceLinks::ChooseNetworkInterface(const QString &title, QWidget *parent) {
    if (ListNetworkInterfaces().isEmpty()) {
        ShowInformation(parent, title, QStringLiteral("This computer has no network interface."));
        return {};
    }
    const CModalGuard guard;
    const bool isBusy = QApplication::overrideCursor();
    if (isBusy) {
        QApplication::setOverrideCursor(Qt::ArrowCursor);
    }
    CGetNiDlg dialog(title, parent);
    const bool isChosen = dialog.exec() == QDialog::Accepted;
    if (isBusy) {
        QApplication::restoreOverrideCursor();
    }
    return isChosen ? dialog.GetAddress() : QString();
}

CDeviceLinks::LinkState CDeviceLinks::OpenLink(const Link &link, const std::function<bool(const QString &)> &open) {
    if (!link.address.isEmpty() && open(link.address)) {
        Error(link.errorType, false);
        return LinkState::Open;
    }
    const QString chosen = ChooseNetworkInterface(Translate(link.title), &window);
    if (chosen.isEmpty()) {
        return LinkState::Cancelled;
    }
    link.address = chosen;
    const bool isOpen = open(chosen);
    Error(link.errorType, !isOpen);
    return isOpen ? LinkState::Open : LinkState::Failed;
}

// --- Interfaces

void CDeviceLinks::StoreDeviceConfigs() {
    COptionsStore &options = *GetOptions();
    for (const DeviceRef &record : devices.OpenList()) {
        if (record->serialNumber <= 0) {
            continue;  // nothing to know it by again
        }
        int index = options.FindDeviceIndex(record->serialNumber);
        if (index < 0) {
            index = int(options.deviceConfigs.size());
            options.deviceConfigs.emplace_back();
        }
        DeviceConfig &config = options.deviceConfigs[size_t(index)];
        config.deviceId = record->serialNumber;
        config.merge = record->merge;
        for (size_t i = 0; i < kStoredPorts; i++) {
            const DevicePort &port = record->ports[i];
            config.ports[i] = {port.mode, port.universe, port.channelCount, port.saUniverse};
        }
    }
}

namespace {

bool HasInputPort(const DeviceRef &record) {
    return std::any_of(record->ports.begin(), record->ports.begin() + std::min(record->portCount, 4),
                       [](const DevicePort &port) { return port.mode == kPortInput; });
}

}  // namespace

void CDeviceLinks::UpdateDmxInputState() {
    const QList<DeviceRef> records = devices.OpenList();
    const bool hasArtNetInput = GetOptions()->artNetIn.enabled;
    GetDesk().state.dmxInputAvailable = hasArtNetInput || std::any_of(records.begin(), records.end(), HasInputPort);
    if (hasArtNetInput && !wasStarted) {
        RestartArtNet(false);
    }
}

void CDeviceLinks::PortsChanged(const CDeviceRecord &record) {
    Layer &inputLevels = GetShow()->layers.inputLevels;
    for (const DevicePort &port : record.ports) {
        const int universe = port.universe;
        if (port.mode == kPortInput && universe >= 0 && universe < int(inputLevels.size())) {
            inputLevels[size_t(universe)].fill(0);
            thread->Input().Set(universe, inputLevels[size_t(universe)].data());
        }
    }
    StoreDeviceConfigs();
    UpdateDmxInputState();
    GetDesk().state.showModified = true;
    GetMainWnd().Windows().ForEach(&CDeskWindow::DmxPortsChanged);
}

// --- Art-Net

void CDeviceLinks::ArtNetInputSwitched() {
    if (GetOptions()->artNetIn.enabled) {
        RestartArtNet(false);
    } else {
        Error(CAppSettings::ArtNetError, false);
    }
    UpdateDmxInputState();
}

void CDeviceLinks::CreateArtNetManager() {
    if (artNet || !thread) {
        return;
    }
    const COptionsStore &options = *GetOptions();
    artNet = std::make_unique<CArtNetManager>(GetShow()->UniverseCount(), [&options] {
        return ArtNetInputInfo{options.artNetIn.subNet, options.artNetIn.portCount};
    });
    artNet->SetNodeNames(options.artNetIn.shortName, options.artNetIn.longName);
    connect(artNet.get(), &CArtNetManager::nodeDetected, this, &CDeviceLinks::OnArtNodeDetected);
    thread->SetArtNetManager(artNet.get());
}

void CDeviceLinks::StartArtNet(bool poll) {
    startedByUser = true;
    RestartArtNet(poll);
}

void CDeviceLinks::RestartArtNet(bool poll) {
    CreateArtNetManager();
    COptionsStore &options = *GetOptions();
    if (!artNet) {
        return;
    }
    wasStarted = true;
    if (!artNet->IsOpen() || options.restartArtNet) {
        const LinkState state = OpenLink({options.localAddresses.artNet, Text::ArtNet, CAppSettings::ArtNetError},
                                         [this](const QString &address) { return artNet->Open(address); });
        if (state == LinkState::Failed) {
            options.dmxMode = CAppSettings::Interfaces;
        }
        if (state != LinkState::Open) {
            startedByUser = false;
            return;
        }
    }
    options.restartArtNet = false;
    thread->OnArtNodeDetected();
    if (poll) {
        FindNodes();
    }
}

void CDeviceLinks::FindNodes() {
    if (GetOptions()->artNetOut.noRefresh) {
        artNet->UseSavedNodes();
    } else {
        artNet->PollNodes(kPollMs);
    }
}

void CDeviceLinks::OnArtNodeDetected() {
    if (artNet->GetNbNodes() > 0) {
        COptionsStore &options = *GetOptions();
        // Interfaces that are in use keep their output.
        if (startedByUser && options.dmxMode == CAppSettings::Interfaces && !thread->areInterfacesInUse) {
            options.dmxMode = CAppSettings::ArtNet;
        }
        thread->OnArtNodeDetected();
    }
    startedByUser = false;
    emit artNodeDetected();
}

void CDeviceLinks::TakeShowNodes() {
    const QStringList &texts = GetShow()->Content().artNetNodes;
    if (texts.isEmpty()) {
        return;
    }
    CreateArtNetManager();
    if (!artNet) {
        return;
    }
    artNet->RemoveAllNodes();
    artNet->ClearSavedNodes();
    for (const QString &text : texts) {
        const CArtNetNode node(text);
        if (node.isVirtual) {
            artNet->AddNode(node);
        } else {
            artNet->AddSavedNode(node);
        }
    }
    if (artNet->IsOpen()) {
        FindNodes();  // those that are there get their universes of this show
    }
}

void CDeviceLinks::StoreShowNodes() {
    // A show that is edited away from its network keeps its nodes.
    if (!artNet || artNet->GetNbNodes() == 0) {
        return;
    }
    QStringList &texts = GetShow()->Content().artNetNodes;
    texts.clear();
    for (const CArtNetNode &node : artNet->Nodes()) {
        texts.append(node.ToText());
    }
}

void CDeviceLinks::Close() {
    if (thread) {
        thread->SetArtNetManager(nullptr);
    }
    artNet.reset();
    wasStarted = false;
}
