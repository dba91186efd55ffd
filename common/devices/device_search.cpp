#include "common/devices/device_search.h"

#include <algorithm>

#include "common/devices/transport/ftdi_transport.h"
#include "common/devices/transport/udp_transport.h"
#include "common/devices/transport/usb_transport.h"

namespace {

constexpr int kDiscoveryMs = 500;  // after each call
/// A call may get lost, or its answers come late where the computer or the network is slow.
constexpr int kCalls = 2, kCallsIntoSilence = 6;
constexpr int kNetworkHelloMs = 10000;
constexpr int kSerialMs = 2000;
constexpr int kLockPollMs = 50;
const QString kNobody = QStringLiteral("?");  // in place of the serial number of who has none

std::vector<QHostAddress> AddressesOf(const QList<DeviceRef> &records) {
    std::vector<QHostAddress> addresses;
    for (const DeviceRef &record : records) {
        if (record->IsNetwork()) {
            addresses.push_back(record->address);
        }
    }
    return addresses;
}

DeviceSight SightOf(const std::map<QString, DeviceSight> &sights, const QString &place) {
    const auto found = sights.find(place);
    return found == sights.end() ? DeviceSight{true, {}} : found->second;
}

std::map<QString, DeviceRef> SerialsOf(const QList<DeviceRef> &records) {
    std::map<QString, DeviceRef> serials;
    for (const DeviceRef &record : records) {
        if (record->HasSerial()) {
            serials[record->fullSerial] = record;
        }
    }
    return serials;
}

}  // namespace

CDeviceSearch::CDeviceSearch(const Ground &searchGround, const DeviceSearchPlan &searchPlan,
                             std::function<void(const Found &)> onFound, std::function<void()> onEnded)
    : ground(searchGround),
      plan(searchPlan),
      report(std::move(onFound)),
      ended(std::move(onEnded)),
      knownAddresses(AddressesOf(ground.known)),
      listed(SerialsOf(ground.known)),
      openCount(ground.known.size()),
      thread([this] { Run(); }) {}

CDeviceSearch::~CDeviceSearch() {
    stopping = true;
    wakeUp.Notify();
    {
        const std::lock_guard<std::mutex> guard(linkLock);
        if (const std::shared_ptr<CDeviceLink> link = current.lock()) {
            link->Abort();
        }
    }
    thread.join();
}

void CDeviceSearch::Run() {
    if (plan.usb && ground.options.ftdi && ground.ftdi) {
        SearchUsb(kFtdiDevice);
    }
    if (plan.usb) {
        SearchUsb(kUsbDevice);
    }
    if (plan.network && ground.network.IsOpen()) {
        SearchNetwork();
    }
    ended();
}

void CDeviceSearch::SearchUsb(DeviceKind kind) {
    const auto makeTransport = [&]() -> std::unique_ptr<InterfaceTransport> {
        if (kind == kFtdiDevice) {
            return std::make_unique<CFtdiTransport>(*ground.ftdi);
        }
        return std::make_unique<CUsbTransport>(ground.usb);
    };
    // A firmware update holds it for minutes.
    std::unique_lock<std::mutex> guard(ground.openLock, std::try_to_lock);
    while (!guard.owns_lock() && !stopping) {
        wakeUp.Wait(std::chrono::milliseconds(kLockPollMs));
        (void)guard.try_lock();
    }
    if (!guard.owns_lock()) {
        return;
    }
    const std::unique_ptr<InterfaceTransport> bus = makeTransport();
    const int count = bus->Count();
    std::map<QString, DeviceSight> &sights = ground.sights[size_t(kind)];
    const std::map<QString, DeviceSight> before = std::exchange(sights, {});
    for (int i = 0; i < count && !stopping; ++i) {
        if (openCount >= plan.usbLimit) {
            report({nullptr, nullptr, i, DeviceFinding::TooManyUsb});
            return;
        }
        const QString place = bus->Place(i);
        if (place.isEmpty()) {
            return;  // all others on the bus are no interfaces
        }
        DeviceSight &seen = sights[place] = SightOf(before, place);
        // One that has just come may be somebody's, here or in another program, who takes it back now.
        const bool hasJustCome = before.count(place) == 0;
        if (!plan.onlyNew || (!hasJustCome && IsDue(seen))) {
            TryOpen(seen, std::make_shared<CDeviceRecord>(kind), makeTransport(), i, i);
        }
    }
}

