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
    for (const Link link : {Link::Software, Link::Device, Link::Relay}) {
        connect(&Endpoint(link), &CUdpEndpoint::datagram, this,
                [this, link](const QByteArray &data, const QHostAddress &from, quint16 port) {
                    Read(data, {link, from, port});
                });
    }
}

bool CLinks::Open(std::initializer_list<Link> wanted, const QString &interfaceAddress) {
    Close();
    for (const Link link : wanted) {
        if (link == Link::Relay && store.internet) {
            OpenRelayLink();
        } else if (link != Link::Relay && store.lan) {
            Endpoint(link).Open(interfaceAddress, link == Link::Device ? kSpDeviceClientPort : kSpClientPort);
        }
    }
    return IsOpen();
}

/// On no interface in particular: the one to the lights is seldom the way to the internet.
void CLinks::OpenRelayLink() {
    if (!Endpoint(Link::Relay).IsOpen()) {
        Endpoint(Link::Relay).Open({}, relayLocalPort);
    }
}

void CLinks::Close() {
    for (CUdpEndpoint &endpoint : endpoints) {
        endpoint.Close();
    }
    pieces.Clear();
}

bool CLinks::IsOpen() const {
    return std::any_of(endpoints.begin(), endpoints.end(), std::mem_fn(&CUdpEndpoint::IsOpen));
}

void CLinks::Send(const QByteArray &message, const Route &to) {
    if (!to.address.isNull()) {
        Endpoint(to.link).Send(message, to.address, to.port);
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
