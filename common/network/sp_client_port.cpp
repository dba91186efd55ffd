/*
 * Joins two UDP endpoints into one port: one at a loopback address for the programs of this
 * computer, one for the network. What either hears comes out of the same signal, and Send picks
 * the endpoint by the destination. Both depend on the computer's own addresses, which Open
 * collects anew and Close forgets.
 */
#include "common/network/sp_client_port.h"

#include <QNetworkInterface>
#include <algorithm>

#include "common/network/sp_protocol.h"

CSpClientPort::CSpClientPort(const QString &loopbackAddress, QObject *parent)
    : QObject(parent), loopbackAddress(loopbackAddress) {
    connect(&computer, &CUdpEndpoint::datagram, this, &CSpClientPort::datagram);
    connect(&network, &CUdpEndpoint::datagram, this,
            [this](const QByteArray &data, const QHostAddress &from, quint16 port) {
                if (!IsHere(from)) {  // else it is said at the loopback address, too, or to another remote
                    emit datagram(data, from, port);
                }
            });
}

bool CSpClientPort::Open(const QString &localAddress) {
    Close();
    for (const QNetworkInterface &card : QNetworkInterface::allInterfaces()) {
        for (const QNetworkAddressEntry &entry : card.addressEntries()) {
            if (entry.ip().protocol() == QAbstractSocket::IPv4Protocol) {
                ownEntries << entry;
            }
        }
    }
    // Without an address, the network's socket gets only what no other takes that was opened later.
    computer.Open(loopbackAddress, kSpClientPort);
    // Only the network's result counts; a failure at the loopback address isn't told.
    return network.Open(localAddress, kSpClientPort);
}

void CSpClientPort::Close() {
    network.Close();
    computer.Close();
    ownEntries.clear();
}

void CSpClientPort::Send(const QByteArray &data, const QHostAddress &to, quint16 toPort) const {
    if (IsHere(to)) {
        computer.Send(data, to, toPort);
        return;
    }
    network.Send(data, to, toPort);
    for (const QNetworkAddressEntry &entry : ownEntries) {
        // A broadcast address has all host bits set: with a mask of 24 bits, host 5 gives host
        // 255. The program here then gets a copy at the card's own address.
        if (to.toIPv4Address() == (entry.ip().toIPv4Address() | ~entry.netmask().toIPv4Address())) {
            computer.Send(data, entry.ip(), toPort);
        }
    }
}

bool CSpClientPort::IsHere(const QHostAddress &address) const {
    return address.isLoopback() ||
           std::any_of(ownEntries.begin(), ownEntries.end(), [&](const auto &entry) { return entry.ip() == address; });
}
