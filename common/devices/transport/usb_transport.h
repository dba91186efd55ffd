/*
 * Keeps one open handle on a bus that it doesn't own, and what Open has learned about the
 * interface behind it. The transfer calls rely on `position`, `variant` and `chunkSize`, so a
 * successful Open must come first.
 */
#pragma once

#include "common/devices/transport/interface_transport.h"
#include "common/platform/usb_bus.h"

/// Bulk transfers to and from an interface, each framed by requests of its maker.
class CUsbTransport : public InterfaceTransport {
public:
    explicit CUsbTransport(UsbBus &usbBus) : bus(usbBus) {}
    // Still uses the bus, which therefore has to outlive the transport.
    ~CUsbTransport() override { Close(); }

    int Count() override { return bus.CountAll(); }
    QString Place(int nth) override;
    bool Open(int nth) override;
    void Close() override;
    bool IsOpen() const override { return handle != nullptr; }
    bool Write(const QByteArray &packet, bool waitReady) override;
    int Read(char *to, int room) override;
    bool Flush() override;
    Rules GetRules() const override;

    int UsbVariant() const override { return variant; }
    int ControlByte(int request) override;

private:
    bool QueryVariant();
    bool WriteChunk(const char *data, int length, bool waitReady);
    // A failed request gives -1 and so counts as not ready.
    bool IsReady() { return ControlByte(0x81) == 0; }
    bool WaitReady(int atMostMs);
    bool Request(int request);
    int RequestNumber(int request);

    UsbBus &bus;
    void *handle = nullptr;
    int position = 0;
    int variant = 1;
    int chunkSize = 0;
};
