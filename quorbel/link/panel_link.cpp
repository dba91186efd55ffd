#include "quorbel/link/panel_link.h"

#include <algorithm>

#include "common/files/json_node.h"

namespace {

constexpr int kPingMs = 5000;
constexpr int kDevicesMs = 300, kDesksMs = 1000;  // the time that they have to answer a search
constexpr int kMovedMs = 20000;      // after which a desk may be back at another address; a restart is shorter
constexpr int kReplacedMs = 300000;  // no computer needs so long to start
constexpr int kMostServers = 64;

/// Formatted: by its line breaks a server tells a live panel from a remote controller.
QByteArray Message(SpKind kind, const JsonNode *content = nullptr) {
    JsonNode message(JsonNode::Object);
    message.AppendChild({"typ", int(kind)});
    if (content) {
        JsonNode named = *content;
        named.SetName("content");
        message.AppendChild(named);
    }
    return message.WriteFormatted();
}

quint16 PortOf(bool device) {
    return device ? kSpDevicePort : kSpServerPort;
}

/// What programs without a serial of their own say: to panels, and to remote controllers.
constexpr char kNoSerial[] = "0000", kDeskNumber[] = "10002", kMapperNumber[] = "10005";

/// As far as is known.
bool AreAlike(const CPanelLink::Server &one, const CPanelLink::Server &other) {
    return one.isDevice == other.isDevice &&
           (one.program.isEmpty() || other.program.isEmpty() || one.program == other.program);
}

QString LabelOf(const QString &serial, const QHostAddress &address) {
    if (serial == kNoSerial || serial == kDeskNumber || serial == kMapperNumber) {
        return QStringLiteral("Server - ") + address.toString();
    }
    return serial.isEmpty() ? address.toString() : serial;
}

}  // namespace

CPanelLink::CPanelLink(PanelSocket &socket) : socket(socket), agreement(kPingMs) {}

// --- Finding a server

std::optional<CPanelLink::Server> CPanelLink::StandIn() const {
    const bool isAnother = HasDesk() && registered && !registered->isDevice && !(*registered == *home);
    return isAnother ? registered : std::nullopt;
}

void CPanelLink::SetHome(const std::optional<Server> &server, const std::optional<Server> &standIn) {
    home = server;
    registered = standIn;
}

void CPanelLink::Refresh() {
    isStarted = true;
    aloneMs = 0;
    Search();
    if (!bound) {
        emit bindFailed();
    }
}

void CPanelLink::ChooseServer(int index) {
    if (index >= 0 && index < servers.size()) {
        home = servers[index];
        Connect(index);
    }
}

/// Devices first: they have a port of their own, and the panel stays on that of the desks as soon as one answers.
void CPanelLink::Search() {
    servers.clear();
    chosen = -1;
    deskKnown = lost = isRefused = false;
    LookFor(true);
}

void CPanelLink::LookFor(bool devices) {
    Bind(devices);
    Discover();
    emit statusChanged();
}

void CPanelLink::Bind(bool forDevices) {
    isOnDevicePort = forDevices;
    bound = socket.Bind(forDevices ? kSpDeviceClientPort : kSpClientPort);
    pieces.Clear();
}

void CPanelLink::Discover() {
    sinceSearchMs = 0;
    if (isOnDevicePort || HasDevice()) {
        Send(SpKind::DiscoverPanel, searchAddress, kSpDevicePort);
    }
    if (isOnDevicePort && !(chosen >= 0 && HasDesk())) {
        return;
    }
    if (isOnDevicePort || !IsConnected()) {
        Send(SpKind::DiscoverRemote, searchAddress, kSpServerPort);
    } else if (StandIn()) {
        // The mapper may have the home's address by now. What goes to all may be late on a wireless network.
        Send(SpKind::DiscoverRemote, home->address, kSpServerPort);
        Send(SpKind::DiscoverPanel, home->address, kSpServerPort);
    }
    Send(SpKind::DiscoverPanel, searchAddress, kSpServerPort);  // last: by it a program numbers its buttons
}

/// Another one may have its address by now. Devices have serials of their own.
bool CPanelLink::IsHome(const Server &server) const {
    if (!home || !AreAlike(server, *home)) {
        return false;
    }
    const bool isNamedDevice = server.isDevice && !server.program.isEmpty() && !home->program.isEmpty();
    return isNamedDevice || server == *home;
}

