/*
 * Connects the DMX thread with the interfaces and with Art-Net, and reports trouble to the error
 * icons. The Art-Net manager is created on demand, which needs SetThread to have been called.
 * RestartArtNet is the common path for the user's command, the input option and a link that comes
 * back: it opens the link if needed, starts the search for nodes and informs the thread. Later
 * reports from the manager arrive in OnArtNodeDetected and ShowMissingNodes. Close undoes all this
 * in a fixed order.
 */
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

CDeviceLinks::CDeviceLinks(QWidget &mainWindow, CDeviceManager &deviceManager, CErrorIcons &errorIcons)
    : network(mainWindow, errorIcons), devices(deviceManager), errors(errorIcons) {}

// Defined here, where CArtNetManager is a complete type, as deleting the manager requires.
CDeviceLinks::~CDeviceLinks() = default;

void CDeviceLinks::SetThread(CDmxThread &dmxThread) {
    thread = &dmxThread;
}

void CDeviceLinks::Error(Connection connection, bool on) {
    errors.Error(connection, on);
}

// --- Interfaces

void CDeviceLinks::StoreDeviceConfigs() {
    StorePortSettings(devices, GetOptions()->deviceConfigs);
}

void CDeviceLinks::UpdateDmxInputState() {
    const bool hasArtNetInput = GetOptions()->artNetIn.enabled;
    GetDesk().state.dmxInputAvailable = hasArtNetInput || HasInputPort(devices);
    // Starts Art-Net once for the input. RestartArtNet sets wasStarted, so further calls only
    // refresh the state above.
    if (hasArtNetInput && !wasStarted) {
        RestartArtNet(false);
    }
}

void CDeviceLinks::PortsChanged(const CDeviceRecord &record) {
    Layer &inputLevels = GetShow()->layers.inputLevels;
    for (const DevicePort &port : record.ports) {
        const int universe = port.universe;
        // Ports without a valid universe are passed over: with four universes, only 0 to 3 count.
        if (port.mode == kPortInput && universe >= 0 && universe < int(inputLevels.size())) {
            // Cleared in the show's layer and then in the thread, or the last levels received
            // there would stay in effect.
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
        // Only the error goes away. The link stays open, as Art-Net may also be the output.
        Error(Connection::ArtNet, false);
    }
    UpdateDmxInputState();
}

void CDeviceLinks::CreateArtNetManager() {
    // Without a thread nothing is created, so callers have to test artNet afterwards.
    if (artNet || !thread) {
        return;
    }
    const COptionsStore &options = *GetOptions();
    // The function reads the options each time it is called, so a changed subnet or port count
    // needs no new manager. The options have to outlive it.
    artNet = std::make_unique<CArtNetManager>(GetShow()->UniverseCount(), [&options] {
        return ArtNetInputInfo{options.artNetIn.subNet, options.artNetIn.portCount};
    });
    artNet->SetNodeNames(options.artNetIn.shortName, options.artNetIn.longName);
    connect(artNet.get(), &CArtNetManager::nodeDetected, this, &CDeviceLinks::OnArtNodeDetected);
    connect(artNet.get(), &CArtNetManager::presenceChanged, this, &CDeviceLinks::OnArtNodeDetected);
    connect(artNet.get(), &CArtNetManager::polled, this, &CDeviceLinks::ShowMissingNodes);
    thread->SetArtNetManager(artNet.get());
}

void CDeviceLinks::StartArtNet(bool poll) {
    // Set before the restart, which clears it again if the link doesn't open.
    startedByUser = true;
    RestartArtNet(poll);
}

void CDeviceLinks::RestartArtNet(bool poll) {
    CreateArtNetManager();
    COptionsStore &options = *GetOptions();
    if (!artNet) {
        return;
    }
    // Set even if opening fails below, so that UpdateDmxInputState doesn't try again at each call.
    wasStarted = true;
    // An open link is kept unless the options ask for a restart.
    if (!artNet->IsOpen() || options.restartArtNet) {
        const CNetworkLinks::Link link{Connection::ArtNet,
                                       options.localAddresses.artNet,
                                       options.linkCards[Connection::ArtNet],
                                       Translate(Text::ArtNet),
                                       [this, &options](const QString &address) {
                                           // Cleared with the attempt, or each later call would
                                           // open the link anew.
                                           options.restartArtNet = false;
                                           return artNet->Open(address);
                                       },
                                       [this](bool isOpen) {
                                           if (isOpen) {
                                               // With the manager open and the flag cleared, this
                                               // call skips the opening and goes on to the search
                                               // for nodes.
                                               RestartArtNet(false);
                                           } else {
                                               artNet->Close();  // else the dark frames meet a cable that is back
                                               thread->OnArtNetLost();
                                           }
                                       }};
        if (network.Open(link) != LinkState::Open) {
            thread->OnArtNetLost();
            // The user's command ends with the failure, so nodes found later don't change the
            // output mode.
            startedByUser = false;
            return;
        }
    }
    FindNodes(poll);
    // This is the thread's method, not the one of the same name here, so the output mode stays as
    // it is.
    thread->OnArtNodeDetected();
}

void CDeviceLinks::FindNodes(bool anew) {
    // Comes before the rest: with noRefresh set, even a request for a new search stops the
    // polling.
    if (GetOptions()->artNetOut.noRefresh) {
        artNet->StopPolling();
    } else if (anew || !artNet->IsPolling()) {
        artNet->StartPolling();
    }
}

void CDeviceLinks::OnArtNodeDetected() {
    // With no nodes known, the thread is told of the loss. With nodes known but none present, it
    // is told nothing here.
    if (artNet->GetNbNodes() == 0) {
        thread->OnArtNetLost();
    } else if (artNet->IsAnyThere()) {
        COptionsStore &options = *GetOptions();
        // Interfaces that are in use keep their output.
        if (startedByUser && options.dmxMode == CAppSettings::Interfaces && !thread->areInterfacesInUse) {
            options.dmxMode = CAppSettings::ArtNet;
        }
        thread->OnArtNodeDetected();
    }
    // Cleared after any report, so only the first one after StartArtNet can switch the output to
    // Art-Net.
    startedByUser = false;
}

void CDeviceLinks::ShowMissingNodes() {
    // With the output on interfaces the list is empty, so absent nodes aren't reported as missing.
    errors.SetMissing(Connection::ArtNet,
                      GetOptions()->dmxMode == CAppSettings::Interfaces ? QStringList() : artNet->MissingNodes());
}

void CDeviceLinks::TakeShowNodes() {
    const ShowContent &content = GetShow()->Content();
    // A show without stored nodes doesn't cause a manager to be created.
    if (content.artNetNodes.isEmpty()) {
        return;
    }
    CreateArtNetManager();
    if (!artNet) {
        return;
    }
    TakeStoredNodes(*artNet, content.artNetNodes, content.savedUniverses);
    if (artNet->IsOpen()) {
        // An open link is searched anew for the nodes just taken over. On a closed one, that waits
        // until RestartArtNet opens it.
        FindNodes(true);
    }
}

void CDeviceLinks::StoreShowNodes() {
    // Without a manager, the show keeps the nodes that it already has.
    if (artNet) {
        GetShow()->Content().artNetNodes = StoredNodes(*artNet);
    }
}

void CDeviceLinks::Close() {
    // Comes first, so that no change of the link calls back while the manager is being taken down.
    network.StopFollowing();
    if (thread) {
        // The thread has to let go of the manager before it is deleted.
        thread->SetArtNetManager(nullptr);
    }
    artNet.reset();
    // Lets UpdateDmxInputState start Art-Net again later.
    wasStarted = false;
}
