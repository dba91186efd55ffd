/*
 * Gives two shared editors the mapper's sizes: each constructor fills in a look and hands it to
 * its base class.
 */
#include "grelmo/widgets/entries/number_entries.h"

namespace {

StepNumberLook SpinButtonLook() {
    StepNumberLook look;
    look.height = 34;
    look.buttonSize = look.iconSize = 32;
    look.spacing = 4;
    look.plusAtLeft = look.wraps = false;
    look.buttonsAlwaysReport = true;
    look.font = QFont(QStringLiteral("Arial"), 20, QFont::Bold);
    return look;
}

ClockLook TimeLook(bool fixedHeight) {
    ClockLook look;
    look.buttons = ClockLook::After;
    // The height follows the look's default buttonSize, so the two stay equal if that default
    // changes; without fixedHeight it is 0.
    look.height = fixedHeight ? look.buttonSize : 0;
    return look;
}

}  // namespace

CSpinButtonCtrl::CSpinButtonCtrl(int minimum, int maximum, bool reportOnLeave, QWidget *parent)
    : CStepNumberEdit(minimum, maximum, SpinButtonLook(), reportOnLeave, parent) {}

CCustomTimeEdit::CCustomTimeEdit(const TimeFields &fields, bool fixedHeight, QWidget *parent)
    : CClockEdit(fields, TimeLook(fixedHeight), parent) {}
