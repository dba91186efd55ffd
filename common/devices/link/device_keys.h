#pragma once

#include <QByteArray>
#include <QString>

/// What desk and interfaces have agreed on. An interface is only understood with the values that its firmware was built
/// with.
struct DeviceKeys {
    /// Slot 0 is for USB interfaces, slot 1 for those on the network, slot 3 for show images of stand-alone interfaces.
    quint8 key[4][16];
    /// Opens the boot code for a new firmware.
    quint8 bootUnlock[16];
    /// The character that each byte of a model name or serial text stands for; 0 for bytes that mean nothing.
    char textTable[256];

    QString DecodeText(const QByteArray &bytes) const;
};

/// Keys for tests and for interfaces that are built with them.
const DeviceKeys &TestDeviceKeys();
