#pragma once

#include "common/devices/transport/interface_transport.h"
#include "common/platform/ftdi_driver.h"

/// The byte stream of an interface behind an FTDI chip.
class CFtdiTransport : public InterfaceTransport {
public:
    explicit CFtdiTransport(FtdiDriver &ftdiDriver) : driver(ftdiDriver) {}
    ~CFtdiTransport() override { Close(); }

    int Count() override;
    QString Place(int nth) override { return driver.Place(nth); }
    bool Open(int nth) override;
    void Close() override;
    bool IsOpen() const override { return handle != nullptr; }
    bool Write(const QByteArray &packet, bool waitReady) override;
    int Read(char *to, int room) override;
    bool Flush() override { return handle && driver.Purge(handle); }
    Rules GetRules() const override;

private:
    FtdiDriver &driver;
    void *handle = nullptr;
    QString serial;  ///< of the chip that was opened first; no other one will do
};
