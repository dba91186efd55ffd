#include "tests/standin/json_device.h"

#include <QJsonArray>
#include <algorithm>

namespace {

constexpr quint16 kDevicePort = 8011, kClientPort = 8012, kRelayPort = 8020;
constexpr int kOwnSocket = 0, kZones = 5;

enum Typ {
    kPing = 1,
    kLeave = 3,
    kRegister = 6,
    kState = 7,
    kScene = 8,
    kTrigger = 9,
    kColor = 10,
    kCommand = 11,
    kChannel = 12,
    kChannels = 13,
    kDiscover = 14,
    kAnnounce = 15,
    kList = 18,
    kGetChannels = 20,
    kSetClock = 26,
    kGetClock = 27,
    kSetNode = 30,
    kGetNode = 31,
    kClock = 32,
    kNode = 33,
    kReboot = 34,
    kSwitchSignal = 35,
    kSetName = 36,
    kGetName = 37,
    kName = 38,
    kIntroduce = 101
};

QJsonObject Wrapped(const QJsonValue &content) {
    return {{"content", content}};
}

QJsonObject ButtonList(const std::vector<JsonDeviceState::Button> &buttons) {
    QJsonArray entries;
    for (const auto &button : buttons) {
        entries << QJsonObject{{"n", button.name}, {"id", button.id}, {"a", button.zone}, {"l", 0}, {"s", button.on}};
    }
    return Wrapped(entries);
}

}  // namespace

int JsonDeviceState::Playing(int zone) const {
    for (const Button &scene : scenes) {
        if (scene.on && scene.zone == zone) {
            return scene.id;
        }
    }
    return 0;
}

QByteArrayList JsonDeviceState::Heard(int typ) const {
    QByteArrayList found;
    for (const CJsonSockets::Message &message : heard) {
        if (message.typ == typ) {
            found << message.bytes;
        }
    }
    return found;
}

CJsonDevice::CJsonDevice(const QString &address, const QString &searchAddress, JsonDeviceState initial)
    : state(std::move(initial)) {
    const auto handle = [this](const Message &message) { Handle(message); };
    sockets.Listen({address, kDevicePort}, handle);
    if (!searchAddress.isEmpty()) {
        sockets.Listen({searchAddress, kDevicePort}, handle);
    }
    sockets.Start();
}

void CJsonDevice::Press(int zone, int id, bool on) {
    const std::lock_guard lock(sockets.mutex);
    Switch(true, {{"id", id}, {"a", zone}, {"s", on}});
}

void CJsonDevice::TellList() {
    const std::lock_guard lock(sockets.mutex);
    SendToClients(CJsonSockets::Text(kList, Lists()));
}

void CJsonDevice::Tell(const QByteArray &datagram) {
    const std::lock_guard lock(sockets.mutex);
    SendToClients(datagram);
}

void CJsonDevice::RegisterAt(const QString &relayAddress) {
    const std::lock_guard lock(sockets.mutex);
    sockets.Send(kOwnSocket, CJsonSockets::Text(kAnnounce, Announcement()), {relayAddress, kRelayPort});
}

void CJsonDevice::Handle(const Message &message) {
    if (state.isSilent) {
        state.missed << message.typ;
        return;
    }
    state.heard.push_back(message);
    const bool isFromAfar = std::count(introduced.begin(), introduced.end(), message.from) > 0;
    const Address client{message.from.host, isFromAfar ? message.from.port : kClientPort};
    if (message.typ == kDiscover) {
        sockets.Send(kOwnSocket, CJsonSockets::Text(kAnnounce, Announcement()), client);
    } else if (message.typ == kIntroduce) {
        introduced.push_back({message.content["ip"].toString(), quint16(message.content["port"].toInt())});
    } else if (state.isMaster || !state.signal) {
        Obey(message, client);
    }
}