/// Whoever is missed is asked for at each look. To try what another program holds harms nobody.
bool CDeviceSearch::IsDue(const DeviceSight &seen) const {
    return seen.isNew || (seen.serialText.isEmpty() ? !plan.missed.isEmpty() : plan.missed.contains(seen.serialText));
}

void CDeviceSearch::SearchNetwork() {
    answeredBefore = std::exchange(ground.sights[kWiredDevice], {});
    int position = 0;
    for (const QString &address : plan.addresses) {
        OpenDiscovered(QHostAddress(address), false, position++);
    }
    if (!plan.addresses.isEmpty()) {
        return;
    }
    for (int call = 0; call < (position > 0 ? kCalls : kCallsIntoSilence) && !stopping; ++call) {
        ground.network.CallAll();
        wakeUp.Wait(std::chrono::milliseconds(kDiscoveryMs));
        // Opening takes its time, in which others answer.
        while (const std::optional<CDeviceNetwork::Discovered> found = NextAnswer()) {
            OpenDiscovered(found->address, found->inBootCode, position++);
        }
    }
    for (const QHostAddress &address : ground.network.TakenByOthers()) {  // they answer nobody else
        OpenDiscovered(address, false, position++);
    }
}

std::optional<CDeviceNetwork::Discovered> CDeviceSearch::NextAnswer() const {
    for (const CDeviceNetwork::Discovered &found : ground.network.Answers()) {
        if (!stopping && !IsKnown(found.address)) {
            return found;
        }
    }
    return std::nullopt;
}

bool CDeviceSearch::IsKnown(const QHostAddress &address) const {
    return std::any_of(knownAddresses.begin(), knownAddresses.end(), [&](const QHostAddress &known) {
        return known.isEqual(address, QHostAddress::TolerantConversion);
    });
}

void CDeviceSearch::OpenDiscovered(const QHostAddress &address, bool inBootCode, int position) {
    if (address.isNull() || IsKnown(address) || stopping) {
        return;
    }
    knownAddresses.push_back(address);
    const QString place = address.toString();
    DeviceSight &seen = ground.sights[kWiredDevice][place] = SightOf(answeredBefore, place);
    if (plan.onlyNew && !IsDue(seen) && plan.addresses.isEmpty()) {
        return;  // it has answered the call as it did before
    }
    const DeviceRef record = std::make_shared<CDeviceRecord>(kWiredDevice);
    record->address = address;
    record->devicePort = ground.network.DevicePort();
    auto transport = std::make_unique<CUdpTransport>(ground.network, *record);
    if (!inBootCode) {
        if (!TryOpen(seen, record, std::move(transport), 0, position)) {
            ground.sights[kWiredDevice].erase(place);
        }
        return;
    }
    seen = {false, kNobody};
    record->state = -1;
    record->lost = true;
    report({record, std::make_shared<CDeviceLink>(record, std::move(transport), ground.keys), position,
            DeviceFinding::Silent});
}

bool CDeviceSearch::TryOpen(DeviceSight &seen, const DeviceRef &record, std::unique_ptr<InterfaceTransport> transport,
                            int nth, int position) {
    const auto link = std::make_shared<CDeviceLink>(record, std::move(transport), ground.keys);
    {
        const std::lock_guard<std::mutex> guard(linkLock);
        if (stopping) {
            return true;
        }
        current = link;
    }
    const std::optional<DeviceFinding> finding = Identify(seen, *link, nth);
    {
        // From the report on, others decide about its end.
        const std::lock_guard<std::mutex> guard(linkLock);
        current.reset();
    }
    if (stopping) {
        return true;  // the next search tries it again
    }
    seen.isNew = false;
    if (!finding) {
        return false;
    }
    if (*finding == DeviceFinding::Opened) {
        openCount++;
        if (record->HasSerial()) {
            listed[record->fullSerial] = record;
        }
    }
    if (*finding == DeviceFinding::Unknown || *finding == DeviceFinding::Unwanted) {
        report({nullptr, nullptr, position, *finding});
    } else {
        report({record, link, position, *finding});
    }
    return *finding != DeviceFinding::Unknown || !seen.serialText.isEmpty();
}

