#pragma once

#include "common/windows/options/devices/device_tab.h"

class CPortBox;
class CTimingBox;
class QLineEdit;

/// What the ports of an interface do, its firmware, and the timing of its DMX signal.
class CDeviceDmxTab : public CDeviceTab {
    Q_OBJECT

public:
    explicit CDeviceDmxTab(const DeviceSetup &setup);

signals:
    void firmwareWanted();

private:
    void ShowDevice() override;
    void UpdateDmxConfig();
    void UpdateSpeedConfig();

    CPortBox *ports;
    QLineEdit *version;
    QPushButton *firmwareButton;
    CTimingBox *timing;
};
