#pragma once

#include "grelmo/widgets/buttons/icon_buttons.h"

class CTimeTrigger;
class CTriggerSet;
class QHBoxLayout;
class QLineEdit;

// What the editors of scenes, selections, transitions and trigger buttons have in common.

/// The trigger dialog with its calendar. False when the user cancelled.
bool EditButtonTrigger(CTriggerSet &set, CTimeTrigger &calendar, QWidget *parent);
/// The same for a press on the button if Alt is held. True when the press is used up by that.
bool EditButtonTriggerOnAlt(CTriggerSet &set, CTimeTrigger &calendar);

/// Opens the trigger dialog when it is pressed. The set changes at once, whatever becomes of the editor around it.
class CTriggerButton : public CIconButton {
public:
    explicit CTriggerButton(CTriggerSet &set, CTimeTrigger *calendar = nullptr, QWidget *parent = nullptr);

    /// Neither is owned.
    void SetTriggerSet(CTriggerSet &newSet, CTimeTrigger *newCalendar = nullptr);

private:
    void EditTrigger();

    CTriggerSet *set;
    CTimeTrigger *calendar;
};

/// The first row of an editor: the button for the keyboard on the screen, the name, and further buttons.
QHBoxLayout *NewNameRow(QLineEdit *name, std::initializer_list<QWidget *> buttons);
