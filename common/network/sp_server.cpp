#include "common/network/sp_server.h"

#include <QHostInfo>
#include <algorithm>
#include <map>

#include "common/base/erase_if.h"

namespace {

constexpr int kMaxClients = 10;
constexpr size_t kMaxPeers = 64;
constexpr int kSilentMs = 20000;  ///< clients ping every few seconds
constexpr int kRelayMs = 10000;
/// A client that drags a slider sends 40. Whoever sends more than this loses the rest, so that it holds up no other.
constexpr int kMessagesPerSecond = 100;
constexpr int kWatchListsMs = 250;
constexpr char kNoSerial[] = "0000", kDeskSerial[] = "10002", kMapperSerial[] = "10005";

bool IsButton(SpKind kind) {
    return kind == SpKind::Scene || kind == SpKind::Trigger;
}

bool AreSameButtons(const QVector<SpScene> &some, const QVector<SpScene> &others) {
    return std::equal(some.begin(), some.end(), others.begin(), others.end(), [](const SpScene &a, const SpScene &b) {
        return a.id == b.id && a.area == b.area && a.name == b.name;
    });
}

}  // namespace

CSpServer::CSpServer(SpStateSource &source, quint16 serverPort, quint16 clientPort, QObject *parent)
    : QObject(parent), source(source), serverPort(serverPort), clientPort(clientPort) {
    clock.start();
    connect(&endpoint, &CUdpEndpoint::datagram, this, &CSpServer::OnDatagram);
    connect(&listTimer, &QTimer::timeout, this, [this] {
        if (GetNbClients() > 0) {
            WatchLists();
        }
    });
    connect(&relayTimer, &QTimer::timeout, this, [this] { relay.isNull() ? FindRelay() : RegisterAtRelay(); });
}

bool CSpServer::Open(const QString &address) {
    Close();
    listTimer.start(kWatchListsMs);
    return endpoint.Open(address, serverPort);
}

void CSpServer::Close() {
    endpoint.Close();
    listTimer.stop();
    peers.clear();
}

void CSpServer::SetPorts(quint16 newServerPort, quint16 newClientPort) {
    serverPort = newServerPort;
    clientPort = newClientPort;
}

void CSpServer::SetSerial(const QString &newSerial) {
    serial = newSerial;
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
    if (peer.isStranger && message.kind != SpKind::None) {
        Meet(peer, message.kind, data);
    }
    switch (message.kind) {
        case SpKind::Ping:
            return OnPing(data, peer);
        case SpKind::Leave:
            peer.isClient = false;
            peer.knowsLists = true;
            return;
        case SpKind::Register:
            WatchLists();
            if (Register(peer)) {
                SendState(peer);
            }
            return;
        case SpKind::DiscoverPanel:
        case SpKind::DiscoverRemote:
            peer.usesPages = message.kind == SpKind::DiscoverRemote;
            SendWhole(Announcement(peer.usesPages), peer);
            return RegisterAtRelay();
        case SpKind::HeldChannels:
            peer.knowsLists = true;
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
            return message.hasContent ? OnRequest(message, data, peer) : void();
        default:
            return;
    }
}

/// A client of an earlier run of this program goes on as if nothing had happened, and doesn't say again what it is.
/// Its writing tells: live panels break their messages into lines, remote controllers never do.
void CSpServer::Meet(Peer &stranger, SpKind kind, const QByteArray &data) {
    stranger.isStranger = false;
    stranger.usesPages = !data.contains('\n');
    stranger.knowsLists = kind == SpKind::DiscoverPanel || kind == SpKind::DiscoverRemote || kind == SpKind::Register;
}

void CSpServer::OnPing(const QByteArray &data, Peer &peer) {
    if (!peer.knowsLists && (peer.isClient || GetNbClients() < kMaxClients)) {
        WatchLists();
        peer.isClient = true;
        SendState(peer);  // before the echo, at which the client sends the taps that have waited
    }
    SendWhole(data, peer);
}

