#pragma once

#include "common/windows/devices/wizard_frame.h"

class CDeviceManager;
class CDeviceScan;
class CMidiInManager;
class CMidiOutManager;
class CWizardDevicesWnd;

/// The desk's start wizard. What it leaves behind are the open interfaces, the settings and the language.
class CWizardDlg : public CWizardFrame {
    Q_OBJECT

public:
    /// The kind says how interfaces are opened; the desk's is 2.
    CWizardDlg(int kind, CDeviceManager &devices, CMidiInManager &midiIn, CMidiOutManager &midiOut, QWidget *parent);

    bool InterfacesOpened() const;  ///< the search found some
    CDeviceScan &Scan();

protected:
    void Search() override;
    void ForgetDevices() override;
    void FillDevicesPage() override;
    void TakeDevices() override;
    void OpenManual() override;

private:
    CWizardDevicesWnd *devicesPage;
};
