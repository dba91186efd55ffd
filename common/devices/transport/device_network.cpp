/*
 * Serves all attached interfaces through one UDP endpoint that lives on a thread of its own. An
 * arriving datagram is first offered to the receivers attached for its sender. If none takes it
 * and it is a device packet or boot notice, it may be handed on to other programs, and it counts
 * as an answer if a call went out shortly before. Work on the endpoint's socket and the peer lines
 * is passed to the thread by OnThread, while the lock guards the routes, addresses and answers.
 */
#include "common/devices/transport/device_network.h"

#include <algorithm>

#include "common/devices/link/interface_packet.h"
#include "common/devices/transport/peer_line.h"
#include "common/network/udp_endpoint.h"

namespace {

constexpr size_t kMaxDiscovered = 256;
constexpr quint8 kDiscover = 0x91;
constexpr int kNetworkKeySlot = 1;
constexpr int kAnswerMs = 1000;  // who answers later hasn't heard the call

// Tolerant, so that an IPv4 address also equals its form mapped into IPv6.
bool IsSame(const QHostAddress &a, const QHostAddress &b) {
    return a.isEqual(b, QHostAddress::TolerantConversion);
}

}  // namespace

// Blocks until the task has run, which is why tasks may capture locals by reference. Called on the
// network thread itself it would wait forever, and so it would with the lock held when the task
// takes that too. A receiver must therefore not attach, detach, open or close from its OnDatagram.
template <class Task>
void CDeviceNetwork::OnThread(Task task) const {
    QMetaObject::invokeMethod(endpoint.get(), task, Qt::BlockingQueuedConnection);
}

CDeviceNetwork::CDeviceNetwork(const DeviceKeys &deviceKeys)
    : keys(deviceKeys), endpoint(std::make_unique<CUdpEndpoint>()) {
    // The endpoint is also the context of the connection, so the handler runs on the thread that
    // the endpoint is moved to.
    QObject::connect(endpoint.get(), &CUdpEndpoint::datagram, endpoint.get(),
                     [this](const QByteArray &datagram, const QHostAddress &from, quint16 port, bool isForAll) {
                         OnDatagram(datagram, from, port, isForAll);
                     });
    endpoint->moveToThread(&thread);
    thread.setObjectName(QStringLiteral("DMX interfaces"));
    thread.start();
}

CDeviceNetwork::~CDeviceNetwork() {
    Close();  // on its thread, so that the endpoint has no socket left when that has ended
    // Only after Close, which needs the thread's event loop. Once wait returns, nothing runs there
    // any more and the endpoint can be destroyed from here.
    thread.quit();
    thread.wait();
}

bool CDeviceNetwork::Open(const QString &address, quint16 localPort, quint16 newDevicePort) {
    OnThread([&] {
        isOpen = !address.isEmpty() && endpoint->Open(address, localPort);
        const std::lock_guard<std::mutex> guard(lock);
        localAddress = isOpen ? address : QString();
        broadcast = endpoint->Broadcast();
        devicePort = newDevicePort;
        // Interfaces that were attached before, even while the network was closed, get their lines
        // now.
        for (Route &route : routes) {
            OpenLine(route);
        }
    });
    // Outside the task, since Close passes one of its own to the thread.
    if (!isOpen) {
        Close();
    }
    return isOpen;
}

void CDeviceNetwork::Close() {
    // Cleared first, so that Send refuses from now on while the socket is still being closed.
    isOpen = false;
    OnThread([this] {
        endpoint->Close();
        const std::lock_guard<std::mutex> guard(lock);
        // Only the lines go. The routes stay, for the next Open to connect again.
        for (Route &route : routes) {
            route.line.reset();
        }
    });
}

QString CDeviceNetwork::LocalAddress() const {
    const std::lock_guard<std::mutex> guard(lock);
    return localAddress;
}

bool CDeviceNetwork::Send(const QByteArray &datagram, const QHostAddress &to, quint16 port) const {
    return isOpen && endpoint->Stream(datagram.constData(), datagram.size(), to, port);
}

void CDeviceNetwork::Attach(DatagramReceiver *receiver, const QHostAddress &address, quint16 port) {
    OnThread([&] {
        const std::lock_guard<std::mutex> guard(lock);
        OpenLine(routes.emplace_back(Route{receiver, address, port, nullptr}));
    });
}

// Datagrams are delivered on the same thread that removes the routes, so after the return the
// receiver gets no more calls and may be destroyed.
void CDeviceNetwork::Detach(DatagramReceiver *receiver) {
    OnThread([&] {
        const std::lock_guard<std::mutex> guard(lock);
        routes.erase(
            std::remove_if(routes.begin(), routes.end(), [&](const Route &r) { return r.receiver == receiver; }),
            routes.end());
    });
}

