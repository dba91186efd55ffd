#pragma once

#include <functional>
#include <vector>

#include "common/devices/device_record.h"
#include "common/files/settings_records.h"

class CDeviceManager;

// What a program's settings remember of its interfaces from one start to the next.

/// One entry for each open interface that has a serial number; those of others stay.
void StorePortSettings(const CDeviceManager &devices, std::vector<DeviceConfig> &configs);
/// Gives an interface that was found again what it had, as far as the program still has those universes.
void ApplyPortSettings(CDeviceRecord &record, const std::vector<DeviceConfig> &configs, int universeCount);

/// Closes those of the records that the user doesn't keep, and notes his choices by serial text. What he chose for
/// interfaces that aren't here now stays.
void KeepChosenDevices(CDeviceManager &devices, const QList<DeviceRef> &records, std::vector<NamedSwitch> &choices,
                       const std::function<bool(int index)> &isKept);

bool HasInputPort(const CDeviceManager &devices);
