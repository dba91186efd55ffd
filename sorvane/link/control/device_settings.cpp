/*
 * Reads a device's clock, name and network settings from its messages and sends changed ones back.
 * Two copies of the network settings are kept: one that may carry edits and one as last reported,
 * and comparing them shows which fields were edited. A new report fills in the unedited fields and
 * leaves the others. Sending needs a first report, and a reboot sends the settings before it waits
 * out a delay, which Advance must be called to count down.
 */
#include "sorvane/link/control/device_settings.h"

#include "common/network/network_addresses.h"

namespace sorvane {
namespace {

constexpr int kFirstYear = 2020;
constexpr int kRebootDelayMs = 400;  // for the device to store its settings
constexpr int kPortsOfEveryDevice = 2;
// Indexed by port, so there must be a name for each of NodeSettings::kPorts.
constexpr const char *kUniverseMembers[] = {"universe", "universe2", "universe3", "universe4"};

QDateTime ReadClock(const QJsonObject &content) {
    // A missing member reads as 0, which makes the date invalid, and Report then drops the whole
    // time.
    const auto number = [&content](const char *name) { return content[name].toInt(); };
    // Without a zone, so that no hour is missing when summer time begins.
    return {QDate(number("year"), number("month"), number("day")),
            QTime(number("hour"), number("minute"), number("second")), Qt::UTC};
}

NodeSettings ReadNode(const QJsonObject &content) {
    NodeSettings node;
    node.shortName = content["shortname"].toString();
    node.longName = content["longname"].toString();
    node.address = content["ip"].toString();
    node.mask = content["mask"].toString();
    node.subnet = content["subnet"].toInt();
    for (size_t port = 0; port < NodeSettings::kPorts; ++port) {
        // A missing universe means 0 for the first two ports, but for later ones that the device
        // has no such port.
        const int missing = port < kPortsOfEveryDevice ? 0 : NodeSettings::kNoSuchPort;
        node.universes[port] = content[kUniverseMembers[port]].toInt(missing);
    }
    node.mode = content["config"].toInt();
    node.dhcp = content["dhcp"].toBool();
    return node;
}

QByteArray NodeContent(const NodeSettings &node) {
    QByteArrayList members{SpMember("shortname", node.shortName), SpMember("longname", node.longName),
                           SpMember("ip", node.address), SpMember("mask", node.mask), SpMember("subnet", node.subnet)};
    for (size_t port = 0; port < NodeSettings::kPorts; ++port) {
        const int universe = node.universes[port];
        // The mark for a port that doesn't exist is negative and must not reach the device, so for
        // the later ports -1 would be sent as 0.
        members << SpMember(kUniverseMembers[port], port < kPortsOfEveryDevice ? universe : std::max(universe, 0));
    }
    return SpObject(members << SpMember("config", node.mode) << SpMember("dhcp", node.dhcp));
}

}  // namespace

bool CDeviceSettings::SetClock(const QDateTime &time) {
    const QDate day = time.date();
    const QTime clock = time.time();
    // A year before 2020 is refused before anything is queued.
    if (day.year() < kFirstYear) {
        return false;
    }
    return session.Queue(SpKind::SetClock, SpObject({SpMember("hour", clock.hour()), SpMember("minute", clock.minute()),
                                                     SpMember("second", clock.second()), SpMember("year", day.year()),
                                                     SpMember("month", day.month()), SpMember("day", day.day())}));
}

bool CDeviceSettings::SetName(const QString &name) {
    return session.Queue(SpKind::SetName, SpObject({SpMember("name", name)}));
}

bool CDeviceSettings::SendNode() {
    // Before the first report the fields hold mere defaults, and sending them would overwrite the
    // device's real settings.
    if (!isNodeKnown) {
        return false;
    }
    if (!ParseIpv4(node.address) || !ParseIpv4(node.mask)) {
        // Without DHCP a malformed address or mask stops the sending, and the edits stay for the
        // user to correct.
        if (!node.dhcp) {
            return false;
        }
        // With DHCP the fields are locked, so what was begun in them can't be finished.
        node.address = unedited.address;
        node.mask = unedited.mask;
        emit nodeChanged();
    }
    // If the message can't be queued, the edits are kept and the caller learns of the failure.
    if (!session.Queue(SpKind::SetNode, NodeContent(node))) {
        return false;
    }
    DiscardEdits();
    return true;
}

bool CDeviceSettings::Reboot() {
    // Known settings must go out first; if they can't, there is no reboot. If no report has come
    // yet, the reboot goes ahead without them.
    if (session.IsOffline() || (isNodeKnown && !SendNode())) {
        return false;
    }
    reboot.Start(kRebootDelayMs);
    return true;
}

void CDeviceSettings::Advance(int elapsedMs) {
    if (reboot.Advance(elapsedMs)) {
        session.Queue(SpKind::Reboot);
    }
}

void CDeviceSettings::Clear() {
    node = unedited = {};
    isNodeKnown = false;
    // Otherwise a reboot still waiting would be sent after the state has been cleared.
    reboot.Stop();
    emit nodeChanged();
}

void CDeviceSettings::Report(const SpMessage &message) {
    if (message.kind == SpKind::Node) {
        TakeNode(ReadNode(message.content));
    } else if (message.kind == SpKind::Name) {
        // The name isn't stored here but only passed on, as is the clock.
        emit nameReported(message.content["name"].toString());
    } else if (const QDateTime time = ReadClock(message.content); time.isValid()) {
        emit clockReported(time);
    }
}

void CDeviceSettings::TakeNode(const NodeSettings &reported) {
    // Applied to each member in turn. If subnet was reported as 1 and is still 1, a report of 2
    // replaces it; if it was edited to 3, the 3 stays.
    const auto take = [&](auto... members) {
        ((node.*members = node.*members == unedited.*members ? reported.*members : node.*members), ...);
    };
    take(&NodeSettings::shortName, &NodeSettings::longName, &NodeSettings::address, &NodeSettings::mask,
         &NodeSettings::subnet, &NodeSettings::mode, &NodeSettings::dhcp);
    for (size_t port = 0; port < NodeSettings::kPorts; ++port) {
        // A negative universe in the report wins even over an edit, since a port that the device
        // lacks can't be set.
        if (node.universes[port] == unedited.universes[port] || reported.universes[port] < 0) {
            node.universes[port] = reported.universes[port];
        }
    }
    // Must follow the comparisons above, which need the previous report to tell edited fields from
    // untouched ones.
    unedited = reported;
    isNodeKnown = true;
    emit nodeChanged();
}

}  // namespace sorvane
