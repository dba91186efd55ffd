#pragma once

#include <memory>
#include <vector>

#include "common/platform/usb_bus.h"
#include "tests/common/devices/fake_interface.h"

/// A USB bus whose interfaces can be plugged and unplugged while others use it.
class CFakeUsbBus : public UsbBus {
public:
    /// Whether a cable is in.
    class CPlug {
    public:
        operator bool() const { return times > 0; }
        CPlug &operator=(bool isIn) {
            times = isIn == (times > 0) ? int(times) : isIn ? 1 - times : -times;
            return *this;
        }
        int Times() const { return times; }  ///< that it was plugged in; below 0 while it is out

    private:
        std::atomic<int> times = 1;
    };

    struct Socket {
        std::shared_ptr<CFakeInterface> device;
        int variantAnswer = 0x04030201;
        std::atomic<bool> busy = false;
        std::atomic<int> writeDelayMs = 0;
        std::atomic<int> writeFailures = 0;  ///< how many of the next writes fail
        CPlug plugged;
        std::atomic<bool> open = false;
        std::atomic<int> openings = 0;  ///< so far
        std::vector<int> writes;        ///< lengths, and the requests around them as negative numbers
        QByteArray toDevice, fromDevice;
        std::mutex lock;

        void Push(const QByteArray &packet) {
            const std::lock_guard<std::mutex> guard(lock);
            fromDevice += packet;
        }
    };

    Socket &Plug(const std::shared_ptr<CFakeInterface> &device);
    /// Sockets are listed in this order from now on.
    void Swap(int a, int b);

    int CountAll() override;
    QString Place(int nthMatch, quint16 vendor, quint16 product) override;
    void *Open(int nthMatch, quint16 vendor, quint16 product, int &productId, QString &productText) override;
    void Close(void *handle) override;
    int Control(void *handle, int request, int index, char *to, int length) override;
    int BulkWrite(void *handle, const char *data, int length) override;
    int BulkRead(void *handle, char *to, int length) override;
    QString LastError() override { return QStringLiteral("broken"); }

private:
    Socket *Plugged(int nth) const;

    std::mutex lock;
    std::vector<std::unique_ptr<Socket>> sockets;
};