int CPanelLink::Favourite() const {
    const std::function<bool(const Server &)> wishes[] = {
        [this](const Server &one) { return IsHome(one); },
        [this](const Server &one) { return one == StandIn(); },
        [this](const Server &one) { return !one.isDevice && (!HasDesk() || AreAlike(one, *home)); },
        [](const Server &one) { return one.isDevice; },
    };
    for (const auto &wish : wishes) {
        const auto found = std::find_if(servers.begin(), servers.end(), wish);
        if (found != servers.end()) {
            return int(found - servers.begin());
        }
    }
    return -1;
}

void CPanelLink::Connect(int index) {
    const Server server = servers[index];
    if (registered && !(*registered == server)) {
        socket.Send(Message(SpKind::Leave), registered->address, PortOf(registered->isDevice));
    }
    chosen = index;
    registered = server;
    deskKnown = lost = isRefused = false;
    pendingKind = SpKind::None;
    if (isOnDevicePort != server.isDevice) {
        Bind(server.isDevice);
    }
    agreement.Begin();
    Ask(agreement.Advance(0));
    emit statusChanged();
}

void CPanelLink::AddServer(const QString &serial, const QHostAddress &address, bool isDevice) {
    const Server found{LabelOf(serial, address), address, isDevice, serial == kNoSerial ? QString() : serial};
    if (lost && found == *registered && found.program == registered->program) {
        OnAnswer();  // it is there, and nobody who answers after it may take its place
    }
    const bool isLongLost = deskKnown && IsLongLost();
    // Its computer may have gone home. It is heard of anew when it comes back, and so is who has come since.
    const bool standsIn = isLongLost && isDevice && !IsDevice() && HasDesk();
    // In place of a desk that was lost long ago, who wasn't there beside it is the same at another address. Or another
    // hall's, which has started while that one restarts.
    const int known = servers.indexOf(found);
    const bool hasMoved =
        isLongLost && AreAlike(known < 0 ? found : servers[known], *registered) && !neighbours.contains(found);
    if (standsIn || hasMoved) {
        servers = standsIn ? neighbours : servers;
        servers.removeAll(*registered);
        chosen = -1;
    }
    int index = servers.indexOf(found);
    if ((index >= 0 && !hasMoved && !standsIn) || (index < 0 && servers.size() >= kMostServers)) {
        return;
    }
    if (index < 0) {
        const auto after = [&found](const Server &server) { return server.label > found.label; };
        index = int(servers.insert(std::find_if(servers.begin(), servers.end(), after), found) - servers.begin());
        chosen += int(chosen >= index);
    }
    const bool isMissed = IsDevice() && HasDesk() && AreAlike(found, *home);
    const bool isEarly = isDevice && chosen < 0;  // who else is there will be listed, too
    const bool isWanted =
        home ? (IsHome(found) && !isEarly) || isMissed : !isDevice && !deskKnown && Favourite() == index;
    if (hasMoved || standsIn || isWanted) {
        // Who is left for it may be the same one at its last address. If not, it is heard of anew.
        if (chosen >= 0 && deskKnown && AreAlike(found, servers[chosen])) {
            servers.removeAt(chosen);
        }
        return Connect(servers.indexOf(found));
    }
    emit statusChanged();
}

bool CPanelLink::IsLongLost() const {
    return lost && sinceAnswerMs > kMovedMs;
}

// --- What goes out

void CPanelLink::Advance(int elapsedMs) {
    if (!isStarted) {
        return;
    }
    sinceAnswerMs = std::min(sinceAnswerMs + elapsedMs, 2 * kMovedMs);
    if (elapsedMs > CSpAgreement::kSleepMs) {
        agreement.Distrust();
        elapsedMs = CSpAgreement::kLongestStepMs;
    }
    sinceSearchMs += elapsedMs;
    const bool wasAlone = IsAlone();
    aloneMs = Favourite() >= 0 ? 0 : std::min(aloneMs + elapsedMs, 2 * kAloneMs);
    if (IsAlone() != wasAlone) {
        emit statusChanged();
    }
    AdvanceHome(elapsedMs);
    chosen < 0 ? AdvanceSearch() : AdvanceLink(elapsedMs);
}

void CPanelLink::AdvanceHome(int elapsedMs) {
    const bool isWithAnother = IsConnected() && !IsDevice() && HasDesk() && !servers.contains(*home);
    withAnotherMs = isWithAnother ? withAnotherMs + elapsedMs : 0;
    if (withAnotherMs > kReplacedMs) {
        home = registered;
        emit statusChanged();
    }
}

void CPanelLink::AdvanceSearch() {
    if (sinceSearchMs <= (isOnDevicePort ? kDevicesMs : kDesksMs)) {
        return;
    }
    const int favourite = Favourite();
    if (isOnDevicePort || favourite < 0) {
        LookFor(!isOnDevicePort);
    } else {
        Connect(favourite);
    }
}

