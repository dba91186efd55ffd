#pragma once

#include "common/windows/devices/wizard_frame.h"

class CDeviceManager;
class CMidiInManager;
class CMidiOutManager;

/// The mapper's start wizard. What it leaves behind are the open interfaces, the settings, the language and the project
/// to open.
class CWizardDlg : public CWizardFrame {
public:
    CWizardDlg(CDeviceManager &devices, CMidiInManager &midiIn, CMidiOutManager &midiOut, QWidget *parent);

protected:
    void OpenManual() override;
};
