#include "tarvik/shell/links/device_links.h"

#include "common/base/texts.h"
#include "common/devices/device_manager.h"
#include "common/devices/stored_devices.h"
#include "common/network/artnet_manager.h"
#include "common/network/stored_nodes.h"
#include "common/windows/shell/error_icons.h"
#include "tarvik/document/show.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"

namespace {

constexpr int kPollMs = 1000;

}  // namespace

CDeviceLinks::CDeviceLinks(QWidget &mainWindow, CDeviceManager &deviceManager, CErrorIcons &errorIcons)
    : window(mainWindow), devices(deviceManager), errors(errorIcons) {}

CDeviceLinks::~CDeviceLinks() = default;

void CDeviceLinks::SetThread(CDmxThread &dmxThread) {
    thread = &dmxThread;
}

void CDeviceLinks::Error(Connection connection, bool on) {
    errors.Error(connection, on);
}

LinkState CDeviceLinks::OpenLink(const Link &link, const std::function<bool(const QString &)> &open) {
    const LinkState state = OpenNetworkLink(link.address, Translate(link.title), &window, open);
    if (state != LinkState::Cancelled) {
        Error(link.connection, state == LinkState::Failed);
    }
    if (link.changed) {
        const auto follow = [this, link, open](bool isHere) {
            const bool isOpen = isHere && open(link.address);
            Error(link.connection, !isOpen);
            link.changed(isOpen);
        };
        addresses.Follow(link.connection, link.address, follow);
    }
    return state;
}

// --- Interfaces

void CDeviceLinks::StoreDeviceConfigs() {
    StorePortSettings(devices, GetOptions()->deviceConfigs);
}

void CDeviceLinks::UpdateDmxInputState() {
    const bool hasArtNetInput = GetOptions()->artNetIn.enabled;
    GetDesk().state.dmxInputAvailable = hasArtNetInput || HasInputPort(devices);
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
    GetDesk().state.showChanges.Add();
}

// --- Art-Net

void CDeviceLinks::ArtNetInputSwitched() {
    if (GetOptions()->artNetIn.enabled) {
        RestartArtNet(false);
    } else {
        Error(Connection::ArtNet, false);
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
        const auto changed = [this](bool isOpen) { isOpen ? RestartArtNet(true) : thread->OnArtNetLost(); };
        if (OpenLink({options.localAddresses.artNet, Text::ArtNet, Connection::ArtNet, changed},
                     [this](const QString &address) { return artNet->Open(address); }) != LinkState::Open) {
            thread->OnArtNetLost();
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
    TakeStoredNodes(*artNet, texts);
    if (artNet->IsOpen()) {
        FindNodes();  // those that are there get their universes of this show
    }
}

void CDeviceLinks::StoreShowNodes() {
    if (artNet) {
        StoreNodes(*artNet, GetShow()->Content().artNetNodes);
    }
}

void CDeviceLinks::Close() {
    addresses.ForgetAll();
    if (thread) {
        thread->SetArtNetManager(nullptr);
    }
    artNet.reset();
    wasStarted = false;
}
