#pragma once

#include "common/windows/devices/wizard_devices_page.h"

class CInterfaceCombo;
class CUniverseCountCombo;

/// The desk's page of interfaces: with the number of universes, and the network interfaces for interfaces and Art-Net.
class CWizardDevicesWnd : public CWizardDevicesPage {
public:
    CWizardDevicesWnd(int openMode, const WizardSettings &wizard, CDeviceManager &devices, CMidiInManager &midiIn,
                      CMidiOutManager &midiOut);

    void FillNetworkCombos() override;
    void Apply() override;

protected:
    void CompletePlan(DeviceSearchPlan &plan) override;
    void NetworkTried(bool hasFailed) override;
    void AfterScan() override;
    void UpdateSoftware() override;

private:
    const int openMode;
    CUniverseCountCombo *universeCounts;
    CInterfaceCombo *devicesInterface, *artNetInterface;
};
