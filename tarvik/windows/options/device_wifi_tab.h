#pragma once

#include "common/widgets/form.h"
#include "common/windows/options/devices/device_tab.h"

class CAddressFields;

/// Makes a wireless interface an access point, or lets it join a network. Such an interface can't be asked for these
/// settings, so the desk's own settings keep what was last entered.
class CDeviceWifiTab : public CDeviceTab {
public:
    explicit CDeviceWifiTab(const DeviceSetup &setup);

private:
    /// One way of working: its choice, the name of its network, and its password.
    struct Way {
        QRadioButton *choice;
        QLineEdit *name;
        QCheckBox *hasPassword;
        QLineEdit *password;
    };

    Way AddWay(QGridLayout *grid, int row, Text title, const QString &name);
    void ShowDevice() override;
    void EnableControls();
    void WriteAccessPoint();
    void WriteNetwork();

    Way accessPoint{};
    Way network{};
    QComboBox *securities;
    QComboBox *keyIndexes;
    CAddressFields *addresses;
};
