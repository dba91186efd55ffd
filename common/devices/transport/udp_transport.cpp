#include "common/devices/transport/udp_transport.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr size_t kMaxArrived = 64;

}  // namespace

CUdpTransport::CUdpTransport(CDeviceNetwork &deviceNetwork, CDeviceRecord &deviceRecord)
    : network(deviceNetwork), record(deviceRecord), homes{record.address}, places(homes) {}

CUdpTransport::~CUdpTransport() {
    Close();
}

int CUdpTransport::Count() {
    places = homes;
    for (const CDeviceNetwork::Discovered &found : network.Answers()) {
        if (!found.inBootCode && std::find(places.begin(), places.end(), found.address) == places.end()) {
            places.push_back(found.address);
        }
    }
    network.CallAll();
    return int(places.size());
}

bool CUdpTransport::Open(int nth) {
    if (nth < 0 || size_t(nth) >= places.size() || !network.IsOpen()) {
        return false;
    }
    if (isOpen && place == size_t(nth)) {
        return true;
    }
    Close();
    place = size_t(nth);
    network.Attach(this, places[place], record.devicePort);
    isOpen = true;
    return true;
}

void CUdpTransport::ExpectAt(const QHostAddress &address) {
    if (address != places[place]) {
        homes = {address, places[place]};
    }
}

QHostAddress CUdpTransport::SettleDown() {
    homes = places = {places[place]};
    place = 0;
    return places[0];
}

void CUdpTransport::Close() {
    if (isOpen) {
        network.Detach(this);
    }
    isOpen = false;
    Flush();
}

bool CUdpTransport::Write(const QByteArray &packet, bool /*waitReady*/) {
    return network.Send(packet, places[place], record.devicePort);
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
