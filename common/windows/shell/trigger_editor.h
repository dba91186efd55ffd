#pragma once

#include <QVector>
#include <functional>
#include <memory>

#include "common/triggers/trigger_event.h"
#include "common/triggers/trigger_followers.h"
#include "common/windows/shell/shell_faces.h"

struct TriggerSurroundings;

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

/// The real one.
std::unique_ptr<TriggerDialog> NewTriggerDialog(CTriggerSet &set, const TriggerSurroundings &surroundings,
                                                QWidget *parent);

/// Runs the trigger dialog for every control that has triggers. Each program says what follows from a change.
class CTriggerEditor : public TriggerEditing {
public:
    explicit CTriggerEditor(QWidget &window) : window(window) {}

    /// Without it no control's triggers can be edited.
    std::function<std::unique_ptr<TriggerDialog>(CTriggerSet &set, QWidget *parent)> makeDialog;

    bool EditTrigger(CTriggerSet &set, QWidget *parent) override;
    bool EditTriggerOnAlt(CTriggerSet &set) override;
    bool TriggerEditAccepted() const override { return wasAccepted; }
    TriggerFollowers Followers() const override { return followers; }

    /// The dialog that is open, null for none.
    TriggerDialog *Dialog() const { return dialog.get(); }

protected:
    /// Whether a press with Alt may open the dialog; asks for the password where there is one.
    virtual bool MayEditOnAlt() { return true; }
    /// Of the program's commands. Nothing may share a trigger with one of them, which would run it each time.
    virtual QVector<CTriggerSet *> CommandSets() const = 0;
    /// Of what the user plays.
    virtual QVector<CTriggerSet *> ControlSets() const = 0;
    virtual void OnTriggersChanged() = 0;

private:
    bool Run(CTriggerSet &set, QWidget *parent);

    QWidget &window;
    std::unique_ptr<TriggerDialog> dialog;
    TriggerFollowers followers;
    bool wasAccepted = false;
};
