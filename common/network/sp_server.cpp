#include "common/network/sp_server.h"

#include <QHostInfo>
#include <algorithm>
#include <map>

namespace {

constexpr int kMaxClients = 10;
constexpr size_t kMaxPeers = 64;
constexpr int kSilentMs = 20000;  ///< clients ping every few seconds
constexpr int kRelayMs = 10000;
/// A client that drags a slider sends 40. Whoever sends more than this loses the rest, so that it holds up no other.
constexpr int kMessagesPerSecond = 100;

}  // namespace

CSpServer::CSpServer(SpStateSource &source, quint16 serverPort, quint16 clientPort, QObject *parent)
    : QObject(parent), source(source), serverPort(serverPort), clientPort(clientPort) {
    clock.start();
    connect(&endpoint, &CUdpEndpoint::datagram, this, &CSpServer::OnDatagram);
    connect(&relayTimer, &QTimer::timeout, this, [this] { relay.isNull() ? FindRelay() : RegisterAtRelay(); });
}

bool CSpServer::Open(const QString &address) {
    Close();
    return endpoint.Open(address, serverPort);
}

void CSpServer::Close() {
    endpoint.Close();
    peers.clear();
}

void CSpServer::SetPorts(quint16 newServerPort, quint16 newClientPort) {
    serverPort = newServerPort;
    clientPort = newClientPort;
}

void CSpServer::SetSerial(const QString &newSerial) {
    serial = newSerial.isEmpty() ? QStringLiteral("0000") : newSerial;
}

int CSpServer::GetNbClients() const {
    return int(std::count_if(peers.begin(), peers.end(), [](const Peer &peer) { return peer.isClient; }));
}

CSpServer::Peer &CSpServer::PeerAt(const QHostAddress &address) {
    const auto known =
        std::find_if(peers.begin(), peers.end(), [&address](const Peer &peer) { return peer.address == address; });
    if (known != peers.end()) {
        peers.splice(peers.begin(), peers, known);  // the last one was silent for the longest time
        return peers.front();
    }
    if (peers.size() >= kMaxPeers) {
        const auto oldest = std::find_if(peers.rbegin(), peers.rend(), [](const Peer &peer) { return !peer.isClient; });
        peers.erase(std::next(oldest).base());
    }
    Peer peer;
    peer.address = address;
    peer.port = clientPort;
    peers.push_front(peer);
    return peers.front();
}

bool CSpServer::Register(Peer &peer) {
    if (!peer.isClient && GetNbClients() >= kMaxClients) {
        const auto silent =
            std::find_if(peers.rbegin(), peers.rend(), [](const Peer &other) { return other.isClient; });
        if (clock.elapsed() - silent->lastHeard <= kSilentMs) {
            SendWhole(SpText(SpKind::Full), peer);
            return false;
        }
        silent->isClient = false;
    }
    peer.isClient = true;
    return true;
}

void CSpServer::OnDatagram(const QByteArray &data, const QHostAddress &from) {
    if (from == relay) {
        return OnRelayMessage(ReadSpMessage(data));
    }
    Peer &peer = PeerAt(from);
    peer.lastHeard = clock.elapsed();
    if (peer.second != peer.lastHeard / 1000) {
        peer.second = peer.lastHeard / 1000;
        peer.messagesInSecond = 0;
    }
    if (++peer.messagesInSecond <= kMessagesPerSecond) {
        Answer(ReadSpMessage(data), data, peer);
    }
}

