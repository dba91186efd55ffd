#include "common/network/udp_endpoint.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QDebug>
#include <QElapsedTimer>
#include <QFile>
#include <QNetworkDatagram>
#include <QNetworkInterface>
#include <QUdpSocket>
#include <algorithm>
#include <mutex>

#include "common/network/network_addresses.h"

namespace {

/// After so much the event loop gets its turn, however fast more arrives.
constexpr int kPassBytes = 64 * 1024, kPassMs = 5;
constexpr int kBufferBytes = 4 * 1024 * 1024;
constexpr int kMostBytes = 64 * 1024;  // of a datagram
constexpr size_t kMostStreams = 256;   // as many hosts as a usual network has; further ones share a socket
/// Broadcasts of the loopback network reach each program of this computer, and come from no other one.
constexpr quint32 kAllHere = 0x7FFFFFFF;
constexpr char kHandedOn[] = "Handed on from ";  // then the address, a new line and the datagram

/// Gives back what was handed on, and who sent it.
bool Unwrap(QByteArray &data, QHostAddress &from) {
    const int end = data.indexOf('\n');
    if (!data.startsWith(kHandedOn) || end < 0) {
        return false;
    }
    from = QHostAddress(QString::fromLatin1(data.left(end)).mid(int(sizeof(kHandedOn)) - 1));
    data.remove(0, end + 1);
    return !from.isNull();
}

bool SendFrom(int socket, const char *data, int size, quint32 to, quint16 toPort) {
    sockaddr_in target = {};
    target.sin_family = AF_INET;
    target.sin_port = htons(toPort);
    target.sin_addr.s_addr = htonl(to);
    return socket >= 0 && ::sendto(socket, data, size_t(size), MSG_DONTWAIT | MSG_NOSIGNAL,
                                   reinterpret_cast<const sockaddr *>(&target), sizeof(target)) == size;
}

/// Another socket with the address and port of this one. What comes in is still for the others that have them: it hears
/// nobody but a peer that never speaks.
int OpenSender(int socket) {
    constexpr quint16 kNobody = 9;
    sockaddr_in own = {};
    socklen_t length = sizeof(own);
    getsockname(socket, reinterpret_cast<sockaddr *>(&own), &length);
    sockaddr_in peer = own;
    peer.sin_port = htons(kNobody);
    const int sender = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0), yes = 1;
    setsockopt(sender, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    setsockopt(sender, SOL_SOCKET, SO_BROADCAST, &yes, sizeof(yes));
    setsockopt(sender, SOL_SOCKET, SO_SNDBUF, &kBufferBytes, sizeof(kBufferBytes));
    if (bind(sender, reinterpret_cast<const sockaddr *>(&own), length) == 0 &&
        connect(sender, reinterpret_cast<const sockaddr *>(&peer), length) == 0) {
        return sender;
    }
    close(sender);
    return -1;
}

/// 0 leaves the choice to the system.
void SetInterface(int socket, uint interface) {
    const quint32 index = htonl(interface);
    setsockopt(socket, IPPROTO_IP, IP_UNICAST_IF, &index, sizeof(index));
}

}  // namespace

bool CUdpEndpoint::IsFree(quint16 port) {
    return QUdpSocket().bind(QHostAddress::AnyIPv4, port, QUdpSocket::DontShareAddress);
}

bool CUdpEndpoint::IsInUse(const QString &address, quint16 port) {
    // Binding would tell less: the sockets for broadcasts, which programs on other cards may have, count for all.
    QFile sockets(QStringLiteral("/proc/net/udp"));
    const quint32 host = htonl(QHostAddress(address).toIPv4Address());
    return sockets.open(QFile::ReadOnly) &&
           sockets.readAll().contains(QString::asprintf(": %08X:%04X ", host, uint(port)).toLatin1());
}

