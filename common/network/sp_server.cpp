/*
 * Serves remote controls over UDP and keeps them up to date. A datagram runs from OnDatagram,
 * which limits each sender, through Answer to OnRequest, which checks it, passes it on to other
 * clients and applies it as a signal. In the other direction the program reports changes through
 * the Send methods, while a timer compares lists and held channels with those last told. What is
 * known of a sender lives in its Peer, whose flags decide whether a ping brings the whole state.
 * The relay's messages take a path of their own.
 */
#include "common/network/sp_server.h"

#include <QHostInfo>
#include <algorithm>

namespace {

constexpr int kMaxClients = 10;
// Must stay above kMaxClients: PeerAt makes room by dropping a peer that is no client, and among
// 64 with at most 10 clients there is one.
constexpr size_t kMaxPeers = 64;
constexpr int kSilentMs = 20000;  ///< clients ping every few seconds
constexpr int kRelayMs = 10000;
/// A client that drags a slider sends 40 messages. Whoever sends more than this loses the rest, so that it holds up no
/// other and not the light. A long message takes as much time as several short ones.
constexpr int kShareOfSecond = 100, kShortBytes = 1000;
constexpr int kClientUniverses = 4;
constexpr int kWatchListsMs = 250;
constexpr char kNoSerial[] = "0000", kDeskSerial[] = "10002", kMapperSerial[] = "10005";

bool IsButton(SpKind kind) {
    return kind == SpKind::Scene || kind == SpKind::Trigger;
}

// Whether a button is on isn't compared, so a press doesn't send the whole state again. Lists of
// different length differ.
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
            WatchChannels();
        }
    });
    connect(&relayTimer, &QTimer::timeout, this, [this] { relay.isNull() ? FindRelay() : RegisterAtRelay(); });
}

bool CSpServer::Open(const QString &address) {
    Close();
    listTimer.start(kWatchListsMs);
    toldChannels = ChannelMessages();
    return !CUdpEndpoint::IsInUse(address, serverPort) && endpoint.Open(address, serverPort);
}

void CSpServer::Close() {
    endpoint.Close();
    listTimer.stop();
    peers.clear();
}

// The open endpoint stays where it is: the server port counts from the next Open. The client port
// goes to peers met from now on, while known ones keep theirs.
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

// Finds or creates the peer and moves it to the front. The address alone tells peers apart, and a
// new one is answered at clientPort, not at the port that its datagram came from.
CSpServer::Peer &CSpServer::PeerAt(const QHostAddress &address) {
    const auto known =
        std::find_if(peers.begin(), peers.end(), [&address](const Peer &peer) { return peer.address == address; });
    if (known != peers.end()) {
        peers.splice(peers.begin(), peers, known);  // the last one was silent for the longest time
        return peers.front();
    }
    if (peers.size() >= kMaxPeers) {
        const auto oldest = std::find_if(peers.rbegin(), peers.rend(), [](const Peer &peer) { return !peer.isClient; });
        // base() points one element behind the one that a reverse iterator means; stepping on
        // first makes it the peer itself.
        peers.erase(std::next(oldest).base());
    }
    Peer peer;
    peer.address = address;
    peer.port = clientPort;
    peers.push_front(peer);
    return peers.front();
}

// When all places are taken, the hindmost client loses its own if it was silent for more than 20
// s: after 25 s it makes room, after 15 s the newcomer is told `Full`. It stays a peer and may
// register again.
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
        peer.shareOfSecond = 0;
    }
    // A datagram of 2500 bytes counts 1 + 2 = 3, so 33 of them fit into a second, or 100 of less
    // than 1000 bytes. What is dropped is still a sign of life, as lastHeard is set before.
    peer.shareOfSecond += 1 + data.size() / kShortBytes;
    if (peer.shareOfSecond <= kShareOfSecond) {
        Answer(ReadSpMessage(data), data, peer);
    }
}