void CSpServer::Answer(const SpMessage &message, const QByteArray &data, Peer &peer) {
    switch (message.kind) {
        case SpKind::Ping:
            return SendWhole(data, peer);
        case SpKind::Leave:
            peer.isClient = false;
            return;
        case SpKind::Register:
            if (Register(peer)) {
                SendState(peer);
            }
            return;
        case SpKind::DiscoverPanel:
        case SpKind::DiscoverRemote:
            peer.usesPages = message.kind == SpKind::DiscoverRemote;
            SendWhole(Announcement(), peer);
            return RegisterAtRelay();
        case SpKind::HeldChannels:
            return SendHeldChannels(peer);
        case SpKind::Scene:
        case SpKind::Trigger:
        case SpKind::Color:
        case SpKind::Command:
        case SpKind::Channel:
        case SpKind::Channels:
        case SpKind::Colors:
        case SpKind::TimeLine:
        case SpKind::Options:
            // A client of an earlier run of this program goes on as if nothing had happened.
            if (message.hasContent && Register(peer)) {
                PassOn(message, data, peer);
                Apply(message, peer.usesPages);
            }
            return;
        default:
            return;
    }
}

void CSpServer::PassOn(const SpMessage &message, const QByteArray &data, const Peer &from) {
    const bool isButton = message.kind == SpKind::Scene || message.kind == SpKind::Trigger;
    for (const Peer &peer : peers) {
        // The same number means another button to clients that number them differently; the next list tells them.
        const bool understands = !isButton || !source.HasPages() || peer.usesPages == from.usesPages;
        if (peer.isClient && &peer != &from && understands) {
            SendWhole(data, peer);
        }
    }
}

void CSpServer::Apply(const SpMessage &message, bool usesPages) {
    const bool exchanged = source.HasPages() && !usesPages;
    switch (message.kind) {
        case SpKind::Scene:
        case SpKind::Trigger: {
            const SpScene scene = ReadSpScene(message.content);
            const int page = exchanged ? 0 : scene.area;
            if ((message.kind == SpKind::Scene) != exchanged) {
                emit sceneRequested(scene.id, page, scene.on);
            } else {
                emit triggerRequested(scene.id, page, scene.on);
            }
            return;
        }
        case SpKind::Color:
            return emit colorRequested(ReadSpColor(message.content));
        case SpKind::Command:
            return emit commandRequested(ReadSpCommand(message.content));
        case SpKind::TimeLine:
            return emit timeLineRequested(ReadSpTimeLine(message.content));
        case SpKind::Channel:
        case SpKind::Channels: {
            const bool isOne = message.kind == SpKind::Channel;
            for (const SpChannel &channel : isOne ? ReadSpChannel(message.content) : ReadSpChannels(message.content)) {
                emit channelRequested(channel);
            }
            return emit channelsDone();
        }
        default:
            return;
    }
}

void CSpServer::SendWhole(const QByteArray &message, const Peer &to) {
    endpoint.Send(message, to.address, to.port);
}

void CSpServer::SendPieces(const QByteArray &message, const Peer &to) {
    for (const QByteArray &piece : SpPieces(message)) {
        endpoint.Send(piece, to.address, to.port);
    }
}

void CSpServer::SendToClients(const std::function<QByteArray(const Peer &)> &messageFor) {
    for (const Peer &peer : peers) {
        if (peer.isClient) {
            SendPieces(messageFor(peer), peer);
        }
    }
}

namespace {

QByteArray ListMember(const char *name, SpKind kind, const QVector<SpScene> &scenes, bool onlyFirstPage,
                      bool withNames) {
    QByteArrayList entries;
    for (const SpScene &scene : scenes) {
        if (!onlyFirstPage || scene.area == 0) {
            entries << SpSceneContent(scene, withNames);
        }
    }
    return QByteArray("\"") + name + "\":" + SpText(kind, "[" + entries.join(',') + "]");
}

}  // namespace

QByteArray CSpServer::Lists(bool usesPages, bool withNames) {
    const bool exchanged = source.HasPages() && !usesPages;
    const QVector<SpScene> scenes = source.Scenes(), triggers = source.Triggers();
    return ListMember("scn", SpKind::Scene, exchanged ? triggers : scenes, exchanged, withNames) + "," +
           ListMember(usesPages ? "trg" : "prg", SpKind::Trigger, exchanged ? scenes : triggers, exchanged, withNames);
}

