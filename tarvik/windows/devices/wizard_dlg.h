#pragma once

#include "common/windows/devices/wizard_frame.h"

class CDeviceManager;
class CMidiInManager;
class CMidiOutManager;

/// The desk's start wizard. What it leaves behind are the open interfaces, the settings and the language.
class CWizardDlg : public CWizardFrame {
    Q_OBJECT

public:
    /// The kind says how interfaces are opened; the desk's is 2.
    CWizardDlg(int kind, CDeviceManager &devices, CMidiInManager &midiIn, CMidiOutManager &midiOut, QWidget *parent);

protected:
    void OpenManual() override;
};
