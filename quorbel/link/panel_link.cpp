#include "quorbel/link/panel_link.h"

#include <algorithm>

#include "common/files/json_node.h"

namespace {

constexpr int kPingMs = 5000, kLostMs = 20000;
constexpr int kQuietMs = 1000;   // after which the user has let go of a fader
constexpr int kAnswerMs = 1000;  // the time that servers have for a search or a registration
constexpr int kMostServers = 64;
constexpr CPanelLink::Ports kDeskPorts{kSpClientPort, kSpServerPort}, kDevicePorts{kSpDeviceClientPort, kSpDevicePort};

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

QString LabelOf(const QString &serial, const QHostAddress &address) {
    if (serial == QLatin1String("0000")) {  // the programs have no serial
        return QStringLiteral("Server - ") + address.toString();
    }
    return serial.isEmpty() ? address.toString() : serial;
}

}  // namespace

// --- Finding a server

void CPanelLink::Refresh() {
    isStarted = true;
    isRefused = false;
    SwitchPorts(kDeskPorts);
    if (!bound) {
        emit bindFailed();
    }
}

void CPanelLink::ChooseServer(int index) {
    if (index >= 0 && index < servers.size()) {
        Leave();
        chosen = index;
        Refresh();
    }
}

void CPanelLink::SwitchPorts(Ports newPorts) {
    ports = newPorts;
    bound = socket.Bind(ports.local);
    deskKnown = lost = false;
    sincePingMs = sinceAnswerMs = sinceRequestMs = 0;
    if (!bound) {
        emit statusChanged();
        return;
    }
    if (!servers.isEmpty()) {
        Register();
    } else {
        remoteAddress = searchAddress;
        Send(SpKind::DiscoverPanel);
    }
    emit statusChanged();
}

void CPanelLink::Register() {
    pieces.Clear();
    remoteAddress = servers[chosen].address;
    deskKnown = false;
    registered = true;
    Send(SpKind::Register);
}

/// None has answered at either port: whoever is still there answers the next search.
void CPanelLink::ForgetServers() {
    servers.clear();
    chosen = -1;
    registered = false;
}

void CPanelLink::Leave() {
    if (std::exchange(registered, false)) {
        Send(SpKind::Leave);
    }
}

/// The first of the list is the one to talk to, until it has answered. In place of a lost one, it is the newcomer: the
/// same at another address.
void CPanelLink::AddServer(const QString &serial, const QHostAddress &address) {
    const auto isKnown = [&address](const Server &server) { return server.address == address; };
    if (servers.size() >= kMostServers || std::any_of(servers.begin(), servers.end(), isKnown)) {
        return;
    }
    const QString label = LabelOf(serial, address);
    const auto after = [&label](const Server &server) { return server.label > label; };
    const auto place = servers.insert(std::find_if(servers.begin(), servers.end(), after), {label, address});
    const int index = int(place - servers.begin());
    chosen = lost ? index : deskKnown ? chosen + int(index <= chosen) : 0;
    if (!registered || remoteAddress != servers[chosen].address) {
        Leave();
        Register();
    }
    emit statusChanged();
}

// --- What goes out

void CPanelLink::Advance(int elapsedMs) {
    if (!isStarted) {
        return;
    }
    sincePingMs += elapsedMs;
    sinceAnswerMs += elapsedMs;
    sinceRequestMs += elapsedMs;
    sinceSentMs += elapsedMs;
    if (!deskKnown) {
        if (sinceRequestMs > kAnswerMs) {
            if (ports.local == kDevicePorts.local && !isRefused) {
                ForgetServers();
            }
            SwitchPorts(ports.local == kSpClientPort ? kDevicePorts : kDeskPorts);
        }
    } else if (!lost && sinceAnswerMs > kLostMs) {
        lost = true;
        pendingKind = SpKind::None;
        emit statusChanged();
    } else if (sincePingMs > kPingMs) {
        sincePingMs = 0;
        if (lost) {
            // A network that comes back may have given other addresses to the panel and to the desk.
            bound = socket.Bind(ports.local);
            sinceRequestMs = 0;
            Send(SpKind::DiscoverPanel, searchAddress);
        }
        Send(SpKind::Ping);
    } else if (std::exchange(pendingKind, SpKind::None) != SpKind::None) {
        socket.Send(pendingMessage, remoteAddress, ports.remote);
        isUnsure = true;
        sinceSentMs = 0;
    }
}

bool CPanelLink::Queue(SpKind kind, const JsonNode &content) {
    if (IsConnected()) {
        pendingKind = kind;
        pendingMessage = Message(kind, &content);
    }
    return IsConnected();
}

void CPanelLink::Send(SpKind kind, const QHostAddress &to) {
    if (bound) {
        socket.Send(Message(kind), to, ports.remote);
    }
}

// --- What comes in

void CPanelLink::OnDatagram(const QByteArray &datagram, const QHostAddress &from) {
    const bool isServer = registered && from == remoteAddress;
    const bool isSearching = !deskKnown || sinceRequestMs <= kAnswerMs;
    const std::optional<QByteArray> whole = isServer || isSearching ? pieces.Feed(datagram, from) : std::nullopt;
    if (!whole) {
        return;
    }
    const SpMessage message = ReadSpMessage(*whole);
    if (message.kind == SpKind::Announce && isSearching && message.content.contains("serial")) {
        AddServer(ReadSpAnnouncement(message.content).serial, from);
    } else if (!isServer) {
        return;
    } else if (message.kind == SpKind::Ping) {
        sinceAnswerMs = 0;
        // What the panel shows may be wrong: after a lost link, or when a press got lost.
        if (lost || (isUnsure && sinceSentMs > kQuietMs)) {
            Send(SpKind::Register);
        }
        if (!lost) {
            // Whoever is there beside it isn't the same at another address, should it get lost.
            sinceRequestMs = 0;
            Send(SpKind::DiscoverPanel, searchAddress);
        }
    } else if (message.kind == SpKind::Full) {
        OnRefused();
    } else if (message.hasContent) {
        if (message.kind == SpKind::State) {
            OnState();
        }
        emit received(message);
    }
}

void CPanelLink::OnState() {
    // A waiting press means a button of the old lists, and whatever waits for another server isn't meant for this one.
    if (!deskKnown || pendingKind == SpKind::Scene || pendingKind == SpKind::Trigger) {
        pendingKind = SpKind::None;
    }
    deskKnown = true;
    lost = isRefused = isUnsure = false;
    sinceAnswerMs = 0;
    emit statusChanged();
}

void CPanelLink::OnRefused() {
    deskKnown = false;
    if (!std::exchange(isRefused, true)) {
        emit refused();
    }
    emit statusChanged();
}