/// Who serves the listed one looks for it itself, but only the same way.
bool CDeviceSearch::IsListed(const CDeviceRecord &found, const QString &serial) const {
    const auto entry = listed.find(serial);
    return entry != listed.end() && (entry->second->IsOpen() || entry->second->IsNetwork() == found.IsNetwork());
}

bool CDeviceSearch::IsWanted(const DeviceSight &seen, const QString &serial) const {
    const QString text = SerialText(serial);
    if (plan.onlyNew && (!seen.isNew || HasMoved(text))) {
        return plan.missed.contains(text);
    }
    return !plan.isWanted || plan.isWanted(text);
}

/// It was somebody else's at another address, and he is looking for it, too.
bool CDeviceSearch::HasMoved(const QString &serialText) const {
    return std::any_of(answeredBefore.begin(), answeredBefore.end(), [&serialText](const auto &entry) {
        return !entry.second.isNew && entry.second.serialText == serialText;
    });
}

std::optional<DeviceFinding> CDeviceSearch::Identify(DeviceSight &seen, CDeviceLink &link, int nth) {
    CDeviceRecord &record = link.Record();
    const int helloMs = record.IsNetwork() ? kNetworkHelloMs : kAnswerTimeoutMs;
    record.state = -1;  // it isn't ours yet, and is closed as soon as it falls silent
    if (!link.Transport().Claim(nth)) {
        return IdentifyTaken(seen, link, nth);
    }
    if (!link.Reconnect(nth)) {
        return std::nullopt;
    }
    std::optional<QString> serial;
    if (plan.isWanted) {
        serial = ReadSerial(link, kSerialMs);
        if (serial && (IsListed(record, *serial) || !IsWanted(seen, *serial))) {
            seen.serialText = SerialText(*serial);
            link.Close();
            return DeviceFinding::Unwanted;
        }
        if (!serial && plan.onlyNew && (record.IsNetwork() || !seen.isNew)) {
            link.Close();  // perhaps the one who serves it is talking to it just now, or it is still silent
            return std::nullopt;
        }
    }
    const bool isReady = serial || !plan.isWanted;
    if (!(isReady ? link.Greet(helloMs) : link.Open(nth, helloMs))) {
        return record.lost ? std::optional(DeviceFinding::Silent) : std::nullopt;
    }
    const std::optional<DeviceFacts> facts = ReadDeviceFacts(link, ground.options, plan.openMode);
    if (facts) {
        seen.serialText = SerialText(facts->serial);
    }
    if (facts && IsListed(record, facts->serial)) {
        link.Close();  // without a goodbye, which would take it from the one who serves it
        return DeviceFinding::Unwanted;
    }
    if (!facts || !IdentifyModel(record, *facts, ground.options)) {
        // Its answers may only have got lost, so it is asked again if it is missed. A stranger may be somebody else's.
        const QString known = !facts && serial ? SerialText(*serial) : kNobody;
        seen.serialText = link.Transport().IsOpen() ? known : QString();
        link.SayGoodbye();
        link.Close();
        return DeviceFinding::Unknown;
    }
    if (!IsWanted(seen, facts->serial)) {
        link.SayGoodbye();
        link.Close();
        return DeviceFinding::Unwanted;
    }
    record.state = 0;
    return DeviceFinding::Opened;
}

/// It only gets questions, and only when the user may choose it.
std::optional<DeviceFinding> CDeviceSearch::IdentifyTaken(DeviceSight &seen, CDeviceLink &link, int nth) const {
    if (plan.isWanted) {
        return DeviceFinding::Unwanted;
    }
    CDeviceRecord &record = link.Record();
    record.answersChecked = true;  // what it tells the other one comes here, too
    DeviceManagerOptions options = ground.options;
    options.writeDefaultDmxConfig = false;
    const std::optional<DeviceFacts> facts =
        link.Reconnect(nth) ? ReadDeviceFacts(link, options, plan.openMode) : std::nullopt;
    link.Close();
    if (!facts || !IdentifyModel(record, *facts, options)) {
        return std::nullopt;
    }
    seen.serialText = record.serialText;
    record.wasTaken = true;
    return DeviceFinding::Taken;
}