void CSpServer::SendState(const Peer &to) {
    const QByteArray color = SpText(SpKind::Color, SpColorContent(source.Color()));
    const QByteArray command = SpText(SpKind::Command, SpCommandContent(source.Command()));
    SendPieces(
        SpText(SpKind::State, "{" + Lists(to.usesPages, true) + ",\"clr\":" + color + ",\"cmd\":" + command + "}"), to);
}

void CSpServer::SendHeldChannels(const Peer &to) {
    std::map<int, QVector<SpChannel>> universes;
    for (const SpChannel &channel : source.HeldChannels()) {
        universes[channel.universe] << channel;
    }
    for (const auto &[universe, channels] : universes) {
        SendPieces(SpText(SpKind::Channels, SpChannelsContent(universe, channels)), to);
    }
}

void CSpServer::SendList() {
    const QByteArray forPages = SpText(SpKind::List, "{" + Lists(true, false) + "}");
    const QByteArray forPanels = SpText(SpKind::List, "{" + Lists(false, false) + "}");
    SendToClients([&](const Peer &peer) { return peer.usesPages ? forPages : forPanels; });
}

void CSpServer::SendSceneState(int id, int page, bool on) {
    SendButton(true, id, page, on);
}

void CSpServer::SendTriggerState(int id, int page, bool on) {
    SendButton(false, id, page, on);
}

void CSpServer::SendButton(bool isScene, int id, int page, bool on) {
    SpScene scene;
    scene.id = id;
    scene.area = page;
    scene.on = on;
    const QByteArray content = SpSceneContent(scene, false);
    SendToClients([&](const Peer &peer) {
        const bool exchanged = source.HasPages() && !peer.usesPages;
        const bool isShown = !exchanged || page == 0;
        return isShown ? SpText(isScene != exchanged ? SpKind::Scene : SpKind::Trigger, content) : QByteArray();
    });
}

void CSpServer::SendColor() {
    const QByteArray message = SpText(SpKind::Color, SpColorContent(source.Color()));
    SendToClients([&](const Peer &) { return message; });
}

void CSpServer::SendCommands() {
    const QByteArray message = SpText(SpKind::Command, SpCommandContent(source.Command()));
    SendToClients([&](const Peer &) { return message; });
}

void CSpServer::SendTimeLineState(const SpTimeLine &state) {
    const QByteArray message = SpText(SpKind::TimeLine, SpTimeLineContent(state));
    SendToClients([&](const Peer &) { return message; });
}

QByteArray CSpServer::Announcement() const {
    return SpText(SpKind::Announce, "{\"serial\":" + SpString(serial) + "}");
}

void CSpServer::SetRelay(const QString &host) {
    QHostInfo::abortHostLookup(relayLookup);
    relay.clear();
    relayHost = host;
    relayTimer.stop();
    if (!host.isEmpty()) {
        relayTimer.start(kRelayMs);
        FindRelay();
    }
}

void CSpServer::FindRelay() {
    QHostInfo::abortHostLookup(relayLookup);
    relayLookup = QHostInfo::lookupHost(relayHost, this, [this](const QHostInfo &info) {
        for (const QHostAddress &address : info.addresses()) {
            if (address.protocol() == QAbstractSocket::IPv4Protocol) {
                relay = address;
                return RegisterAtRelay();
            }
        }
    });
}

void CSpServer::RegisterAtRelay() {
    if (!relay.isNull()) {
        endpoint.Send(Announcement(), relay, kSpRelayPort);
    }
}

void CSpServer::OnRelayMessage(const SpMessage &message) {
    const QHostAddress client(message.content["ip"].toString());
    const int port = message.content["port"].toInt();
    if (message.kind != SpKind::RelayPeer || client.protocol() != QAbstractSocket::IPv4Protocol || port < 1 ||
        port > 0xFFFF) {
        return;
    }
    // The ping opens the way through this side's router; the client's own messages come from there.
    Peer &peer = PeerAt(client);
    peer.port = quint16(port);
    SendWhole(SpText(SpKind::Ping), peer);
}
