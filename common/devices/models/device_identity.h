#pragma once

#include "common/devices/link/device_link.h"
#include "common/devices/models/device_catalogue.h"

/// What a program expects of its interfaces.
struct DeviceManagerOptions {
    DeviceFamily family = kDeskDevices;
    bool ftdi = true;
    bool wireless = true;
    bool readDescriptions = true;        ///< interfaces without proper descriptions are refused
    bool writeDefaultDmxConfig = false;  ///< for interfaces that were never configured
    int maxPorts = 2;
    int reopenMs = 5000;  ///< how often a missing interface is looked for

    static DeviceManagerOptions ForDesk() { return {}; }
    static DeviceManagerOptions ForMapper() { return {kMapperDevices, false, false, false, true, 4}; }
};

/// What an interface says about itself.
struct DeviceFacts {
    QString modelName;
    std::array<quint8, 4> version = {};
    quint8 portCode = 0, channelCode = 0, optionCode = 0;
    QString serial;  ///< twelve characters
};

inline constexpr int kOpenWithoutDescription = 4;  ///< the open mode that leaves it out

std::optional<std::array<quint8, 4>> ReadDeviceInfo(CDeviceLink &link);
/// Twelve characters.
std::optional<QString> ReadSerial(CDeviceLink &link, int timeoutMs = kAnswerTimeoutMs);
/// The same for who doesn't wait: the question, and what its answer says. Empty when that is the answer to something
/// else.
DeviceRequest SerialRequest();
std::optional<QString> SerialIn(const DeviceAnswer &answer, const DeviceKeys &keys);
QString VersionText(const std::array<quint8, 4> &version);
/// Asks for everything; empty when the interface doesn't say it properly.
std::optional<DeviceFacts> ReadDeviceFacts(CDeviceLink &link, const DeviceManagerOptions &options, int openMode);
/// The end of a serial, by which users and settings know an interface.
inline QString SerialText(const QString &serial) {
    return serial.mid(6);
}
/// Fills the record in; false for an interface that the program doesn't know.
bool IdentifyModel(CDeviceRecord &record, const DeviceFacts &facts, const DeviceManagerOptions &options);
