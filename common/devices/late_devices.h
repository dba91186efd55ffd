#pragma once

#include <QTimer>

#include "common/devices/device_manager.h"
#include "common/files/settings_records.h"

/// Brings interfaces on the network that the start couldn't find, without being asked: the computer had no address yet,
/// or they had no power. Only those that the user has chosen before are opened.
class CLateDevices : public QObject {
    Q_OBJECT

public:
    /// In the program's settings.
    struct Memory {
        const QString &address;  ///< of the computer, through which interfaces are reached
        const std::vector<NamedSwitch> &chosen;
        const std::vector<DeviceConfig> &configs;
    };
    CLateDevices(CDeviceManager &devices, const Memory &memory);

    void Start(int universeCount);
    void Stop() { timer.stop(); }

    QStringList places;  ///< addresses that are asked in place of a call to all
    int lookMs = 5000;

signals:
    /// It has its universes and knows what its ports do, but gets no levels before the output was started.
    void found(const DeviceRef &record);

private:
    void Look();
    bool IsNetworkThere();
    void OnFound(const DeviceRef &record);

    CDeviceManager &devices;
    const Memory memory;
    int universeCount = 0;
    bool wasAway = false;  ///< the address
    QTimer timer;
};