void CSpServer::Answer(const SpMessage &message, const QByteArray &data, Peer &peer) {
    if (peer.isStranger && message.kind != SpKind::None) {
        Meet(peer, message.kind, data);
    }
    switch (message.kind) {
        case SpKind::Ping:
            return OnPing(message, data, peer);
        case SpKind::Leave:
            // With hasNews set or knowsLists unset, a late ping would make OnPing take the peer in
            // again. As they stand it gets the echo alone.
            peer.isClient = peer.hasNews = false;
            peer.knowsLists = true;
            return;
        case SpKind::Register:
            // Before Register, so that a newcomer isn't among the clients that WatchLists sends
            // the state to, and gets it just once.
            WatchLists();
            return Register(peer) ? AnswerState(peer) : void();
        case SpKind::DiscoverPanel:
        case SpKind::DiscoverRemote:
            peer.usesPages = message.kind == SpKind::DiscoverRemote;
            SendWhole(Announcement(peer.usesPages), peer);
            return RegisterAtRelay();
        case SpKind::HeldChannels:
            peer.knowsLists = true;
            for (const auto &[universe, held] : ChannelMessages()) {
                SendPieces(held, peer);
            }
            return;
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
    // These kinds come from a client that starts anew. Any other is taken to have lists of an
    // earlier run, whose numbers may mean other buttons now: its presses need a name, and a ping
    // brings the state.
    stranger.knowsLists = kind == SpKind::DiscoverPanel || kind == SpKind::DiscoverRemote || kind == SpKind::Register;
}

// A client that tells `sent` notices itself what it has missed. For others, hasNews means that
// something sent since the last ping may be lost: the first ping afterwards brings the state, the
// second only the echo. A sender with outdated lists is taken in too while there is room; unlike
// Register, this turns nobody out and sends no `Full`.
void CSpServer::OnPing(const SpMessage &message, const QByteArray &data, Peer &peer) {
    const bool isCounting = message.content.contains("sent");
    const bool hasMissed = std::exchange(peer.hasNews, false) && !isCounting;
    if ((hasMissed || !peer.knowsLists) && (peer.isClient || GetNbClients() < kMaxClients)) {
        WatchLists();
        peer.isClient = true;
        AnswerState(peer);  // before the echo, at which the client sends the taps that have waited
    }
    // The number counts this echo too.
    SendWhole(isCounting ? SpText(SpKind::Ping, SpObject({SpMember("sent", peer.sent + 1)})) : data, peer);
}

void CSpServer::OnRequest(const SpMessage &message, const QByteArray &data, Peer &peer) {
    const bool isButton = IsButton(message.kind);
    // WatchLists has to run before the press is judged, and stands left of peer.isClient, or a
    // newcomer's press would skip it. The result says that this peer has just been sent the state,
    // so a refusal needn't send it again.
    const bool hasNewLists = (isButton || !peer.isClient) && WatchLists() && peer.isClient;
    if (!Register(peer)) {
        return;
    }
    if (isButton && !IsMeant(message, peer)) {
        return hasNewLists ? void() : AnswerState(peer);
    }
    PassOn(message, data, peer);
    if (isButton && !peer.usesPages) {
        // A live panel drops the first list after its press. The next one tells it which scenes have given way.
        SendPieces(SpText(SpKind::List, "{" + ListMembers(false, false) + "}"), peer);
    }
    Apply(message, peer);
    if (message.kind == SpKind::Channels) {
        // PassOn holds `Channels` back; the other clients get the whole universe as it stands
        // after the change.
        SendUniverse(ReadSpUniverse(message.content), &peer);
    }
    if (message.kind == SpKind::Channel || message.kind == SpKind::Channels) {
        // The others have been told already; without this the next WatchChannels would tell them
        // once more.
        toldChannels = ChannelMessages();
    }
    // Clients take it that these release the live commands, as they do on a device. Programs keep theirs.
    if (isButton ? ReadSpScene(message.content).on
                 : message.kind == SpKind::Command && ReadSpCommand(message.content).next) {
        SendColor();
        SendCommands();
    }
}

// To clients without pages, a program with pages shows its triggers as scenes and its scenes as
// triggers, both of page 0 only. So a `Scene` with id 3 from a live panel means trigger 3 of page
// 0, whatever its area. ListMembers, SendButton and PassOn must keep to the same exchange.
CSpServer::Press CSpServer::PressOf(const SpMessage &message, const Peer &peer) const {
    const bool isExchanged = source.HasPages() && !peer.usesPages;
    const SpScene pressed = ReadSpScene(message.content);
    return {(message.kind == SpKind::Scene) != isExchanged, pressed.id, isExchanged ? 0 : pressed.area, pressed.on};
}

/// A number may stand for another button than the one that the user has read. Most clients say its name too.
bool CSpServer::IsMeant(const SpMessage &message, const Peer &peer) const {
    const QString name = ReadSpScene(message.content).name;
    if (name.isEmpty()) {
        return peer.knowsLists;
    }
    const Press press = PressOf(message, peer);
    const QVector<SpScene> &list = press.isScene ? toldScenes : toldTriggers;
    // The told lists are searched, as they are what the client has read. Both names go through
    // SpString because a text that UTF-8 can't hold, such as half a surrogate pair, comes back
    // changed.
    return std::any_of(list.begin(), list.end(), [&](const SpScene &button) {
        return button.id == press.id && button.area == press.page && SpString(button.name) == SpString(name);
    });
}

void CSpServer::PassOn(const SpMessage &message, const QByteArray &data, const Peer &from) {
    // Programs have one colour and one set of commands; and clients take `Channels` for all that a universe holds.
    const bool isLive = message.kind == SpKind::Color || message.kind == SpKind::Command;
    if ((isLive && message.content["a"].toInt() != 0) || message.kind == SpKind::Channels) {
        return;
    }
    const bool isButton = IsButton(message.kind);
    for (Peer &peer : peers) {
        // The same number means another button to clients that number them differently; the next list tells them.
        const bool understands = !isButton || !source.HasPages() || peer.usesPages == from.usesPages;
        if (peer.isClient && &peer != &from && understands) {
            peer.hasNews = true;
            SendWhole(data, peer);
        }
    }
}

void CSpServer::Apply(const SpMessage &message, const Peer &peer) {
    switch (message.kind) {
        case SpKind::Scene:
        case SpKind::Trigger: {
            const Press press = PressOf(message, peer);
            return press.isScene ? emit sceneRequested(press.id, press.page, press.on)
                                 : emit triggerRequested(press.id, press.page, press.on);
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

void CSpServer::SendWhole(const QByteArray &message, Peer &to) {
    // Every datagram to a peer must pass here: the echo tells this number, and one left out could
    // hide a loss from the client.
    to.sent++;
    endpoint.Send(message, to.address, to.port);
}

void CSpServer::SendPieces(const QByteArray &message, Peer &to) {
    for (const QByteArray &piece : SpPieces(message)) {
        SendWhole(piece, to);
    }
}

void CSpServer::SendToClients(const std::function<QByteArray(const Peer &)> &messageFor) {
    for (Peer &peer : peers) {
        if (const QByteArray message = peer.isClient ? messageFor(peer) : QByteArray(); !message.isEmpty()) {
            peer.hasNews = true;
            SendPieces(message, peer);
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
            // SendState may get lost and doesn't set this again, so the next ping repeats the
            // state. For a live panel AnswerState then sets it; a client that uses pages gets the
            // state with each ping until it asks for the held channels.
            peer.knowsLists = false;
            SendState(peer);
        }
    }
    return true;
}

// Leaves hasNews as it is. If it were set, the state sent for one ping would make the next ping
// bring another, without end.
void CSpServer::SendState(Peer &to) {
    const QByteArray color = SpText(SpKind::Color, SpColorContent(source.Color()));
    const QByteArray command = SpText(SpKind::Command, SpCommandContent(source.Command()));
    SendPieces(SpText(SpKind::State,
                      "{" + ListMembers(to.usesPages, true) + ",\"clr\":" + color + ",\"cmd\":" + command + "}"),
               to);
    if (to.usesPages) {
        SendPieces(SpText(SpKind::TimeLine, SpTimeLineContent(source.TimeLine())), to);
    }
}

void CSpServer::AnswerState(Peer &to) {
    SendState(to);
    to.knowsLists = to.knowsLists || !to.usesPages;  // live panels confirm nothing
}

// One finished message per universe: 0 to 3 always, higher ones only while something is held
// there. The texts also serve to compare, so the same channels in another order count as a change.
std::map<int, QByteArray> CSpServer::ChannelMessages() {
    std::map<int, QVector<SpChannel>> held;
    for (int universe = 0; universe < kClientUniverses; ++universe) {
        held[universe];  // clients must hear too that nothing is held there any more
    }
    for (const SpChannel &channel : source.HeldChannels()) {
        held[channel.universe] << channel;
    }
    std::map<int, QByteArray> messages;
    for (const auto &[universe, channels] : held) {
        messages[universe] = SpText(SpKind::Channels, SpChannelsContent(universe, channels));
    }
    return messages;
}

void CSpServer::WatchChannels() {
    std::map<int, QByteArray> messages = ChannelMessages();
    for (const auto &[universe, message] : messages) {
        if (message != toldChannels[universe]) {
            SendToClients([&text = message](const Peer &) { return text; });
        }
    }
    toldChannels = std::move(messages);
}

// Sends nothing for a universe that has no message, such as the -1 of a request that names none.
void CSpServer::SendUniverse(int universe, const Peer *except) {
    const std::map<int, QByteArray> messages = ChannelMessages();
    if (const auto found = messages.find(universe); found != messages.end()) {
        SendToClients([&](const Peer &peer) { return &peer != except ? found->second : QByteArray(); });
    }
}

// A `List` has no names, so its numbers only make sense to clients that know the present buttons:
// WatchLists sends changed ones first. Both texts are made once, not per client.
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
    // When the program has pages, trigger 3 of page 0 goes to a live panel as `Scene` 3, and
    // trigger 3 of page 1 isn't sent to it at all.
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
    // An answer to the earlier lookup must not set the relay of a host that is given up. An empty
    // host turns the relay off.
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
        // The first IPv4 address is taken; without one the relay stays null, and the timer tries
        // again.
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
    // Answers go to the port that the relay names, in place of clientPort; its range was checked,
    // so the cast cuts nothing off. The peer becomes a client only through messages of its own.
    peer.port = quint16(port);
    peer.isStranger = false;
    peer.usesPages = true;  // only remote controllers know the relay
    SendWhole(SpText(SpKind::Ping), peer);
}
