#include "sorvane/link/net/links.h"

#include <QHostInfo>
#include <QRandomGenerator>

#include "sorvane/link/store/data_store.h"

namespace sorvane {
namespace {

constexpr int kFirstRelayLocalPort = 10000, kLastRelayLocalPort = 20000;

}  // namespace

CLinks::CLinks(const CDataStore &store)
    : store(store),
      relayLocalPort(quint16(QRandomGenerator::global()->bounded(kFirstRelayLocalPort, kLastRelayLocalPort + 1))) {
    const auto readFrom = [this](Link link) {
        return [this, link](const QByteArray &data, const QHostAddress &from, quint16 port) {
            Read(data, {link, from, port});
        };
    };
    connect(&programs, &CSpClientPort::datagram, this, readFrom(Link::Software));
    connect(&devices, &CUdpEndpoint::datagram, this, readFrom(Link::Device));
    connect(&relayed, &CUdpEndpoint::datagram, this, readFrom(Link::Relay));
}

bool CLinks::Open(const std::set<Link> &wanted, const QString &interfaceAddress) {
    Close();
    for (const Link link : wanted) {
        if (link == Link::Relay && store.internet) {
            OpenRelayLink();
        } else if (link == Link::Device && store.lan) {
            devices.Open(interfaceAddress, kSpDeviceClientPort);
        } else if (link == Link::Software && store.lan) {
            programs.Open(interfaceAddress);
        }
    }
    return IsOpen();
}

/// On no interface in particular: the one to the lights is seldom the way to the internet.
void CLinks::OpenRelayLink() {
    if (!relayed.IsOpen()) {
        relayed.Open({}, relayLocalPort);
    }
}

void CLinks::Close() {
    programs.Close();
    devices.Close();
    relayed.Close();
    pieces.Clear();
}

bool CLinks::DisturbsDesk() {
    Close();
    return !CUdpEndpoint::IsFree(kSpDeviceClientPort);
}

bool CLinks::IsOpen() const {
    return programs.IsOpen() || devices.IsOpen() || relayed.IsOpen();
}

void CLinks::Send(const QByteArray &message, const Route &to) {
    if (to.address.isNull()) {
        return;
    }
    if (to.link == Link::Software) {
        programs.Send(message, to.address, to.port);
    } else {
        (to.link == Link::Device ? devices : relayed).Send(message, to.address, to.port);
    }
}

void CLinks::SendToRelay(const QByteArray &message) {
    const QString name = store.relayAddress;
    const auto sendTo = [this, name, message](const QList<QHostAddress> &addresses) {
        for (const QHostAddress &address : addresses) {
            if (address.protocol() == QAbstractSocket::IPv4Protocol && name == store.relayAddress) {
                relayName = name;
                relay = address;
                OpenRelayLink();
                return Send(message, {Link::Relay, relay, kSpRelayPort});
            }
        }
    };
    if (const QHostAddress literal(name); !literal.isNull()) {
        sendTo({literal});
    } else if (!name.isEmpty()) {
        QHostInfo::lookupHost(name, this, [sendTo](const QHostInfo &info) { sendTo(info.addresses()); });
    }
}

bool CLinks::IsRelay(const QHostAddress &address) const {
    return !relay.isNull() && address == relay && relayName == store.relayAddress;
}

void CLinks::Read(const QByteArray &datagram, const Route &from) {
    emit heard(from);
    if (const auto text = pieces.Feed(datagram, from.address)) {
        emit received(ReadSpMessage(*text), from, text->size() > datagram.size());
    }
}

}  // namespace sorvane
