#pragma once

#include "common/windows/devices/wizard_devices_page.h"

class CInterfaceCombo;

/// The mapper's page of interfaces: with the network interface for Art-Net, and a line on the firmware of those that
/// are ticked.
class CWizardDevicesWnd : public CWizardDevicesPage {
public:
    CWizardDevicesWnd(const WizardSettings &wizard, CDeviceManager &devices, CMidiInManager &midiIn,
                      CMidiOutManager &midiOut);

    void FillNetworkCombos() override;

protected:
    void CompletePlan(DeviceSearchPlan &plan) override;
    void NetworkTried(bool hasFailed) override;
    void AfterScan() override;
    void UpdateSoftware() override;

private:
    void RefreshStatus();

    CInterfaceCombo *artNetInterface;
    QLabel *status;
    QGroupBox *statusBox;
};
