/*
 * Carries datagrams between the network and the thread that serves one interface. Count lists the
 * addresses where it may be, Claim takes one of them for this program, and Open makes it the place
 * that Write sends to. OnDatagram queues what arrives under `lock` and wakes the reader, which
 * fetches it with Read. `held` is the address attached at the network; it can outlast a Close
 * while a restart is expected.
 */
#include "common/devices/transport/udp_transport.h"

#include <algorithm>
#include <cstring>

#include "common/devices/transport/peer_line.h"

namespace {

// When this many lie unread the oldest gives way, so a reader that stalls can't make the queue
// grow without end.
constexpr size_t kMaxArrived = 64;

}  // namespace

CUdpTransport::CUdpTransport(CDeviceNetwork &deviceNetwork, CDeviceRecord &deviceRecord)
    : network(deviceNetwork), record(deviceRecord), homes{record.address}, places(homes) {}

CUdpTransport::~CUdpTransport() {
    Hold({});
}

void CUdpTransport::Hold(const QHostAddress &address) {
    // An Open after a successful Claim ends here, so the line is not dropped and taken again in
    // between.
    if (address == held) {
        return;
    }
    if (!held.isNull()) {
        network.Detach(this);
    }
    held = address;
    if (!held.isNull()) {
        network.Attach(this, held, record.devicePort);
    }
}

int CUdpTransport::Count() {
    // Known homes come first and stay listed even when they don't answer. Homes {A} and answers
    // from A and B give {A, B}, so 2.
    places = homes;
    for (const CDeviceNetwork::Discovered &found : network.Answers()) {
        if (!found.inBootCode && std::find(places.begin(), places.end(), found.address) == places.end()) {
            places.push_back(found.address);
        }
    }
    network.CallAll();
    return int(places.size());
}

bool CUdpTransport::Claim(int nth) {
    if (nth < 0 || size_t(nth) >= places.size()) {
        return true;
    }
    const QHostAddress &address = places[size_t(nth)];
    // Must live until Hold has run: what TakenByOthers says is only good until another program
    // attaches.
    const CPeerTurn turn;
    const std::vector<QHostAddress> taken = network.TakenByOthers();
    const bool isTaken = std::any_of(taken.begin(), taken.end(), [&address](const QHostAddress &other) {
        return other.isEqual(address, QHostAddress::TolerantConversion);
    });
    if (!isTaken) {
        Hold(address);
    }
    return !isTaken;
}

bool CUdpTransport::Open(int nth) {
    if (nth < 0 || size_t(nth) >= places.size() || !network.IsOpen()) {
        return false;
    }
    if (isOpen && place == size_t(nth)) {
        return true;
    }
    // Close also empties the queue, so nothing from the old place is read as coming from the new
    // one.
    if (isOpen) {
        Close();
    }
    place = size_t(nth);
    Hold(places[place]);
    isOpen = true;
    return true;
}

void CUdpTransport::ExpectAt(const QHostAddress &address) {
    isExpected = true;
    // With a new address in front, `held` no longer equals homes.front() and Close lets go of the
    // line.
    if (!address.isNull() && address != places[place]) {
        homes = {address, places[place]};
    }
}

QHostAddress CUdpTransport::SettleDown() {
    isExpected = false;
    homes = places = {places[place]};
    place = 0;
    return places[0];
}

void CUdpTransport::Close() {
    isOpen = false;
    if (!isExpected || held != homes.front()) {
        Hold({});
    }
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
    // Each call uses up one datagram. Of 100 bytes with room for 64, 64 are copied and the rest is
    // dropped with it.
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

bool CUdpTransport::OnDatagram(const QByteArray &datagram) {
    if (!isOpen) {
        return false;
    }
    if (datagram.startsWith(kBootNotice)) {
        return true;  // somebody has called; it is no answer to what it is told here
    }
    {
        // Released before Notify, so that the woken reader doesn't run into it.
        const std::lock_guard<std::mutex> guard(lock);
        if (arrived.size() == kMaxArrived) {
            arrived.pop_front();
        }
        arrived.push_back(datagram);
    }
    record.mailbox.wakeUp.Notify();
    return true;
}
