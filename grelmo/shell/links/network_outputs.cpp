/*
 * Creates the Art-Net and sACN managers, hands them to the DMX thread and keeps their sockets in
 * step with the settings. A restart describes its link with two callbacks, one that opens the
 * socket and one that hears when the link comes or goes. Opening may put a question to the user,
 * and Close can run meanwhile. Close clears the thread pointer, which therefore tells afterwards
 * whether there is still anything to do.
 */
#include "grelmo/shell/links/network_outputs.h"

#include "common/base/texts.h"
#include "common/network/artnet_manager.h"
#include "common/network/network_addresses.h"
#include "common/network/stored_nodes.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/engine/sacn_manager.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/shell/links/status_icons.h"

CNetworkOutputs::CNetworkOutputs(QWidget &mainWindow, CStatusIcons &statusIcons)
    : links(mainWindow, statusIcons), icons(statusIcons) {}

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
    // The links stop following first, then the thread lets go of both managers, and only then are
    // they destroyed. In another order the thread could be left with a pointer to a manager that
    // is gone.
    links.StopFollowing();
    if (thread) {
        thread->SetArtNetManager(nullptr);
        thread->SetSacnManager(nullptr);
    }
    thread = nullptr;
    artNet.reset();
    sacn.reset();
}

/// The program may have closed during a question.
bool CNetworkOutputs::Open(const CNetworkLinks::Link &link) {
    // The thread is tested after the link has been opened, so that a Close during the question is
    // noticed.
    const bool isOpen = links.Open(link) == LinkState::Open && thread;
    icons.SetRunning(link.connection, isOpen);
    return isOpen;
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
/// Output and input share a link, which follows its address while one of them is on.
void CNetworkOutputs::SwitchedOff(Connection protocol) {
    const DmxSettings &dmx = GetOptions()->dmx;
    if (protocol == Connection::ArtNet && artNet) {
        // With Art-Net output off this passes an empty list, which clears the report of missing
        // nodes. If only the input went off, the list is just renewed.
        ShowMissingNodes();
    } else if (protocol == Connection::Sacn && sacn && sacn->IsListening() && !dmx.sacnIn.enabled) {
        RestartSacn();  // leaves the group
    }
    // Art-Net output switched off while its input is on gives true, and the link goes on being
    // followed. A protocol other than these two gives false and is let go at once.
    const bool isStillOn = protocol == Connection::ArtNet
                               ? dmx.artNet || dmx.artNetIn.enabled
                               : protocol == Connection::Sacn && (dmx.sacn || dmx.sacnIn.enabled);
    if (isStillOn) {
        return;
    }
    links.StopFollowing(protocol);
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
    // The capture refers to the settings themselves, not to a copy or to this function's local
    // name, so each call sees the present input settings. No value means that input is off.
    artNet = std::make_unique<CArtNetManager>(kUniverses, [&input] {
        return input.enabled ? std::optional(ArtNetInputInfo{input.subNet, input.portCount}) : std::nullopt;
    });
    artNet->SetNodeNames(input.shortName, input.longName);
    QObject::connect(artNet.get(), &CArtNetManager::polled, &icons, [this] { ShowMissingNodes(); });
    thread->SetArtNetManager(artNet.get());
}

void CNetworkOutputs::RestartArtNet(bool poll) {
    COptionsStore &options = *GetOptions();
    CreateArtNetManager();
    // A socket that is open at the right address stays, so that no frame is lost.
    const auto open = [this](const QString &address) {
        if (!thread || (artNet->IsOpen() && address == artNetAddress)) {
            return thread != nullptr;
        }
        thread->SetArtNetOutput(false);
        // An address the machine lacks is noted as empty. When the same address is asked for
        // later, it differs from the note, so the socket is opened anew even if it is open
        // already.
        artNetAddress = HasLocalAddress(address) ? address : QString();  // else its network is still to come
        return artNet->Open(address);
    };
    const auto changed = [this](bool isOpen) {
        if (isOpen) {
            // Passing false keeps a polling that is already running instead of starting it over.
            RestartArtNet(false);
        } else {
            artNet->Close();  // its card may be another one when it returns
            icons.SetRunning(Connection::ArtNet, false);
        }
    };
    if (Open({Connection::ArtNet, options.localAddresses.artNet, options.linkCards[Connection::ArtNet],
              Translate(Text::ArtNet), open, changed})) {
        thread->SetArtNetOutput(true);
        FindNodes(poll);
    }
}

void CNetworkOutputs::FindNodes(bool anew) {
    // The setting against refreshing wins even when a new search is asked for. Otherwise polling
    // starts on request or when none is running.
    if (GetOptions()->dmx.artNetOut.noRefresh) {
        artNet->StopPolling();
    } else if (anew || !artNet->IsPolling()) {
        artNet->StartPolling();
    }
}

void CNetworkOutputs::ShowMissingNodes() {
    icons.SetMissing(Connection::ArtNet, GetOptions()->dmx.artNet ? artNet->MissingNodes() : QStringList());
}

void CNetworkOutputs::TakeProjectNodes() {
    const std::optional<QStringList> &texts = GetProject()->content.artNetNodes;
    // A project without a stored list leaves the manager's nodes alone, whereas a stored but empty
    // list is still taken over.
    if (!texts) {
        return;
    }
    CreateArtNetManager();
    TakeStoredNodes(*artNet, *texts, kUniverses);
    // With no open socket the search waits: RestartArtNet calls FindNodes once the link is open.
    if (artNet->IsOpen()) {
        FindNodes(true);
    }
}

void CNetworkOutputs::StoreView() {
    // Without a manager nothing is written, so the project keeps the nodes it was loaded with.
    if (artNet) {
        GetProject()->content.artNetNodes = StoredNodes(*artNet);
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
    // Unlike Art-Net there is no test for a socket that is already open: each run calls Start with
    // the input settings of that moment. That is how SwitchedOff gets the manager to stop
    // listening.
    const auto open = [this, &input = options.dmx.sacnIn](const QString &address) {
        return sacn->Start(input.sacnUniverse, address, input.enabled, input.multicast);
    };
    const auto changed = [this](bool isOpen) { isOpen ? RestartSacn() : icons.SetRunning(Connection::Sacn, false); };
    if (Open({Connection::Sacn, options.localAddresses.sacn, options.linkCards[Connection::Sacn],
              QStringLiteral("sACN"), open, changed})) {
        thread->SetSacnOutput(true);
    }
}
