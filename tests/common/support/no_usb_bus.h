#pragma once

#include "common/platform/usb_bus.h"

/// A computer without USB, for what needs a bus but no interface on it.
class NoBus : public UsbBus {
public:
    int CountAll() override { return 0; }
    QString Place(int, quint16, quint16) override { return {}; }
    void *Open(int, quint16, quint16, int &, QString &) override { return nullptr; }
    void Close(void *) override {}
    int Control(void *, int, int, char *, int) override { return -1; }
    int BulkWrite(void *, const char *, int) override { return -1; }
    int BulkRead(void *, char *, int) override { return -1; }
    QString LastError() override { return {}; }
};
