#pragma once

#include "common/windows/options/devices/device_tab.h"

class CAddressFields;
class CNodeBox;
class QLineEdit;

/// The settings of an interface that has an Ethernet socket, however it is reached: its address, its name, what it does
/// as a node. Each is written by its own button.
class CDeviceNetworkTab : public CDeviceTab {
public:
    explicit CDeviceNetworkTab(const DeviceSetup &setup);

private:
    void ShowDevice() override;
    void UpdateNetworkConfig();
    void UpdateDeviceName();
    void UpdateNodeConfig();

    CAddressFields *addresses;
    QLineEdit *name;
    CNodeBox *node;
};
