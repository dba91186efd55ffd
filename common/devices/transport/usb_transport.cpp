/*
 * Moves packets to and from a USB interface as bulk transfers between control requests. Open asks
 * for the variant, which sets the chunk size and how strict the later calls are: the first variant
 * must report ready before a chunk or a read, the second is not asked. Write cuts a packet into
 * chunks; Read fetches what is reported as waiting and then confirms it.
 */
#include "common/devices/transport/usb_transport.h"

#include <QElapsedTimer>
#include <QtEndian>

namespace {

constexpr quint16 kVendor = 0x0483;
constexpr quint16 kProduct = 0xA1DF;

enum UsbRequest {
    kBeginWrite = 0x80,
    kEndWrite = 0x82,
    kGetVariant = 0x83,
    kGetBytesReady = 0x84,
    kReadDone = 0x87,
};

constexpr int kSecondVariant = 0x04030201;
constexpr int kSecondChunkSize = 584;
constexpr int kReadyTimeoutMs = 5000;
constexpr int kShortReadyTimeoutMs = 200;  // longer than any pause between two frames
constexpr int kPollMs = 4;

}  // namespace

QString CUsbTransport::Place(int nth) {
    return bus.Place(nth, kVendor, kProduct);
}

bool CUsbTransport::Open(int nth) {
    Close();
    int productId = 0;
    QString productText;
    handle = bus.Open(nth, kVendor, kProduct, productId, productText);
    if (!handle) {
        return false;
    }
    // Goes along with each control request, so it must be set before QueryVariant.
    position = nth;
    if (QueryVariant()) {
        return true;
    }
    Close();
    return false;
}

void CUsbTransport::Close() {
    if (handle) {
        bus.Close(handle);
    }
    handle = nullptr;
}

bool CUsbTransport::QueryVariant() {
    // The answer is either the mark of the second variant or the chunk size of the first: 64 means
    // variant 1 with chunks of 64 bytes. A failed request gives 0, and Open fails.
    const int answer = RequestNumber(kGetVariant);
    variant = answer == kSecondVariant ? 2 : 1;
    chunkSize = variant == 2 ? kSecondChunkSize : answer;
    return chunkSize > 0;
}

bool CUsbTransport::Request(int request) {
    char ignored[4];
    return bus.Control(handle, request, position, ignored, sizeof ignored) >= 0;
}

int CUsbTransport::RequestNumber(int request) {
    char bytes[4] = {};
    // A short reply counts as failure, which callers see as 0. The bytes 40 02 00 00 give 576.
    if (bus.Control(handle, request, position, bytes, sizeof bytes) < int(sizeof bytes)) {
        return 0;
    }
    return qFromLittleEndian<qint32>(bytes);
}

int CUsbTransport::ControlByte(int request) {
    // Not 0 at the start, as IsReady takes 0 for ready and a transfer may succeed without bringing
    // a byte.
    char byte = 1;
    if (!handle || bus.Control(handle, request, position, &byte, 1) < 0) {
        return -1;
    }
    return quint8(byte);
}

bool CUsbTransport::WaitReady(int atMostMs) {
    QElapsedTimer clock;
    clock.start();
    // Asked before the clock is looked at, so an interface that is ready at once costs no pause.
    while (!IsReady()) {
        if (clock.elapsed() >= atMostMs || !sleep(kPollMs)) {
            return false;
        }
    }
    return true;
}

bool CUsbTransport::Write(const QByteArray &packet, bool waitReady) {
    if (!handle) {
        return false;
    }
    // With chunks of 584 a packet of 1000 bytes goes out as 584 and 416. A chunk size of 0 would
    // never end the loop; Open refuses it.
    for (int at = 0; at < packet.size(); at += chunkSize) {
        if (!WriteChunk(packet.constData() + at, qMin(chunkSize, packet.size() - at), waitReady)) {
            return false;
        }
    }
    return true;
}

bool CUsbTransport::WriteChunk(const char *data, int length, bool waitReady) {
    const bool began = Request(kBeginWrite);
    if (variant == 1 && (!began || !WaitReady(waitReady ? kReadyTimeoutMs : kShortReadyTimeoutMs))) {
        return false;
    }
    if (bus.BulkWrite(handle, data, length) < length) {
        return false;
    }
    const bool ended = Request(kEndWrite);
    return ended || variant == 2;
}

int CUsbTransport::Read(char *to, int room) {
    if (!handle) {
        return -1;
    }
    if (variant == 1 && !IsReady()) {
        return 0;
    }
    const int ready = qMin(RequestNumber(kGetBytesReady), room);
    if (ready <= 0) {
        return 0;
    }
    const int length = bus.BulkRead(handle, to, ready);
    if (length < 0) {
        qDebug("%s", qPrintable(bus.LastError()));
        // Only a broken pipe gives -1, as a closed transport does. Other errors look like an empty
        // read, so the caller can try again.
        return length == kUsbBrokenPipe ? -1 : 0;
    }
    // Without the confirmation the bytes in `to` don't count.
    return Request(kReadDone) ? qMin(length, ready) : 0;
}

bool CUsbTransport::Flush() {
    return handle && (variant != 1 || Request(kBeginWrite));
}

InterfaceTransport::Rules CUsbTransport::GetRules() const {
    Rules rules;
    rules.cipherAll = variant == 1;
    rules.resendMs = variant == 1 ? 1000 : 0;
    rules.pollMs = kPollMs;
    return rules;
}
