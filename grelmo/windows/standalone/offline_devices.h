#pragma once

#include <optional>

#include "common/devices/device_manager.h"

/// The records of the project's virtual interfaces. They are in no list of the device manager, and keep what the user
/// sets for as long as the project is open; its file only has their models and universes.
class COfflineDevices {
public:
    explicit COfflineDevices(const CDeviceManager &manager) : manager(manager) {}

    /// Makes them from the project, unless they are there.
    void Load();
    /// Gives the project their models and universes.
    void Store() const;
    void Forget() { records.reset(); }

    QList<DeviceRef> List() const { return records.value_or(QList<DeviceRef>()); }
    /// On the universes behind those of all others.
    void Add();
    void Remove(const DeviceRef &record) { records->removeOne(record); }

private:
    const CDeviceManager &manager;
    std::optional<QList<DeviceRef>> records;
};

/// Makes a new folder in `parent` for the card of a virtual interface, named after its role and its universes.
QString MakeCardFolder(const QString &parent, const CDeviceRecord &record);
