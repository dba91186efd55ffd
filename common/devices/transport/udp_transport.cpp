#include "common/devices/transport/udp_transport.h"

#include <cstring>

namespace {

constexpr size_t kMaxArrived = 64;

}  // namespace

CUdpTransport::CUdpTransport(CDeviceNetwork &deviceNetwork, CDeviceRecord &deviceRecord)
    : network(deviceNetwork), record(deviceRecord) {}

CUdpTransport::~CUdpTransport() {
    Close();
}

bool CUdpTransport::Open(int nth) {
    if (nth != 0 || !network.IsOpen()) {
        return false;
    }
    if (!isOpen) {
        network.Attach(this, record.address, record.devicePort);
    }
    isOpen = true;
    return true;
}

void CUdpTransport::Close() {
    if (isOpen) {
        network.Detach(this);
    }
    isOpen = false;
    Flush();
}

bool CUdpTransport::Write(const QByteArray &packet, bool /*waitReady*/) {
    return network.Send(packet, record.address, record.devicePort);
}

int CUdpTransport::Read(char *to, int room) {
    const std::lock_guard<std::mutex> guard(lock);
    if (arrived.empty()) {
        return 0;
    }
    const int length = qMin(room, arrived.front().size());
    std::memcpy(to, arrived.front().constData(), size_t(length));
    arrived.pop_front();
    return length;
}

bool CUdpTransport::Flush() {
    const std::lock_guard<std::mutex> guard(lock);
    arrived.clear();
    return true;
}

InterfaceTransport::Rules CUdpTransport::GetRules() const {
    Rules rules;
    rules.datagrams = true;
    rules.cipherAll = record.kind == kWirelessDevice;
    rules.resendMs = record.kind == kWirelessDevice ? 1000 : 2000;
    rules.resendOnce = record.kind != kWirelessDevice;
    return rules;
}

void CUdpTransport::OnDatagram(const QByteArray &datagram) {
    {
        const std::lock_guard<std::mutex> guard(lock);
        if (arrived.size() == kMaxArrived) {
            arrived.pop_front();
        }
        arrived.push_back(datagram);
    }
    record.mailbox.wakeUp.Notify();
}
