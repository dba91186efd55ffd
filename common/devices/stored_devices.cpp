/*
 * Carries port settings and the user's choices between the records of open interfaces and the
 * lists kept in the settings. Port settings are matched by serial number, choices by serial text.
 * Storing overwrites a matching entry or appends one, and leaves the others alone. Applying checks
 * stored values against the present universes before they reach a record.
 */
#include "common/devices/stored_devices.h"

#include <algorithm>

#include "common/base/universe.h"
#include "common/devices/device_manager.h"

namespace {

// A template, so that it yields a writable iterator for storing and a constant one for applying.
template <class Configs>
auto FindConfig(Configs &configs, const CDeviceRecord &record) {
    return std::find_if(configs.begin(), configs.end(),
                        [&record](const DeviceConfig &config) { return config.deviceId == record.serialNumber; });
}

void Switch(std::vector<NamedSwitch> &switches, const QString &name, bool on) {
    const auto found = std::find_if(switches.begin(), switches.end(),
                                    [&name](const NamedSwitch &entry) { return entry.name == name; });
    if (found == switches.end()) {
        switches.push_back({name, on});
    } else {
        found->on = on;
    }
}

// Bounded by the array, so that loops over the ports stay inside it whatever count the record
// gives.
size_t PortCount(const CDeviceRecord &record) {
    return std::min(size_t(record.portCount), record.ports.size());
}

}  // namespace

void StorePortSettings(const CDeviceManager &devices, std::vector<DeviceConfig> &configs) {
    for (const DeviceRef &record : devices.OpenList()) {
        if (record->serialNumber <= 0) {
            continue;  // nothing to know it by again
        }
        const auto found = FindConfig(configs, *record);
        // The reference holds only for this pass, as a later emplace_back may move the entries.
        DeviceConfig &config = found == configs.end() ? configs.emplace_back() : *found;
        config.deviceId = record->serialNumber;
        config.merge = record->merge;
        for (size_t i = 0; i < config.ports.size(); ++i) {
            const DevicePort &port = record->ports[i];
            config.ports[i] = {port.mode, port.universe, port.channelCount, port.saUniverse};
        }
    }
}

void ApplyPortSettings(CDeviceRecord &record, const std::vector<DeviceConfig> &configs, int universeCount) {
    const auto found = FindConfig(configs, record);
    if (found == configs.end()) {
        return;
    }
    const DeviceConfig &config = *found;
    // With 4 universes 0 to 3 pass; a stored 4 or -1 leaves the port with the universe it has.
    const auto isUniverse = [universeCount](int universe) { return universe >= 0 && universe < universeCount; };
    for (size_t i = 0; i < PortCount(record); ++i) {
        const DeviceConfig::Port &stored = config.ports[i];
        DevicePort &port = record.ports[i];
        // A stored kPortOff doesn't switch the port off: it keeps the mode it has.
        if (stored.mode != kPortOff) {
            port.mode = stored.mode;
        }
        if (isUniverse(stored.universe)) {
            port.universe = stored.universe;
        }
        port.channelCount = std::clamp(stored.channels, 0, kUniverseChannels);
        if (isUniverse(stored.altUniverse)) {
            port.saUniverse = stored.altUniverse;
        }
    }
    // Has to follow the loop, as it judges the modes that are in force after it. It only ever
    // switches merging on; a stored false leaves the record as it is.
    if (config.merge && record.ports[0].mode == kPortOutput && record.ports[1].mode == kPortInput) {
        record.merge = true;
    }
}

void KeepChosenDevices(CDeviceManager &devices, const QList<DeviceRef> &records, std::vector<NamedSwitch> &choices,
                       const std::function<bool(int)> &isKept) {
    for (int i = records.size() - 1; i >= 0; i--) {
        // An interface that was taken and isn't kept is still closed below, but its earlier choice
        // stays as it was. If it is kept, that is noted like any other choice.
        const bool isUntouched = records[i]->wasTaken && !isKept(i);  // that was no choice of the user
        if (!records[i]->serialText.isEmpty() && !isUntouched) {
            Switch(choices, records[i]->serialText, isKept(i));
        }
        if (!isKept(i)) {
            devices.CloseDevice(records[i]);
        }
    }
}

bool HasInputPort(const CDeviceManager &devices) {
    // Held in a variable, so that both iterators below belong to the same list.
    const QList<DeviceRef> records = devices.OpenList();
    return std::any_of(records.begin(), records.end(), [](const DeviceRef &record) {
        return std::any_of(record->ports.begin(), record->ports.begin() + PortCount(*record),
                           [](const DevicePort &port) { return port.mode == kPortInput; });
    });
}
