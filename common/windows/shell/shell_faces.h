#pragma once

class CTriggerSet;
class QWidget;
struct TriggerFollowers;

// What the windows of desk and mapper alike ask of their main window. As they stand they allow everything and do
// nothing.

class UserLock {
public:
    virtual ~UserLock() = default;
    /// Whether the action may go on. Asks for the password when the feature is locked; the caller says nothing more.
    virtual bool CheckLock(int feature);
    /// Whether CheckLock would ask.
    virtual bool IsLocked(int feature) const;
};

class TriggerEditing {
public:
    virtual ~TriggerEditing() = default;
    /// Lets the user edit the triggers of a control. False when he cancelled.
    virtual bool EditTrigger(CTriggerSet &set, QWidget *parent);
    /// For a press on a control: the same if Alt is held. True when the press is used up by that, also when the user
    /// may not edit triggers.
    virtual bool EditTriggerOnAlt(CTriggerSet &set);
    /// Whether the last dialog that EditTriggerOnAlt opened was accepted.
    virtual bool TriggerEditAccepted() const;
    /// The further channels that the user named in the last dialog.
    virtual TriggerFollowers Followers() const;
};

/// What a control sends back, so that the lamps and faders of a controller follow the program.
class TriggerOutput {
public:
    virtual ~TriggerOutput() = default;
    virtual void SendTriggerOutput(const CTriggerSet &set, bool on);
    /// For what only happens and has no state: the lamp goes out again by itself.
    virtual void SendTriggerFlash(const CTriggerSet &set);
    virtual void SendTriggerValue(const CTriggerSet &set, int value, int minimum, int maximum);
};
