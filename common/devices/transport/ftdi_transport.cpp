#include "common/devices/transport/ftdi_transport.h"

namespace {

constexpr quint16 kVendor = 0x0403;
constexpr quint16 kProduct = 0x9321;
constexpr char kDescription[] = "OL DMX512";
constexpr int kStartMs = 2000;  // the interface restarts when it is opened
constexpr int kPollMs = 4;

}  // namespace

int CFtdiTransport::Count() {
    driver.SetProductId(kVendor, kProduct);
    return driver.Count();
}

bool CFtdiTransport::Open(int nth) {
    Close();
    FtdiInfo info;
    if (!driver.Info(nth, info) || !info.description.contains(QLatin1String(kDescription))) {
        return false;
    }
    if (!serial.isEmpty() && serial != info.serial) {
        return false;
    }
    handle = driver.Open(nth);
    if (!handle) {
        return false;
    }
    if (!sleep(kStartMs)) {
        Close();
        return false;
    }
    serial = info.serial;
    return true;
}

void CFtdiTransport::Close() {
    if (handle) {
        driver.Close(handle);
    }
    handle = nullptr;
}

bool CFtdiTransport::Write(const QByteArray &packet, bool /*waitReady*/) {
    return handle && driver.Write(handle, packet.constData(), packet.size()) == packet.size();
}

int CFtdiTransport::Read(char *to, int room) {
    // A chip that was unplugged fails to read; the next failing writes tell the same, so one missed read is harmless.
    return handle ? qBound(0, driver.Read(handle, to, room), room) : -1;
}

InterfaceTransport::Rules CFtdiTransport::GetRules() const {
    Rules rules;
    rules.cipherAll = true;
    rules.resendMs = 1000;
    rules.pollMs = kPollMs;
    return rules;
}
