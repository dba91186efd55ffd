/*
 * Puts a spin box between two buttons and reports its number through valueChanged(). The box holds
 * what is being typed, and value the last number that was set or reported. Report() compares the
 * two and emits on a difference, so typing, leaving the field and button presses can all end in
 * it.
 */
#include "common/widgets/numbers/step_number.h"

#include <QHBoxLayout>
#include <QLineEdit>
#include <QPushButton>
#include <QSignalBlocker>

#include "common/widgets/numbers/number_box.h"
#include "common/widgets/theme_icon.h"

CStepNumberEdit::CStepNumberEdit(int minimum, int maximum, const StepNumberLook &look, bool reportOnLeave,
                                 QWidget *parent)
    : QWidget(parent), box(new CNumberBox(this)) {
    box->setRange(minimum, maximum);
    box->setWrapping(look.wraps);
    box->setFixedHeight(look.height);
    box->setAlignment(Qt::AlignCenter);
    box->setButtonSymbols(QAbstractSpinBox::NoButtons);
    if (look.font != QFont()) {
        box->setFont(look.font);
    }
    // A new box stands at 0 and setRange() moves it into the range: with 1 to 10, value starts at
    // 1.
    value = box->value();

    QWidget *plus = MakeButton(look, look.plus, Pic::Plus, 1);
    QWidget *minus = MakeButton(look, look.minus, Pic::Minus, -1);
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(look.spacing);
    layout->addWidget(look.plusAtLeft ? plus : minus);
    layout->addWidget(box, 1);
    layout->addWidget(look.plusAtLeft ? minus : plus);

    if (reportOnLeave) {
        connect(box, &QSpinBox::editingFinished, this, &CStepNumberEdit::Report);
    } else {
        // In this mode stepBy() already reports through here, and the Report() in the button's
        // handler then finds no difference.
        connect(box, QOverload<int>::of(&QSpinBox::valueChanged), this, &CStepNumberEdit::Report);
    }
}

QWidget *CStepNumberEdit::MakeButton(const StepNumberLook &look, const QPixmap &picture, Pic role, int step) {
    auto *button = new QPushButton(this);
    button->setObjectName(step > 0 ? "plus" : "minus");
    if (picture.isNull()) {
        ShowIcon(button, role, QSize(look.iconSize, look.iconSize));
    } else {
        button->setIcon(picture);
    }
    button->setFlat(true);
    // A press leaves the focus in the box, so it doesn't cause an editingFinished before the step.
    button->setFocusPolicy(Qt::NoFocus);
    button->setFixedSize(look.buttonSize, look.buttonSize);
    button->setIconSize(QSize(look.iconSize, look.iconSize));
    connect(button, &QPushButton::pressed, this, [this, step, always = look.buttonsAlwaysReport] {
        box->stepBy(step);
        if (!box->hasFocus()) {
            box->findChild<QLineEdit *>()->deselect();  // each step selects the number, for somebody who types
        }
        Report();
        // At the top of a range without wrapping, stepBy(1) changes nothing and Report() is
        // silent; the press is still told here.
        if (always) {
            emit valueChanged(value);
        }
    });
    return button;
}

void CStepNumberEdit::Report() {
    if (box->value() != value) {
        value = box->value();
        emit valueChanged(value);
    }
}

void CStepNumberEdit::SetRange(int minimum, int maximum) {
    box->setRange(minimum, maximum);
}

void CStepNumberEdit::SetValue(int newValue, bool notify) {
    if (notify) {
        box->setValue(newValue);
        // With reportOnLeave the box's valueChanged isn't connected, so the report has to be made
        // here.
        Report();
        return;
    }
    // Without the blocker the box's valueChanged could reach Report() while value is still the old
    // number, and a signal would go out.
    const QSignalBlocker quiet(box);
    box->setValue(newValue);
    value = newValue;
}
