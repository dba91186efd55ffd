#pragma once

#include <QString>

/// The USB devices of this computer, as far as the DMX interfaces need them. All calls may block up to 5 s and belong
/// on a worker thread. Handles may be used by one thread each; searching is safe from any thread.
class UsbBus {
public:
    virtual ~UsbBus() = default;

    /// Looks at the busses again. All devices count, not only interfaces; 0 without a USB bus.
    virtual int CountAll() = 0;
    /// Tells the nth device of that maker and product from all others until its cable is pulled. Empty when there is
    /// none.
    virtual QString Place(int nthMatch, quint16 vendor, quint16 product) = 0;
    /// Opens the nth device of that maker and product, with configuration 1 and interface 0. Null when there is no such
    /// device, or when it is already in use.
    virtual void *Open(int nthMatch, quint16 vendor, quint16 product, int &productId, QString &productText) = 0;
    virtual void Close(void *handle) = 0;

    /// Maker's own request that reads up to length bytes. Returns the bytes read, negative on failure.
    virtual int Control(void *handle, int request, int index, char *to, int length) = 0;
    /// Return the bytes moved, negative on failure; kUsbBrokenPipe when the device has gone.
    virtual int BulkWrite(void *handle, const char *data, int length) = 0;
    virtual int BulkRead(void *handle, char *to, int length) = 0;
    virtual QString LastError() = 0;
};

inline constexpr int kUsbBrokenPipe = -32;

/// The real bus.
UsbBus &SystemUsbBus();