void CJsonDevice::Obey(const Message &message, const Address &client) {
    const QJsonObject &content = message.content;
    switch (message.typ) {
        case kPing:
            return sockets.Send(kOwnSocket, message.bytes, client);
        case kLeave:
        case kRegister:
            clients.erase(std::remove(clients.begin(), clients.end(), client), clients.end());
            if (message.typ == kRegister) {
                clients.push_back(client);
                sockets.Send(kOwnSocket, CJsonSockets::Text(kState, WholeState()), client);
            }
            return;
        case kScene:
        case kTrigger:
            return Switch(message.typ == kScene, content);
        case kColor:
        case kCommand:
            (message.typ == kColor ? state.colors : state.commands)[content["a"].toInt()] = content;
            return SendToClients(message.bytes, client);
        case kChannel:
            Hold(content["univ"].toInt(), content["chan"].toInt(), content["level"].toInt(), content["s"].toBool());
            return SendToClients(message.bytes, client);
        case kChannels:
            for (const QJsonValue &entry : content["channels"].toArray()) {
                Hold(content["universe"].toInt(), entry["c"].toInt(), entry["l"].toInt(), entry["s"].toBool());
            }
            return;
        case kGetChannels:
            for (auto universe = state.channels.begin(); universe != state.channels.end(); ++universe) {
                QJsonArray entries;
                for (auto channel = universe->begin(); channel != universe->end(); ++channel) {
                    entries << QJsonObject{{"c", channel.key()}, {"l", channel.value()}, {"s", true}};
                }
                sockets.Send(kOwnSocket,
                             CJsonSockets::Text(kChannels, {{"universe", universe.key()}, {"channels", entries}}),
                             client);
            }
            return;
        default:
            return Configure(message, client);
    }
}

void CJsonDevice::Configure(const Message &message, const Address &client) {
    const auto answer = [&](int typ, const QJsonObject &content) {
        sockets.Send(kOwnSocket, CJsonSockets::Text(typ, content), client);
    };
    switch (message.typ) {
        case kGetClock:
            return answer(kClock, state.clock);
        case kGetNode:
            return answer(kNode, state.node);
        case kGetName:
            return answer(kName, {{"name", state.name}});
        case kSetClock:
            state.clock = message.content;
            return;
        case kSetNode:
            for (const QString &key : state.node.keys()) {  // it gets no more ports by that
                state.node[key] = message.content[key];
            }
            return;
        case kSetName:
            state.name = message.content["name"].toString();
            return;
        case kReboot:
            state.reboots++;
            return;
        case kSwitchSignal:
            state.signalSwitches++;
            state.signal = !state.signal;
            return;
        default:
            return;
    }
}

void CJsonDevice::Switch(bool isScene, const QJsonObject &request) {
    const int zone = request["a"].toInt(), id = request["id"].toInt();
    const bool on = request["s"].toBool();
    auto &buttons = isScene ? state.scenes : state.triggers;
    const auto named = std::find_if(buttons.begin(), buttons.end(),
                                    [&](const auto &button) { return button.zone == zone && button.id == id; });
    const bool endsZone = isScene && id == 0;
    if (named == buttons.end() && !endsZone) {
        return;
    }
    if (endsZone || (isScene && on)) {
        for (auto &scene : state.scenes) {
            scene.on = scene.on && scene.zone != zone;
        }
        state.colors.remove(zone);
        state.commands.remove(zone);
    }
    if (!endsZone) {
        named->on = on;
    }
    SendToClients(CJsonSockets::Text(isScene ? kScene : kTrigger, {{"id", id}, {"a", zone}, {"s", on && !endsZone}}));
}

void CJsonDevice::Hold(int universe, int channel, int level, bool held) {
    if (held) {
        state.channels[universe][channel] = level;
    } else {
        state.channels[universe].remove(channel);
    }
}

void CJsonDevice::SendToClients(const QByteArray &datagram, const Address &except) {
    for (const Address &client : clients) {
        if (!state.isSilent && !(client == except)) {
            sockets.Send(kOwnSocket, datagram, client);
        }
    }
}

QJsonObject CJsonDevice::Announcement() const {
    return {{"serial", state.serial}, {"name", state.name}, {"msstate", state.isMaster}, {"signal", state.signal}};
}

/// The remote controller reads "trg", the live panel "prg".
QJsonObject CJsonDevice::Lists() const {
    return {
        {"scn", ButtonList(state.scenes)}, {"trg", ButtonList(state.triggers)}, {"prg", ButtonList(state.triggers)}};
}

/// The remote controller reads the lists of all zones, the live panel the first zone alone.
QJsonObject CJsonDevice::WholeState() const {
    const QJsonObject white{{"r", 255}, {"g", 255}, {"b", 255}, {"w", 0}};
    QJsonArray colors, commands;
    for (int zone = 0; zone < kZones; ++zone) {
        colors << state.colors.value(zone, {{"color", white}, {"rgbw", zone == 0}, {"s", false}, {"a", zone}});
        commands << state.commands.value(zone, {{"dim", 50}, {"speed", 50}, {"a", zone}});
    }
    QJsonObject whole = Lists();
    whole["clrlist"] = Wrapped(colors);
    whole["cmdlist"] = Wrapped(commands);
    whole["clr"] = Wrapped(colors.first());
    whole["cmd"] = Wrapped(commands.first());
    return whole;
}