CUdpEndpoint::CUdpEndpoint(QObject *parent) : QObject(parent) {
    streams.reserve(kMostStreams);
}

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
        for (const Host &host : streams) {
            ::close(host.socket);
        }
        streams.clear();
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
    networks.clear();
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
        for (const QNetworkAddressEntry &entry : entries) {
            if (entry.ip().protocol() == QAbstractSocket::IPv4Protocol) {
                networks.push_back({entry.ip().toIPv4Address(), entry.netmask().toIPv4Address(), entry.ip() == own});
            }
        }
        const bool isChosen = std::any_of(entries.begin(), entries.end(),
                                          [&own](const QNetworkAddressEntry &entry) { return entry.ip() == own; });
        if (!isChosen || interface != 0) {
            continue;
        }
        interface = uint(candidate.index());
        for (const QNetworkAddressEntry &entry : entries) {
            if (entry.ip().protocol() == QAbstractSocket::IPv4Protocol) {
                broadcasts << QHostAddress(entry.ip().toIPv4Address() | ~entry.netmask().toIPv4Address());
            }
        }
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
    return SendFrom(descriptor, data, size, to.toIPv4Address(), toPort);
}

bool CUdpEndpoint::Stream(const char *data, int size, const QHostAddress &to, quint16 toPort) {
    return StreamTo(data, size, to.toIPv4Address(), toPort);
}

bool CUdpEndpoint::SendToAll(const char *data, int size, quint16 toPort) {
    std::shared_lock lock(sendLock);
    const quint32 to = broadcast;
    lock.unlock();
    return StreamTo(data, size, to, toPort);
}

bool CUdpEndpoint::StreamTo(const char *data, int size, quint32 to, quint16 toPort) {
    std::shared_lock lock(sendLock);
    if (StreamOf(to) < 0) {
        lock.unlock();
        OpenStream(to);
        lock.lock();
    }
    const int own = StreamOf(to), stream = own >= 0 ? own : descriptor;
    const bool isSent = SendFrom(stream, data, size, to, toPort);
    if (!isSent && errno == ENODEV) {
        SetInterface(stream, 0);  // it was unplugged, and has another number when it is back
    }
    return isSent;
}

int CUdpEndpoint::StreamOf(quint32 to) const {
    const auto known =
        std::find_if(streams.begin(), streams.end(), [to](const Host &host) { return host.address == to; });
    return known != streams.end() ? known->socket : -1;
}

void CUdpEndpoint::OpenStream(quint32 to) {
    std::unique_lock lock(sendLock);
    if (descriptor < 0 || localAddress.isEmpty() || streams.size() == kMostStreams || StreamOf(to) >= 0) {
        return;
    }
    if (const int sender = OpenSender(descriptor); sender >= 0) {
        if (IsAmbiguous(to)) {
            SetInterface(sender, interface);
        }
        streams.push_back({to, sender});
    }
}

/// Whether the host is in the network of the chosen interface, and another one has a network of the same numbers.
bool CUdpEndpoint::IsAmbiguous(quint32 host) const {
    quint32 chosen = 0, other = 0;  // the mask of a smaller network is greater
    for (const Network &network : networks) {
        if (network.address == host) {
            return false;  // it is this computer
        }
        if (((network.address ^ host) & network.mask) == 0) {
            quint32 &mask = network.isChosen ? chosen : other;
            mask = std::max(mask, network.mask);
        }
    }
    return chosen != 0 && chosen == other;
}

void CUdpEndpoint::HandOn(const QByteArray &data, const QHostAddress &from) const {
    Send(kHandedOn + from.toString().toLatin1() + '\n' + data, QHostAddress(kAllHere), port);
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
    int bytes = 0;
    do {
        // The first time also when nothing is there, as after a damaged datagram, which the system has announced and
        // dropped: a socket that isn't read after its signal gives no other one.
        const QNetworkDatagram received = socket.receiveDatagram(socket.hasPendingDatagrams() ? -1 : kMostBytes);
        bytes += received.data().size();
        if (!received.isValid()) {
            continue;
        }
        QByteArray data = received.data();
        QHostAddress from(received.senderAddress().toIPv4Address());
        const QHostAddress to = received.destinationAddress();
        const bool isHandedOn =
            isShared && to == QHostAddress(kAllHere) && from == QHostAddress(localAddress) && Unwrap(data, from);
        if (isShared && !isHandedOn && !IsForAll(to, received.interfaceIndex())) {
            continue;
        }
        emit datagram(data, from, quint16(received.senderPort()), isShared);
        if (&socket != addressed.get() && &socket != shared.get()) {
            return;  // closed by a receiver
        }
    } while (bytes < kPassBytes && clock.elapsed() < kPassMs && socket.hasPendingDatagrams());
}