void CPanelLink::AdvanceLink(int elapsedMs) {
    const SpKind question = agreement.Advance(elapsedMs);
    if (agreement.IsSilent() && !deskKnown) {
        return Search();
    }
    if (agreement.IsSilent() && !std::exchange(lost, true)) {
        pendingKind = SpKind::None;
        emit statusChanged();
    }
    if (question != SpKind::None) {
        Ask(question);
    } else if (sinceSearchMs > kPingMs && (!lost || IsLongLost())) {
        if (lost) {  // a network that comes back may have given other addresses to the panel and to the desk
            Bind(IsDevice() || HasDesk());
            if (!bound) {
                Bind(IsDevice());
            }
        }
        Discover();  // whoever is there beside the desk isn't the same at another address, should it get lost
    } else if (isOnDevicePort && !IsDevice() && sinceSearchMs > kDevicesMs) {
        Bind(false);  // a desk on this computer needs the devices' port for its interfaces
    } else if (!agreement.IsInDoubt() && std::exchange(pendingKind, SpKind::None) != SpKind::None) {
        socket.Send(pendingMessage, RemoteAddress(), PortOf(IsDevice()));
        agreement.OnDeed();
    }
}

bool CPanelLink::Queue(SpKind kind, const JsonNode &content) {
    if (IsConnected()) {
        pendingKind = kind;
        pendingMessage = Message(kind, &content);
    }
    return IsConnected();
}

void CPanelLink::WithdrawPress() {
    if (pendingKind == SpKind::Scene || pendingKind == SpKind::Trigger) {
        pendingKind = SpKind::None;
    }
}

void CPanelLink::WithdrawCommand() {
    if (pendingKind == SpKind::Command && !agreement.IsAhead()) {  // else the server doesn't know the last one yet
        pendingKind = SpKind::None;
    }
}

void CPanelLink::Ask(SpKind question) {
    const JsonNode content = JsonNode::Parse(CSpAgreement::PingContent());
    Send(question, RemoteAddress(), PortOf(IsDevice()), question == SpKind::Ping && !IsDevice() ? &content : nullptr);
}

void CPanelLink::Send(SpKind kind, const QHostAddress &to, quint16 port, const JsonNode *content) {
    if (bound) {
        socket.Send(Message(kind, content), to, port);
    }
}

// --- What comes in

void CPanelLink::OnDatagram(const QByteArray &datagram, const QHostAddress &from, quint16 toPort) {
    const bool isServer = chosen >= 0 && from == RemoteAddress();
    const bool isSearching = !IsConnected() || sinceSearchMs <= kDesksMs;
    if (!isServer && !isSearching) {
        return;
    }
    if (isServer) {
        agreement.OnDatagram();
    }
    const std::optional<QByteArray> whole = pieces.Feed(datagram, from);
    if (!whole) {
        return;
    }
    const SpMessage message = ReadSpMessage(*whole);
    if (message.kind == SpKind::Announce && isSearching && message.content.contains("serial")) {
        AddServer(ReadSpAnnouncement(message.content).serial, from, toPort == kSpDeviceClientPort);
    } else if (!isServer) {
        return;
    } else if (message.kind == SpKind::Ping) {
        OnAnswer();
        agreement.OnEcho(message.content);
    } else if (message.kind == SpKind::Full) {
        OnRefusal();
    } else if (message.hasContent) {
        const bool isList = message.kind == SpKind::State || message.kind == SpKind::List;
        const bool isJoined = whole->size() > datagram.size();
        if (isList && isJoined && !IsDevice() && !ReadSpState(message.content).IsWhole()) {
            return agreement.RequestState();  // a piece was lost
        }
        if (message.kind == SpKind::State) {
            OnState();
        }
        emit received(message);
    }
}

void CPanelLink::OnAnswer() {
    sinceAnswerMs = 0;
    neighbours = servers;
}

void CPanelLink::OnState() {
    agreement.OnState();
    OnAnswer();
    deskKnown = true;
    lost = isRefused = false;
    const bool isHome = IsDevice() ? IsHome(*registered) : home == registered;
    if ((!home && !IsDevice()) || (isHome && !registered->program.isEmpty())) {
        home = registered;
    }
    emit statusChanged();
}

void CPanelLink::OnRefusal() {
    agreement.OnRefusal();
    deskKnown = false;
    pendingKind = SpKind::None;
    if (!std::exchange(isRefused, true)) {
        emit refused();
    }
    emit statusChanged();
}