void CSpServer::OnRequest(const SpMessage &message, const QByteArray &data, Peer &peer) {
    const bool isButton = IsButton(message.kind);
    const bool listsHaveChanged = (isButton || !peer.isClient) && WatchLists() && peer.isClient;
    if (!Register(peer) || (isButton && listsHaveChanged)) {
        return;
    }
    if (isButton && !peer.knowsLists) {  // the button that was pressed may be another one by now
        return SendState(peer);
    }
    PassOn(message, data, peer);
    if (isButton && !peer.usesPages) {
        // A live panel drops the first list after its press. The next one tells it which scenes have given way.
        SendPieces(SpText(SpKind::List, "{" + ListMembers(false, false) + "}"), peer);
    }
    Apply(message, peer.usesPages);
    if (message.kind == SpKind::Channels) {
        SendUniverse(ReadSpUniverse(message.content), &peer);
    }
    // Clients take it that these release the live commands, as they do on a device. Programs keep theirs.
    if (isButton ? ReadSpScene(message.content).on
                 : message.kind == SpKind::Command && ReadSpCommand(message.content).next) {
        SendColor();
        SendCommands();
    }
}

void CSpServer::PassOn(const SpMessage &message, const QByteArray &data, const Peer &from) {
    // Programs have one colour and one set of commands; and clients take `Channels` for all that a universe holds.
    const bool isLive = message.kind == SpKind::Color || message.kind == SpKind::Command;
    if ((isLive && message.content["a"].toInt() != 0) || message.kind == SpKind::Channels) {
        return;
    }
    const bool isButton = IsButton(message.kind);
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

QByteArray CSpServer::ListMembers(bool usesPages, bool withNames) {
    const bool exchanged = source.HasPages() && !usesPages;
    const QVector<SpScene> scenes = source.Scenes(), triggers = source.Triggers();
    return ListMember("scn", SpKind::Scene, exchanged ? triggers : scenes, exchanged, withNames) + "," +
           ListMember(usesPages ? "trg" : "prg", SpKind::Trigger, exchanged ? scenes : triggers, exchanged, withNames);
}

bool CSpServer::WatchLists() {
    QVector<SpScene> scenes = source.Scenes(), triggers = source.Triggers();
    if (AreSameButtons(scenes, toldScenes) && AreSameButtons(triggers, toldTriggers)) {
        return false;
    }
    toldScenes = std::move(scenes);
    toldTriggers = std::move(triggers);
    for (Peer &peer : peers) {
        if (peer.isClient) {
            peer.knowsLists = false;
            SendState(peer);
        }
    }
    return true;
}

void CSpServer::SendState(Peer &to) {
    const QByteArray color = SpText(SpKind::Color, SpColorContent(source.Color()));
    const QByteArray command = SpText(SpKind::Command, SpCommandContent(source.Command()));
    SendPieces(SpText(SpKind::State,
                      "{" + ListMembers(to.usesPages, true) + ",\"clr\":" + color + ",\"cmd\":" + command + "}"),
               to);
    if (to.usesPages) {
        SendPieces(SpText(SpKind::TimeLine, SpTimeLineContent(source.TimeLine())), to);
    } else {
        to.knowsLists = true;  // live panels confirm nothing
    }
}

void CSpServer::SendUniverse(int universe, const Peer *except) {
    QVector<SpChannel> channels = source.HeldChannels();
    EraseIf(channels, [universe](const SpChannel &channel) { return channel.universe != universe; });
    const QByteArray message = SpText(SpKind::Channels, SpChannelsContent(universe, channels));
    SendToClients([&](const Peer &peer) { return &peer != except && universe >= 0 ? message : QByteArray(); });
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
    WatchLists();
    const QByteArray forPages = SpText(SpKind::List, "{" + ListMembers(true, false) + "}");
    const QByteArray forPanels = SpText(SpKind::List, "{" + ListMembers(false, false) + "}");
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
    if (on) {  // as after a client's press
        SendColor();
        SendCommands();
    }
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

QByteArray CSpServer::Announcement(bool usesPages) const {
    const QString standIn = !usesPages ? kNoSerial : source.HasPages() ? kDeskSerial : kMapperSerial;
    return SpText(SpKind::Announce, SpObject({SpMember("serial", serial.isEmpty() ? standIn : serial)}));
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
    // Looking an address up would ask for its name, and wait for a name server that may be silent.
    if (const QHostAddress literal(relayHost); !literal.isNull()) {
        relay = literal;
        return RegisterAtRelay();
    }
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
        endpoint.Send(Announcement(false), relay, kSpRelayPort);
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
    peer.isStranger = false;
    peer.usesPages = true;  // only remote controllers know the relay
    SendWhole(SpText(SpKind::Ping), peer);
}
