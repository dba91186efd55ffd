#pragma once

#include "common/widgets/numbers/step_number.h"
#include "common/widgets/times/clock_edit.h"

// The shared number and time editors in the mapper's sizes. Those of durations take a TimeEditSize: Small or Large.

/// A large number between a minus and a plus.
class CSpinButtonCtrl : public CStepNumberEdit {
public:
    CSpinButtonCtrl(int minimum, int maximum, bool reportOnLeave, QWidget *parent = nullptr);
    void SetValue(int value, bool notify = false) { CStepNumberEdit::SetValue(value, notify); }
};

/// A time whose every field has a minus and a plus.
class CCustomTimeEdit : public CClockEdit {
public:
    CCustomTimeEdit(const TimeFields &fields, bool fixedHeight, QWidget *parent = nullptr);
    explicit CCustomTimeEdit(bool fixedHeight, QWidget *parent = nullptr)
        : CCustomTimeEdit({kMinuteField, kSecondField, kFrameField}, fixedHeight, parent) {}
};
