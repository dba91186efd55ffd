#include "common/devices/transport/peer_line.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <QFile>
#include <QThread>
#include <array>
#include <atomic>
#include <utility>

namespace {

constexpr int kTurnMs = 500;       // more than any program needs, unless it hangs
constexpr int kMaxDatagrams = 64;  // in one go, so that a flood of one peer doesn't keep the others waiting

sockaddr_in ToSystem(const QHostAddress &address, quint16 port) {
    sockaddr_in result = {};
    result.sin_family = AF_INET;
    result.sin_addr.s_addr = htonl(address.toIPv4Address());
    result.sin_port = htons(port);
    return result;
}

}  // namespace

CPeerLine::CPeerLine(const QHostAddress &local, quint16 localPort, const QHostAddress &peer, quint16 peerPort,
                     Receiver onDatagram)
    : receiver(std::move(onDatagram)), descriptor(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
    const int yes = 1;
    setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    const sockaddr_in here = ToSystem(local, localPort), there = ToSystem(peer, peerPort);
    if (bind(descriptor, reinterpret_cast<const sockaddr *>(&here), sizeof(here)) != 0 ||
        connect(descriptor, reinterpret_cast<const sockaddr *>(&there), sizeof(there)) != 0) {
        // The system would prefer it for what all others send. What the peer sends comes to the shared socket.
        close(std::exchange(descriptor, -1));
        return;
    }
    notifier = std::make_unique<QSocketNotifier>(descriptor, QSocketNotifier::Read);
    QObject::connect(notifier.get(), &QSocketNotifier::activated, notifier.get(), [this] { Read(); });
}

CPeerLine::~CPeerLine() {
    notifier.reset();
    if (descriptor >= 0) {
        close(descriptor);
    }
}

void CPeerLine::Read() {
    std::array<char, 2048> buffer;
    for (int i = 0; i < kMaxDatagrams; ++i) {
        const ssize_t size = recv(descriptor, buffer.data(), buffer.size(), 0);
        if (size < 0 && (errno == EAGAIN || errno == EWOULDBLOCK)) {
            return;
        }
        if (size > 0) {  // else the peer has told that nobody listens there now
            receiver(QByteArray(buffer.data(), int(size)));
        }
    }
}

std::vector<QHostAddress> CPeerLine::Peers(quint16 peerPort) {
    constexpr int kRemoteColumn = 2, kStateColumn = 3;
    QFile sockets(QStringLiteral("/proc/net/udp"));
    std::vector<QHostAddress> peers;
    if (!sockets.open(QFile::ReadOnly)) {
        return peers;
    }
    for (const QByteArray &line : sockets.readAll().split('\n')) {
        const QList<QByteArray> columns = line.simplified().split(' ');
        if (columns.size() <= kStateColumn || columns[kStateColumn] != "01") {
            continue;  // it has no peer
        }
        const QList<QByteArray> remote = columns[kRemoteColumn].split(':');
        if (remote.size() == 2 && remote[1].toUShort(nullptr, 16) == peerPort) {
            peers.emplace_back(ntohl(remote[0].toUInt(nullptr, 16)));
        }
    }
    return peers;
}

/// Only one socket can have the name, and it is free again when its program ends, however that happens.
CPeerTurn::CPeerTurn() : descriptor(socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {
    static std::atomic<bool> isHeldForGood = false;  // by who hangs: that is waited for once
    const sockaddr_un name = {AF_UNIX, "\0DMX interfaces"};
    const auto take = [&] { return bind(descriptor, reinterpret_cast<const sockaddr *>(&name), sizeof(name)) == 0; };
    bool isOurs = take();
    for (int ms = 0; !isOurs && errno == EADDRINUSE && ms < kTurnMs && !isHeldForGood; ++ms) {
        QThread::msleep(1);
        isOurs = take();
    }
    isHeldForGood = !isOurs;
}

CPeerTurn::~CPeerTurn() {
    close(descriptor);
}
