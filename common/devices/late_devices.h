#pragma once

#include <QTimer>

#include "common/devices/device_card.h"
#include "common/devices/device_manager.h"

/// Brings interfaces that the start couldn't find, without being asked: the computer had no address yet, they had no
/// power, or are connected for the first time. Those that the user has switched off stay untouched, and so do those
/// that were there all the time: they are somebody else's.
class CLateDevices : public QObject {
    Q_OBJECT

public:
    /// In the program's settings.
    struct Memory {
        QString &address;  ///< of the computer, through which interfaces are reached
        LinkCard &card;    ///< that has it
        const std::vector<NamedSwitch> &chosen;
        const std::vector<DeviceConfig> &configs;
        std::vector<NamedSwitch> &inUse;  ///< now or last time; on for those on the network
    };
    CLateDevices(CDeviceManager &devices, const Memory &memory);

    struct Ways {
        bool usb, network;
    };
    void Start(int universeCount, const Ways &ways);
    void Stop() { timer.stop(); }
    /// The user knows what is missing, and does without it.
    void AcceptMissing();

    QStringList places;  ///< addresses that are asked in place of a call to all
    int lookMs = 5000;

signals:
    /// From time to time: the serial numbers of those in use that aren't there.
    void missing(Connection connection, const QStringList &serials);
    /// It has its universes and knows what its ports do, but gets no levels before the output was started.
    void found(const DeviceRef &record);

private:
    void Look();
    QStringList TellMissing();
    void OnFound(const DeviceRef &record);

    CDeviceManager &devices;
    const Memory memory;
    CDeviceCard card;
    int universeCount = 0;
    Ways ways{};
    QTimer timer;
};
