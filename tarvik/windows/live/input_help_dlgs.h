#pragma once

#include "tarvik/widgets/panels/help_dlg.h"

/// How to choose MIDI ports.
class CMidiHelpDlg : public CHelpDlg {
    Q_OBJECT

public:
    explicit CMidiHelpDlg(QWidget *parent = nullptr);
};

/// How to make the computer's own sound the input of the beat clock, step by step.
class CSoundHelpDlg : public CHelpDlg {
    Q_OBJECT

public:
    explicit CSoundHelpDlg(QWidget *parent = nullptr);

protected:
    void ShowPage() override;
};
