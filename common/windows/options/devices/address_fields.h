#pragma once

#include "common/devices/device_config.h"
#include "common/devices/device_manager.h"
#include "common/widgets/form.h"

class CAddressEdit;

/// Edits how an interface gets its place in the network: by DHCP, or with fixed address, mask and gateway.
class CAddressFields : public QWidget {
public:
    CAddressFields();

    void ShowConfig(const DeviceNetworkConfig &config);
    /// Empty, and the user is told, when a field that counts holds no address, or another interface has this one.
    std::optional<DeviceNetworkConfig> CheckedConfig(const CDeviceManager &devices, const DeviceRef &owner);

private:
    void ShowAddresses();

    DeviceNetworkConfig shown;
    QCheckBox *dhcp;
    CAddressEdit *ip;
    CAddressEdit *mask;
    CAddressEdit *gateway;
};
