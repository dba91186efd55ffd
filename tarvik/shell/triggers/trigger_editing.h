#pragma once

#include <functional>
#include <memory>

#include "common/triggers/trigger_followers.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/trigger_event.h"

/// The dialog in which the user gives a control its triggers.
class TriggerDialog {
public:
    virtual ~TriggerDialog() = default;
    /// True when the user accepted; the set then holds what he chose.
    virtual bool Run() = 0;
    /// What comes in while it runs may be the trigger that he wants.
    virtual void Learn(const TriggerEvent &event) = 0;
    virtual TriggerFollowers Followers() const { return {}; }
};

/// Runs the trigger dialog for every control that has triggers.
class CTriggerEditing : public TriggerEditing {
public:
    explicit CTriggerEditing(QWidget &window) : window(window) {}

    /// Without it no control's triggers can be edited.
    std::function<std::unique_ptr<TriggerDialog>(CTriggerSet &set, QWidget *parent)> makeDialog;

    bool EditTrigger(CTriggerSet &set, QWidget *parent) override;
    bool EditTriggerOnAlt(CTriggerSet &set) override;
    bool TriggerEditAccepted() const override;
    TriggerFollowers Followers() const override { return followers; }

    /// The dialog that is open, null for none.
    TriggerDialog *Dialog() const { return dialog.get(); }

private:
    bool Run(CTriggerSet &set, QWidget *parent);
    void TellTriggersChanged();

    QWidget &window;
    std::unique_ptr<TriggerDialog> dialog;
    TriggerFollowers followers;
};
