#pragma once

#include <optional>
#include "common/devices/device_record.h"

// What the programs know about the interfaces: families, models, firmware.

/// Families and models that a program works with.
enum DeviceFamily { kDeskDevices = 1, kMapperDevices = 2 };

struct DefaultDmxConfig {
    quint8 portCode, channelCode, optionCode;
};

/// Type code of the firmware line; 0 for an interface that the program doesn't know.
int TypeCodeOf(const std::array<quint8, 4> &version, int kind, DeviceFamily family);
/// Sets ports for the record's model and type; false for a model that the program doesn't know.
bool SetPortsOfModel(CDeviceRecord &record, DeviceFamily family, int maxPorts);
/// Port modes as the interface's port code fixes them.
void ApplyPortConfig(CDeviceRecord &record);
/// Empty for a port whose mode the user may choose.
std::optional<PortMode> FixedPortMode(const CDeviceRecord &record, int port);
/// Whether the input of port B can go into the output of port A.
bool CanMerge(const CDeviceRecord &record);
void SetCapabilities(CDeviceRecord &record);
/// What an interface gets that was never configured; null for models without it.
const DefaultDmxConfig *DefaultConfigOf(const QString &modelName);

/// 0 up to date or nothing known, 1 the interface's firmware is older than the one that comes with the program, 2
/// newer.
int CompareFirmwareVersion(const CDeviceRecord &record);
bool IsFirmwareAtLeast(const CDeviceRecord &record, int major, int minor, int build, int revision);
/// False when the firmware must be updated before the stand-alone memory can be written.
bool CanWriteSaMemory(const CDeviceRecord &record);

int SceneLimit(int typeCode);
int ContactCount(const CDeviceRecord &record);
