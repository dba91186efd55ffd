/*
 * Answers questions about this machine's IPv4 addresses from the system's current interfaces;
 * nothing is kept between calls. VisitAddresses does the walk: a search returns true from its
 * visitor to end it, a listing returns false to see the rest. Addresses are compared as text in
 * the form that toString gives, except in HasLocalAddress, which compares parsed ones.
 */
#include "common/network/network_addresses.h"

#include <QHostAddress>
#include <QNetworkInterface>
#include <QRegularExpression>
#include <functional>

namespace {

const char kLoopback[] = "127.0.0.1";

/// Every IPv4 address of the running interfaces, in the system's order, until the visitor answers true.
void VisitAddresses(const std::function<bool(const QNetworkInterface &, const QNetworkAddressEntry &)> &visitor) {
    for (const QNetworkInterface &interface : QNetworkInterface::allInterfaces()) {
        // An interface whose cable is out isn't running, so its addresses are missing from the
        // lists built here.
        if (!interface.flags().testFlag(QNetworkInterface::IsRunning)) {
            continue;
        }
        for (const QNetworkAddressEntry &entry : interface.addressEntries()) {
            if (entry.ip().protocol() == QAbstractSocket::IPv4Protocol && visitor(interface, entry)) {
                return;
            }
        }
    }
}

}  // namespace

std::optional<quint32> ParseIpv4(const QString &text) {
    // Three digits at most keep toUInt from overflowing. Numbers from 256 to 999 still pass here
    // and are refused in the loop.
    static const QRegularExpression kForm(QRegularExpression::anchoredPattern(R"([0-9]{1,3}(\.[0-9]{1,3}){3})"));
    if (!kForm.match(text).hasMatch()) {
        return std::nullopt;
    }
    quint32 address = 0;
    for (const QString &part : text.split('.')) {
        if (part.toUInt() > 0xFF) {
            return std::nullopt;
        }
        address = address << 8 | part.toUInt();
    }
    return address;
}

QString BroadcastAddressOf(const QString &address) {
    // An empty text or a loopback address goes back as it came, without a look at the interfaces.
    if (address.isEmpty() || QHostAddress(address).isLoopback()) {
        return address;
    }
    QString found = QStringLiteral("192.168.0.255");
    VisitAddresses([&](const QNetworkInterface &, const QNetworkAddressEntry &entry) {
        if (entry.ip().toString() != address) {
            return false;
        }
        // Interfaces without broadcasts have no such address; their own one reaches whoever is there.
        found = entry.broadcast().isNull() ? address : entry.broadcast().toString();
        return true;
    });
    return found;
}

QString MacAddressOf(const QString &address) {
    QString found;
    VisitAddresses([&](const QNetworkInterface &interface, const QNetworkAddressEntry &entry) {
        if (entry.ip().toString() != address) {
            return false;
        }
        // Qt writes a MAC address with colons, the separator at which ArtPollReply splits its
        // hardwareAddress.
        found = interface.hardwareAddress();
        return true;
    });
    return found;
}

bool IsInUsualNetwork(quint32 address) {
    const quint32 first = address >> 24;
    return first == 192 || first == 172 || first == 10 || first == 2;
}

QString ListLocalAddresses() {
    QStringList texts;
    VisitAddresses([&](const QNetworkInterface &interface, const QNetworkAddressEntry &entry) {
        if (IsInUsualNetwork(entry.ip().toIPv4Address())) {
            texts << interface.humanReadableName() + " : " + entry.ip().toString();
        }
        return false;
    });
    return texts.join(" / ");
}

namespace {

NetworkInterface::Kind KindOf(const QNetworkInterface &interface) {
    switch (interface.type()) {
        case QNetworkInterface::Ethernet:
            return NetworkInterface::Ethernet;
        case QNetworkInterface::Wifi:
            return NetworkInterface::Wireless;
        case QNetworkInterface::Loopback:
            return NetworkInterface::Loopback;
        case QNetworkInterface::Virtual:
            return NetworkInterface::Virtual;
        // Types without a counterpart here, unknown ones too, end as Other.
        default:
            return NetworkInterface::Other;
    }
}

}  // namespace

QVector<NetworkInterface> ListNetworkInterfaces() {
    QVector<NetworkInterface> found;
    VisitAddresses([&](const QNetworkInterface &interface, const QNetworkAddressEntry &entry) {
        const QString address = entry.ip().toString();
        // Left out here and added after the walk, so that it comes once and last, even if the
        // system lists none.
        if (address != kLoopback) {
            NetworkInterface record;
            record.kind = KindOf(interface);
            // An interface with two addresses gives two entries with the same name.
            record.name = interface.humanReadableName();
            record.display = record.name + " : " + address;
            record.address = address;
            record.netmask = entry.netmask().toString();
            found << record;
        }
        return false;
    });
    NetworkInterface loopback;
    loopback.kind = NetworkInterface::Loopback;
    loopback.name = QStringLiteral("Localhost");
    loopback.display = QStringLiteral("Localhost : 127.0.0.1");
    loopback.address = kLoopback;
    found << loopback;
    return found;
}

int FindNetworkInterface(const QVector<NetworkInterface> &interfaces, const QString &address) {
    for (int i = 0; i < interfaces.size(); ++i) {
        if (interfaces[i].address == address) {
            return i;
        }
    }
    return -1;
}

bool HasLocalAddress(const QString &address) {
    const QHostAddress host(address);  // no interface lists all of the loopback network
    // allAddresses isn't limited to running interfaces, so an address can be local and yet missing
    // from ListNetworkInterfaces. A text that is no address gives a null host and so false.
    return host.isLoopback() || (!host.isNull() && QNetworkInterface::allAddresses().contains(host));
}

void FillLocalAddressLists(QStringList &labels, QStringList &addresses) {
    labels.clear();
    addresses.clear();
    for (const NetworkInterface &interface : ListNetworkInterfaces()) {
        // One pass fills both, so a position means the same entry in either list.
        labels << interface.display;
        addresses << interface.address;
    }
}
