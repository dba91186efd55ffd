/*
 * Simulates a USB bus whose sockets hold devices in memory. Open finds a plugged socket by its
 * number and returns it as the handle for the other calls; BulkWrite collects bytes into packets
 * for the device, and BulkRead hands out its answers. The bus lock guards the list of sockets, and
 * each socket's own lock guards its buffers.
 */
#include "tests/common/devices/fake_usb_bus.h"

#include <gtest/gtest.h>
#include <QThread>
#include <QtEndian>
#include <cstring>

namespace {

CFakeUsbBus::Socket &SocketOf(void *handle) {
    return *static_cast<CFakeUsbBus::Socket *>(handle);
}

}  // namespace

CFakeUsbBus::Socket &CFakeUsbBus::Plug(const std::shared_ptr<CFakeInterface> &device) {
    const std::lock_guard<std::mutex> guard(lock);
    // Held by pointer, so the returned reference and open handles stay valid when the list grows
    // or is swapped.
    sockets.push_back(std::make_unique<Socket>());
    sockets.back()->device = device;
    return *sockets.back();
}

void CFakeUsbBus::Swap(int a, int b) {
    const std::lock_guard<std::mutex> guard(lock);
    std::swap(sockets[size_t(a)], sockets[size_t(b)]);
}

int CFakeUsbBus::CountAll() {
    const std::lock_guard<std::mutex> guard(lock);
    int count = 0;
    for (const auto &socket : sockets) {
        count += socket->plugged;
    }
    return count;
}

// Expects the caller to hold the bus lock. Empty sockets don't count: if only the second of three
// is unplugged, number 1 is the third.
CFakeUsbBus::Socket *CFakeUsbBus::Plugged(int nth) const {
    for (const auto &socket : sockets) {
        if (socket->plugged && nth-- == 0) {
            return socket.get();
        }
    }
    return nullptr;
}

QString CFakeUsbBus::Place(int nthMatch, quint16 /*vendor*/, quint16 /*product*/) {
    const std::lock_guard<std::mutex> guard(lock);
    const Socket *socket = Plugged(nthMatch);
    return socket ? QStringLiteral("%1/%2").arg(quintptr(socket), 0, 16).arg(socket->plugged.Times()) : QString();
}

void *CFakeUsbBus::Open(int nthMatch, quint16 vendor, quint16 product, int &productId, QString &productText) {
    EXPECT_EQ(vendor, 0x0483);
    EXPECT_EQ(product, 0xA1DF);
    const std::lock_guard<std::mutex> guard(lock);
    Socket *socket = Plugged(nthMatch);
    if (!socket || socket->open) {
        return nullptr;
    }
    const std::lock_guard<std::mutex> socketGuard(socket->lock);
    socket->open = true;
    socket->openings++;
    // Bytes left from the last opening would otherwise mix with the new packets.
    socket->toDevice.clear();
    socket->fromDevice.clear();
    productId = product;
    productText = QStringLiteral("interface");
    return socket;
}

void CFakeUsbBus::Close(void *handle) {
    SocketOf(handle).open = false;
}

int CFakeUsbBus::Control(void *handle, int request, int /*index*/, char *to, int length) {
    Socket &socket = SocketOf(handle);
    if (!socket.plugged) {
        return -1;
    }
    const std::lock_guard<std::mutex> guard(socket.lock);
    if (request == 0x81) {
        to[0] = socket.busy;
        return 1;
    }
    if (length < 4) {
        return -1;
    }
    if (request == 0x80 || request == 0x82) {
        // Noted as a negative number among the lengths of the bulk writes, so a test can see the
        // order of both: 0x80 becomes -128.
        socket.writes.push_back(-request);
    }
    qToLittleEndian<qint32>(request == 0x83 ? socket.variantAnswer : socket.fromDevice.size(), to);
    return 4;
}

int CFakeUsbBus::BulkWrite(void *handle, const char *data, int length) {
    Socket &socket = SocketOf(handle);
    // Sleeps before taking the lock, so a slow write doesn't hold up a reader.
    QThread::msleep(ulong(socket.writeDelayMs));
    // With writeFailures at 2, the next two writes fail and leave no trace in writes or in the
    // buffer.
    if (!socket.plugged || socket.writeFailures > 0) {
        socket.writeFailures--;
        return -1;
    }
    const std::lock_guard<std::mutex> guard(socket.lock);
    socket.writes.push_back(length);
    socket.toDevice.append(data, length);
    // A packet may come in parts and one write may complete several. With a payload of 71 bytes it
    // has 100: after a write of 64 it waits, and 36 more complete it.
    while (socket.toDevice.size() >= 29) {
        const int size = qFromLittleEndian<quint16>(socket.toDevice.constData() + 8) + 29;
        if (socket.toDevice.size() < size) {
            break;
        }
        for (const QByteArray &answer : socket.device->Take(socket.toDevice.left(size))) {
            socket.fromDevice += answer;
        }
        socket.toDevice.remove(0, size);
    }
    return length;
}

int CFakeUsbBus::BulkRead(void *handle, char *to, int length) {
    Socket &socket = SocketOf(handle);
    if (!socket.plugged) {
        return kUsbBrokenPipe;
    }
    const std::lock_guard<std::mutex> guard(socket.lock);
    // Gives what fits and keeps the rest for the next call; with nothing waiting it returns 0, not
    // an error.
    const int count = qMin(length, socket.fromDevice.size());
    std::memcpy(to, socket.fromDevice.constData(), size_t(count));
    socket.fromDevice.remove(0, count);
    return count;
}
