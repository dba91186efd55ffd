#pragma once

#include <QByteArray>
#include <functional>
#include <optional>

#include "common/devices/device_record.h"

/// What a new firmware depends on, copied from a record so that it may be used beside the windows.
struct FirmwareTarget {
    explicit FirmwareTarget(const CDeviceRecord &record);

    int kind;
    int typeCode;
    std::array<quint8, 4> version;
    int serialNumber;
    bool isIdentified;  ///< it can be told from others when it is back
    bool inBootCode;
};

struct FirmwareOptions {
    bool overInternet = false;               ///< the interface is far away: more patience, and not all can be updated
    QString file;                            ///< chosen by the user; empty for the one that comes with the program
    QString folder;                          ///< of the files that come with the program; empty for the program's own
    std::function<bool(int ms)> sleep = {};  ///< for tests, which have no time to wait
};

struct FirmwareImage {
    const char *fileName;
    quint32 address;  ///< in the interface's memory
    int chunkSize;
};

/// Null, and the reason in error, when the interface can't be updated.
const FirmwareImage *FindFirmwareImage(const FirmwareTarget &target, bool overInternet, QString &error);
/// Reads the whole file. An interface must not be erased for a file that is the wrong one, empty or blank.
std::optional<QByteArray> LoadFirmware(const FirmwareImage &image, const FirmwareOptions &options, QString &error);
