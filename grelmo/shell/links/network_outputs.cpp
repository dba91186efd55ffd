#include "grelmo/shell/links/network_outputs.h"

#include "common/base/texts.h"
#include "common/network/artnet_manager.h"
#include "common/network/stored_nodes.h"
#include "common/windows/devices/network_choice.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/engine/sacn_manager.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/shell/links/status_icons.h"

namespace {

constexpr int kPollMs = 2000;

}  // namespace

CNetworkOutputs::CNetworkOutputs(QWidget &mainWindow, CStatusIcons &statusIcons)
    : window(mainWindow), icons(statusIcons) {}

CNetworkOutputs::~CNetworkOutputs() = default;

void CNetworkOutputs::StartWanted() {
    const DmxSettings &dmx = GetOptions()->dmx;
    if (dmx.artNet || dmx.artNetIn.enabled) {
        RestartArtNet(true);
    }
    if (thread && (dmx.sacn || dmx.sacnIn.enabled)) {  // the program may have closed during a question
        RestartSacn();
    }
}

void CNetworkOutputs::Close() {
    addresses.ForgetAll();
    if (thread) {
        thread->SetArtNetManager(nullptr);
        thread->SetSacnManager(nullptr);
    }
    thread = nullptr;
    artNet.reset();
    sacn.reset();
}

bool CNetworkOutputs::OpenLink(const Link &link, const std::function<bool(const QString &)> &open) {
    QWidget *parent = QApplication::activeModalWidget() ? QApplication::activeModalWidget() : &window;
    const LinkState state = OpenNetworkLink(link.address, link.title, parent,
                                            [this, &open](const QString &address) { return thread && open(address); });
    if (!thread) {
        return false;
    }
    // An error makes the next start try the output again, so there is none for an input alone.
    if (state == LinkState::Open || (state == LinkState::Failed && link.output)) {
        icons.Error(link.connection, state == LinkState::Failed);
    }
    if (state == LinkState::Failed) {
        link.output = false;
    }
    icons.SetRunning(link.connection, state == LinkState::Open);
    addresses.Follow(link.connection, link.address,
                     [this, link, open](bool isHere) { AddressChanged(link, isHere && open(link.address)); });
    return state == LinkState::Open;
}

void CNetworkOutputs::AddressChanged(const Link &link, bool isOpen) {
    if (!isOpen && link.connection == Connection::ArtNet) {
        artNetAddress.clear();  // its card may be another one when it returns
    }
    link.output = link.output || GetOptions()->errorFlags[link.connection];
    icons.Error(link.connection, !isOpen && link.output);
    icons.SetRunning(link.connection, isOpen);
    if (isOpen) {
        link.start();
    }
}

void CNetworkOutputs::Switched(Connection protocol, bool on) {
    if (on && protocol == Connection::ArtNet) {
        RestartArtNet(false);
    } else if (on && protocol == Connection::Sacn) {
        RestartSacn();
    } else if (!on) {
        SwitchedOff(protocol);
    }
    icons.Draw();
}

/// The DMX thread stops sending by itself. Nothing is opened anew without need: that could ask for a network interface.
void CNetworkOutputs::SwitchedOff(Connection protocol) {
    const DmxSettings &dmx = GetOptions()->dmx;
    if (protocol == Connection::ArtNet ? !dmx.artNetIn.enabled : !dmx.sacnIn.enabled) {
        addresses.Forget(protocol);
    }
    if (protocol == Connection::ArtNet && artNet) {
        artNet->SetListening(dmx.artNetIn.enabled);
    } else if (protocol == Connection::Sacn && sacn && sacn->IsListening() && !dmx.sacnIn.enabled) {
        RestartSacn();  // leaves the group
    }
    if (protocol != Connection::Network) {
        icons.Error(protocol, false);
    }
}

// --- Art-Net

void CNetworkOutputs::CreateArtNetManager() {
    if (artNet) {
        return;
    }
    const ArtNetInSettings &input = GetOptions()->dmx.artNetIn;
    artNet = std::make_unique<CArtNetManager>(kUniverses, [&input] {
        return ArtNetInputInfo{input.subNet, input.portCount};
    });
    artNet->SetNodeNames(input.shortName, input.longName);
    thread->SetArtNetManager(artNet.get());
}

void CNetworkOutputs::RestartArtNet(bool poll) {
    COptionsStore &options = *GetOptions();
    CreateArtNetManager();
    // A socket that is open at the right address stays, so that no frame is lost.
    const auto open = [this](const QString &address) {
        if (artNet->IsOpen() && address == artNetAddress) {
            return true;
        }
        thread->SetArtNetOutput(false);
        artNetAddress = address;
        return artNet->Open(address);
    };
    if (!OpenLink({Connection::ArtNet, Translate(Text::ArtNet), options.localAddresses.artNet, options.dmx.artNet,
                   [this] { RestartArtNet(true); }},
                  open)) {
        return;
    }
    artNet->SetListening(options.dmx.artNetIn.enabled);
    thread->SetArtNetOutput(true);
    if (poll) {
        FindNodes();
    }
}

void CNetworkOutputs::FindNodes() {
    const DmxSettings &dmx = GetOptions()->dmx;
    if (dmx.artNetOut.noRefresh) {
        artNet->UseSavedNodes();
    } else {
        artNet->SetListening(dmx.artNetIn.enabled, kPollMs);
        artNet->PollNodes(kPollMs);
    }
}

void CNetworkOutputs::TakeProjectNodes() {
    const std::optional<QStringList> &texts = GetProject()->content.artNetNodes;
    if (!texts) {
        return;
    }
    CreateArtNetManager();
    TakeStoredNodes(*artNet, *texts);
    if (artNet->IsOpen()) {
        FindNodes();  // those that are there get their universes of this project
    }
}

void CNetworkOutputs::StoreView() {
    std::optional<QStringList> &texts = GetProject()->content.artNetNodes;
    if (artNet) {
        StoreNodes(*artNet, texts ? *texts : texts.emplace());
    }
}

// --- sACN

void CNetworkOutputs::RestartSacn() {
    COptionsStore &options = *GetOptions();
    if (!sacn) {
        sacn = std::make_unique<CsACNManager>(options.sacnSource);
        thread->SetSacnManager(sacn.get());
    }
    // Before the first packet; from then on they come with each frame.
    sacn->SetPriority(options.dmx.sacnOut.priority);
    sacn->SetPreview(options.dmx.sacnOut.preview);
    const auto open = [this, &input = options.dmx.sacnIn](const QString &address) {
        return sacn->Start(input.sacnUniverse, address, input.enabled, input.multicast);
    };
    if (OpenLink({Connection::Sacn, QStringLiteral("sACN"), options.localAddresses.sacn, options.dmx.sacn,
                  [this] { RestartSacn(); }},
                 open)) {
        thread->SetSacnOutput(true);
    }
}