// Needs the lock held, on the network thread. The callback copies address and port, because the
// route itself moves when the vector grows or shrinks.
void CDeviceNetwork::OpenLine(Route &route) {
    const auto onDatagram = [this, from = route.address, port = route.port](const QByteArray &datagram) {
        OnDatagram(datagram, from, port, false);
    };
    route.line.reset();
    if (isOpen) {
        route.line = std::make_unique<CPeerLine>(QHostAddress(localAddress), endpoint->Port(), route.address,
                                                 route.port, onDatagram);
    }
}

std::vector<QHostAddress> CDeviceNetwork::TakenByOthers() const {
    const std::lock_guard<std::mutex> guard(lock);  // first, as the own lines come and go
    // The system's list includes this program's own lines, so those are taken out by address: with
    // A and B listed and A attached here, B remains.
    std::vector<QHostAddress> taken = CPeerLine::Peers(devicePort);
    const auto isOwn = [this](const QHostAddress &address) {
        return std::any_of(routes.begin(), routes.end(),
                           [&address](const Route &route) { return IsSame(route.address, address); });
    };
    taken.erase(std::remove_if(taken.begin(), taken.end(), isOwn), taken.end());
    return taken;
}

void CDeviceNetwork::CallAll() {
    // One reference is the member itself; any more are holds that somebody still has.
    if (callHold.use_count() > 1) {
        return;
    }
    QByteArray ownAddress, call;
    QHostAddress all;
    {
        const std::lock_guard<std::mutex> guard(lock);
        // A call at 0 ms and another at 600 ms share one list: the first answers stay, and
        // collecting goes on until 1600 ms.
        if (!IsAnswerDue()) {  // else somebody is still collecting
            discovered.clear();
        }
        lastCall.start();
        ownAddress = localAddress.toLatin1();
        all = broadcast;
    }
    SealPacket(MakeHead(kReadRequest, kGroupConfig, kDiscover), 1, ownAddress.constData(), ownAddress.size(),
               Aes128(keys.key[kNetworkKeySlot]), true, call);
    Send(call, all, devicePort);
}

std::vector<CDeviceNetwork::Discovered> CDeviceNetwork::Answers() const {
    const std::lock_guard<std::mutex> guard(lock);
    return discovered;
}

// Needs the lock held. False before the first call, as the timer isn't valid then.
bool CDeviceNetwork::IsAnswerDue() const {
    return lastCall.isValid() && lastCall.elapsed() < kAnswerMs;
}

void CDeviceNetwork::OnDatagram(const QByteArray &datagram, const QHostAddress &from, quint16 port, bool isForAll) {
    const bool isBootNotice = datagram.startsWith(kBootNotice);
    // Deliver comes before the check of the content, so a receiver is offered whatever its
    // interface sends, unless that is empty. It also releases the lock before this method takes it
    // below, as the mutex can't be locked twice.
    if (datagram.isEmpty() || Deliver(datagram, from, port) || (!isBootNotice && !IsDevicePacket(datagram))) {
        return;
    }
    if (!isForAll) {
        endpoint->HandOn(datagram, from);  // another program here may have called, and gets nothing by itself
    }
    const std::lock_guard<std::mutex> guard(lock);
    if (IsAnswerDue()) {
        Discover(from, isBootNotice);
    }
}

// A receiver that returns false passes the datagram on to the next route. With routes to ports 1
// and 2 of one address, a datagram from port 2 is offered to the second route first, then to the
// first. The receivers run with the lock held, so they must not call methods here that take it,
// such as LocalAddress.
bool CDeviceNetwork::Deliver(const QByteArray &datagram, const QHostAddress &from, quint16 port) const {
    const std::lock_guard<std::mutex> guard(lock);
    // Several interfaces may share an address; one that answers from another port is still known by its address.
    for (const bool isSamePort : {true, false}) {
        for (const Route &route : routes) {
            if (IsSame(route.address, from) && (route.port == port) == isSamePort &&
                route.receiver->OnDatagram(datagram.left(kMaxAnswerSize))) {
                return true;
            }
        }
    }
    return false;
}

// Needs the lock held. Each address is listed once, with the state its first answer told; this
// computer's own address is left out, and so are new ones once the list is full.
void CDeviceNetwork::Discover(const QHostAddress &from, bool inBootCode) {
    const bool isKnown = std::any_of(discovered.begin(), discovered.end(),
                                     [&](const Discovered &entry) { return IsSame(entry.address, from); });
    if (!isKnown && !IsSame(from, QHostAddress(localAddress)) && discovered.size() < kMaxDiscovered) {
        discovered.push_back({from, inBootCode});
    }
}
