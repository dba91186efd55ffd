#include "common/devices/late_devices.h"

#include <algorithm>

#include "common/devices/stored_devices.h"
#include "common/files/settings_values.h"

CLateDevices::CLateDevices(CDeviceManager &deviceManager, const Memory &settings)
    : devices(deviceManager), memory(settings), card(devices, memory.address, memory.card) {
    connect(&timer, &QTimer::timeout, this, &CLateDevices::Look);
    connect(&devices, &CDeviceManager::deviceFound, this, [this](const DeviceRef &record, int, DeviceFinding finding) {
        if (timer.isActive() && finding == DeviceFinding::Opened) {
            OnFound(record);
        }
    });
}

void CLateDevices::Start(int universes, const Ways &wanted) {
    universeCount = universes;
    ways = wanted;
    timer.start(lookMs);
}

/// Those that the user has switched off meanwhile aren't missed.
QStringList CLateDevices::TellMissing() {
    QStringList here, away[2];
    for (const DeviceRef &record : devices.OpenList()) {
        const QString &serial = record->serialText;
        if (record->IsOpen() && !serial.isEmpty()) {
            here += serial;
            if (std::none_of(memory.inUse.begin(), memory.inUse.end(),
                             [&serial](const NamedSwitch &known) { return known.name == serial; })) {
                memory.inUse.push_back({serial, record->IsNetwork()});
            }
        }
    }
    for (const NamedSwitch &known : memory.inUse) {
        if (!here.contains(known.name) && IsSwitchedOn(memory.chosen, known.name)) {
            away[known.on] += known.name;
        }
    }
    emit missing(Connection::Usb, away[false]);
    emit missing(Connection::Network, away[true]);
    return away[false] + away[true];
}

void CLateDevices::AcceptMissing() {
    memory.inUse.clear();
    TellMissing();
}

void CLateDevices::Look() {
    DeviceSearchPlan plan;
    plan.onlyNew = true;
    plan.missed = TellMissing();
    if (devices.IsSearching()) {
        return;
    }
    for (const DeviceRef &record : devices.OpenList()) {
        plan.missed.removeAll(record->serialText);  // it is looked for by who serves it
    }
    plan.usb = ways.usb;
    plan.network = ways.network && card.KeepOpen();
    plan.addresses = places;
    plan.isWanted = [chosen = memory.chosen](const QString &serial) { return IsSwitchedOn(chosen, serial); };
    if (plan.usb || plan.network) {
        devices.StartSearch(plan);
    }
}

void CLateDevices::OnFound(const DeviceRef &record) {
    ApplyPortSettings(*record, memory.configs, universeCount);
    devices.AssignUniverses(universeCount);
    devices.SetSaMode(record, true);
    emit found(record);
}
