#include "common/network/udp_endpoint.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include <QDebug>
#include <QElapsedTimer>
#include <QNetworkDatagram>
#include <QNetworkInterface>
#include <QUdpSocket>
#include <mutex>

#include "common/network/network_addresses.h"

namespace {

/// After so much the event loop gets its turn, however fast more arrives.
constexpr int kPassBytes = 64 * 1024, kPassMs = 5;
constexpr int kBufferBytes = 4 * 1024 * 1024;

}  // namespace

bool CUdpEndpoint::IsFree(quint16 port) {
    return QUdpSocket().bind(QHostAddress::AnyIPv4, port, QUdpSocket::DontShareAddress);
}

CUdpEndpoint::CUdpEndpoint(QObject *parent) : QObject(parent) {}

CUdpEndpoint::~CUdpEndpoint() {
    Close();
}

bool CUdpEndpoint::Open(const QString &address, quint16 wantedPort) {
    Close();
    const QHostAddress host = address.isEmpty() ? QHostAddress(QHostAddress::AnyIPv4) : QHostAddress(address);
    if (host.protocol() != QAbstractSocket::IPv4Protocol) {
        return false;
    }
    auto first = Bind(host, wantedPort);
    if (!first) {
        return false;
    }
    const quint16 boundPort = first->localPort();
    if (!address.isEmpty()) {
        shared = Bind(QHostAddress(QHostAddress::AnyIPv4), boundPort);
        if (!shared) {  // a program on another interface doesn't share the port; sending works all the same
            qWarning() << "No broadcasts will be heard on UDP port" << boundPort;
        }
    }
    addressed = std::move(first);
    localAddress = address;
    port = boundPort;
    FindInterface();
    const QHostAddress all =
        address.isEmpty() ? QHostAddress(QHostAddress::Broadcast) : QHostAddress(BroadcastAddressOf(address));
    std::unique_lock lock(sendLock);
    descriptor = int(addressed->socketDescriptor());
    broadcast = all.toIPv4Address();
    return true;
}

void CUdpEndpoint::Close() {
    {
        std::unique_lock lock(sendLock);
        descriptor = -1;
        broadcast = 0;
    }
    // The sockets may be closed by a receiver of their own datagram.
    for (std::unique_ptr<QUdpSocket> *socket : {&addressed, &shared}) {
        if (*socket) {
            (*socket)->disconnect(this);
            (*socket)->close();
            socket->release()->deleteLater();
        }
    }
    localAddress.clear();
    port = 0;
    interface = 0;
    broadcasts.clear();
}

std::unique_ptr<QUdpSocket> CUdpEndpoint::Bind(const QHostAddress &address, quint16 toPort) {
    auto socket = std::make_unique<QUdpSocket>();
    if (!socket->bind(address, toPort, QUdpSocket::ShareAddress | QUdpSocket::ReuseAddressHint)) {
        return nullptr;
    }
    socket->setSocketOption(QAbstractSocket::SendBufferSizeSocketOption, kBufferBytes);
    socket->setSocketOption(QAbstractSocket::ReceiveBufferSizeSocketOption, kBufferBytes);
    QUdpSocket *reader = socket.get();
    connect(reader, &QUdpSocket::readyRead, this, [this, reader] { Read(*reader); });
    return socket;
}

void CUdpEndpoint::FindInterface() {
    const QHostAddress own(localAddress);
    for (const QNetworkInterface &candidate : QNetworkInterface::allInterfaces()) {
        const QList<QNetworkAddressEntry> entries = candidate.addressEntries();
        const bool isChosen = std::any_of(entries.begin(), entries.end(),
                                          [&own](const QNetworkAddressEntry &entry) { return entry.ip() == own; });
        if (!isChosen) {
            continue;
        }
        interface = uint(candidate.index());
        for (const QNetworkAddressEntry &entry : entries) {
            if (entry.ip().protocol() == QAbstractSocket::IPv4Protocol) {
                broadcasts << QHostAddress(entry.ip().toIPv4Address() | ~entry.netmask().toIPv4Address());
            }
        }
        return;
    }
}

bool CUdpEndpoint::JoinGroup(const QHostAddress &group) {
    if (!IsOpen()) {
        return false;
    }
    QUdpSocket &socket = shared ? *shared : *addressed;
    return interface == 0 ? socket.joinMulticastGroup(group)
                          : socket.joinMulticastGroup(group, QNetworkInterface::interfaceFromIndex(int(interface)));
}

QHostAddress CUdpEndpoint::Broadcast() const {
    std::shared_lock lock(sendLock);
    return QHostAddress(broadcast);
}

bool CUdpEndpoint::Send(const char *data, int size, const QHostAddress &to, quint16 toPort) const {
    std::shared_lock lock(sendLock);
    return SendTo(data, size, to.toIPv4Address(), toPort);
}

bool CUdpEndpoint::SendToAll(const char *data, int size, quint16 toPort) const {
    std::shared_lock lock(sendLock);
    return SendTo(data, size, broadcast, toPort);
}

bool CUdpEndpoint::SendTo(const char *data, int size, quint32 to, quint16 toPort) const {
    sockaddr_in target = {};
    target.sin_family = AF_INET;
    target.sin_port = htons(toPort);
    target.sin_addr.s_addr = htonl(to);
    return descriptor >= 0 && ::sendto(descriptor, data, size_t(size), MSG_DONTWAIT | MSG_NOSIGNAL,
                                       reinterpret_cast<const sockaddr *>(&target), sizeof(target)) == size;
}

bool CUdpEndpoint::IsForAll(const QHostAddress &destination, uint interfaceIndex) const {
    if (interfaceIndex != interface) {
        return false;
    }
    return destination.isMulticast() || destination == QHostAddress(QHostAddress::Broadcast) ||
           broadcasts.contains(destination);
}

void CUdpEndpoint::Read(QUdpSocket &socket) {
    const bool isShared = &socket == shared.get();
    QElapsedTimer clock;
    clock.start();
    for (int bytes = 0; bytes < kPassBytes && clock.elapsed() < kPassMs && socket.hasPendingDatagrams();) {
        const QNetworkDatagram received = socket.receiveDatagram();
        bytes += received.data().size();
        if (!received.isValid() || (isShared && !IsForAll(received.destinationAddress(), received.interfaceIndex()))) {
            continue;
        }
        const QHostAddress from(received.senderAddress().toIPv4Address());
        emit datagram(received.data(), from, quint16(received.senderPort()));
        if (&socket != addressed.get() && &socket != shared.get()) {
            return;  // closed by a receiver
        }
    }
}
