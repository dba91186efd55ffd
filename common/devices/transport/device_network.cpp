#include "common/devices/transport/device_network.h"

#include <algorithm>

#include "common/devices/link/interface_packet.h"
#include "common/network/udp_endpoint.h"

namespace {

constexpr char kBootNotice[] = "BOOTLOADER";
constexpr size_t kMaxDiscovered = 256;
constexpr quint8 kDiscover = 0x91;
constexpr int kNetworkKeySlot = 1;
constexpr int kAnswerMs = 1000;  // who answers later hasn't heard the call

}  // namespace

CDeviceNetwork::CDeviceNetwork(const DeviceKeys &deviceKeys)
    : keys(deviceKeys), endpoint(std::make_unique<CUdpEndpoint>()) {
    QObject::connect(endpoint.get(), &CUdpEndpoint::datagram, endpoint.get(),
                     [this](const QByteArray &datagram, const QHostAddress &from, quint16 port) {
                         OnDatagram(datagram, from, port);
                     });
    endpoint->moveToThread(&thread);
    thread.setObjectName(QStringLiteral("DMX interfaces"));
    thread.start();
}

CDeviceNetwork::~CDeviceNetwork() {
    Close();  // on its thread, so that the endpoint has no socket left when that has ended
    thread.quit();
    thread.wait();
}

bool CDeviceNetwork::Open(const QString &address, quint16 localPort, quint16 newDevicePort) {
    bool opened = false;
    QMetaObject::invokeMethod(
        endpoint.get(), [&] { opened = !address.isEmpty() && endpoint->Open(address, localPort); },
        Qt::BlockingQueuedConnection);
    if (!opened) {
        Close();
    }
    const std::lock_guard<std::mutex> guard(lock);
    localAddress = opened ? address : QString();
    broadcast = endpoint->Broadcast();
    devicePort = newDevicePort;
    isOpen = opened;
    return opened;
}

void CDeviceNetwork::Close() {
    isOpen = false;
    QMetaObject::invokeMethod(
        endpoint.get(), [this] { endpoint->Close(); }, Qt::BlockingQueuedConnection);
}

QString CDeviceNetwork::LocalAddress() const {
    const std::lock_guard<std::mutex> guard(lock);
    return localAddress;
}

bool CDeviceNetwork::Send(const QByteArray &datagram, const QHostAddress &to, quint16 port) const {
    return isOpen && endpoint->Send(datagram, to, port);
}

void CDeviceNetwork::Attach(DatagramReceiver *receiver, const QHostAddress &address, quint16 port) {
    const std::lock_guard<std::mutex> guard(lock);
    routes.push_back({receiver, address, port});
}

void CDeviceNetwork::Detach(DatagramReceiver *receiver) {
    const std::lock_guard<std::mutex> guard(lock);
    routes.erase(std::remove_if(routes.begin(), routes.end(), [&](const Route &r) { return r.receiver == receiver; }),
                 routes.end());
}

void CDeviceNetwork::CallAll() {
    QByteArray ownAddress, call;
    QHostAddress all;
    {
        const std::lock_guard<std::mutex> guard(lock);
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

bool CDeviceNetwork::IsAnswerDue() const {
    return lastCall.isValid() && lastCall.elapsed() < kAnswerMs;
}

void CDeviceNetwork::OnDatagram(const QByteArray &datagram, const QHostAddress &from, quint16 port) {
    if (datagram.isEmpty()) {
        return;
    }
    const std::lock_guard<std::mutex> guard(lock);
    const Route *found = nullptr;
    for (const Route &route : routes) {
        // Several interfaces may share an address; one that answers from another port is still known by its address.
        if (route.address.isEqual(from, QHostAddress::TolerantConversion) && (!found || route.port == port)) {
            found = &route;
        }
    }
    if (found) {
        found->receiver->OnDatagram(datagram.left(kMaxAnswerSize));
    } else if (IsAnswerDue()) {
        Discover(datagram, from);
    }
}

void CDeviceNetwork::Discover(const QByteArray &datagram, const QHostAddress &from) {
    const bool inBootCode = datagram.startsWith(kBootNotice);
    if (!inBootCode && !IsDevicePacket(datagram)) {
        return;
    }
    const bool isKnown = std::any_of(discovered.begin(), discovered.end(), [&](const Discovered &entry) {
        return entry.address.isEqual(from, QHostAddress::TolerantConversion);
    });
    const bool isOwn = from.isEqual(QHostAddress(localAddress), QHostAddress::TolerantConversion);
    if (!isKnown && !isOwn && discovered.size() < kMaxDiscovered) {
        discovered.push_back({from, inBootCode});
    }
}
