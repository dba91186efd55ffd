#pragma once

#include "tarvik/windows/main_wnd.h"

class CTriggerDlg;

/// Runs the trigger dialog for every control that has triggers.
class CTriggerEditing : public TriggerEditing {
public:
    explicit CTriggerEditing(QWidget &window) : window(window) {}

    bool EditTrigger(CTriggerSet &set, QWidget *parent) override;
    bool EditTriggerOnAlt(CTriggerSet &set) override;
    bool TriggerEditAccepted() const override;

    /// The dialog that is open, null for none.
    CTriggerDlg *Dialog() const { return dialog; }

private:
    bool Run(CTriggerSet &set, QWidget *parent);

    QWidget &window;
    CTriggerDlg *dialog = nullptr;
};
