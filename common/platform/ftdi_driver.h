#pragma once

#include <QString>
#include <memory>

struct FtdiInfo {
    QString serial;
    QString description;
};

/// USB interfaces behind an FTDI serial chip. Calls may block up to 2 s and belong on a worker thread. Handles may be
/// used by one thread each; searching is safe from any thread.
class FtdiDriver {
public:
    virtual ~FtdiDriver() = default;

    /// Which devices the list holds from now on.
    virtual void SetProductId(quint16 vendor, quint16 product) = 0;
    /// Reads the list again; 0 when there is none.
    virtual int Count() = 0;
    virtual bool Info(int index, FtdiInfo &info) = 0;
    /// Tells a device from all others until its cable is pulled. Empty when there is none.
    virtual QString Place(int index) = 0;
    /// Null when there is no such device, or when it is already in use.
    virtual void *Open(int index) = 0;
    virtual void Close(void *handle) = 0;

    /// Return the bytes moved, negative on failure. Read returns at once with what has arrived.
    virtual int Read(void *handle, char *to, int room) = 0;
    virtual int Write(void *handle, const char *data, int length) = 0;
    /// Forgets what waits in both directions.
    virtual bool Purge(void *handle) = 0;
};

/// The real driver; null when it cannot be started.
std::unique_ptr<FtdiDriver> MakeSystemFtdiDriver();
