#include "common/devices/late_devices.h"

#include "common/devices/stored_devices.h"
#include "common/network/network_addresses.h"

CLateDevices::CLateDevices(CDeviceManager &deviceManager, const Memory &settings)
    : devices(deviceManager), memory(settings) {
    connect(&timer, &QTimer::timeout, this, &CLateDevices::Look);
    connect(&devices, &CDeviceManager::deviceFound, this, [this](const DeviceRef &record, int, DeviceFinding finding) {
        if (timer.isActive() && finding == DeviceFinding::Opened) {
            OnFound(record);
        }
    });
}

void CLateDevices::Start(int universes) {
    universeCount = universes;
    timer.start(lookMs);
}

/// A socket that was open before its address went is opened anew: the card may be another one to the system.
bool CLateDevices::IsNetworkThere() {
    if (!HasLocalAddress(memory.address)) {
        wasAway = true;
        return false;
    }
    if (wasAway || !devices.IsNetworkSocketOpen()) {
        wasAway = !devices.OpenNetworkSocket(memory.address);
    }
    return !wasAway;
}

void CLateDevices::Look() {
    if (devices.IsSearching() || !IsNetworkThere()) {
        return;
    }
    QStringList missing;
    for (const NamedSwitch &choice : memory.chosen) {
        if (choice.on) {
            missing += choice.name;
        }
    }
    for (const DeviceRef &record : devices.OpenList()) {
        missing.removeOne(record->serialText);
    }
    if (!missing.isEmpty()) {
        DeviceSearchPlan plan;
        plan.usb = false;
        plan.addresses = places;
        plan.isWanted = [missing](const QString &serial) { return missing.contains(serial); };
        devices.StartSearch(plan);
    }
}

void CLateDevices::OnFound(const DeviceRef &record) {
    devices.AssignUniverses(universeCount);
    ApplyPortSettings(*record, memory.configs, universeCount);
    devices.SetSaMode(record, true);
    emit found(record);
}
