/*
 * Edits a time through a row of spin boxes, one for each field, with optional minus and plus
 * buttons. Typing, steps and program calls all change the boxes, whose valueChanged leads to
 * OnChanged and timeChanged. The flag isEntering remembers that a change hasn't yet been followed
 * by timeEntered, which waits while the user types or moves between fields. Over a table cell,
 * EditCell adds a second ending: LeaveCell reports once whether to keep the time.
 */
#include "common/widgets/times/clock_edit.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QPushButton>
#include <algorithm>

#include "common/widgets/theme_icon.h"
#include "common/widgets/times/focus_spin_box.h"

namespace {

constexpr int kMinimumFieldWidth = 50;

}  // namespace

CClockEdit::CClockEdit(const TimeFields &fields, const ClockLook &look, QWidget *parent)
    : QWidget(parent), fields(fields), buttons(look.buttons) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    for (size_t i = 0; i < fields.size(); ++i) {
        AddField(i, look);
    }
    // Needs at least one field.
    setFocusProxy(boxes.front());
    if (look.height > 0) {
        setFixedHeight(look.height);
    }
}

CClockEdit::~CClockEdit() {
    // A field that has the keyboard would report the end of its edit.
    for (CFocusSpinBox *box : boxes) {
        box->disconnect(this);
    }
}

void CClockEdit::AddField(size_t index, const ClockLook &look) {
    const TimeField &field = fields[index];
    auto *box = new CFocusSpinBox(this);
    SetUpTimeField(*box, field);
    box->setFont(look.font);
    auto *row = static_cast<QHBoxLayout *>(layout());
    if (look.gap > 0 && index > 0) {
        row->addSpacing(look.gap);
    }
    if (look.buttons == ClockLook::Around) {
        row->addWidget(NewButton(index, false, look));
    }
    row->addWidget(box);
    if (look.buttons == ClockLook::After) {
        row->addWidget(NewButton(index, false, look));
    }
    if (look.buttons != ClockLook::Arrows) {
        row->addWidget(NewButton(index, true, look));
        box->setAlignment(Qt::AlignCenter);
        box->setButtonSymbols(QAbstractSpinBox::NoButtons);
        box->setMinimumWidth(kMinimumFieldWidth);
        box->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    }
    boxes.push_back(box);

    connect(box, qOverload<int>(&QSpinBox::valueChanged), this, &CClockEdit::OnChanged);
    if (look.buttons == ClockLook::Arrows && field.step > 1) {
        // With a step of 40, for instance, 1070 ms is reported as 1040.
        roundedTo = field.step;
    }
    connect(box, &QSpinBox::editingFinished, this, [this, index] { OnFinished(index); });
}

QPushButton *CClockEdit::NewButton(size_t index, bool up, const ClockLook &look) {
    auto *button = new QPushButton(this);
    const QSize iconSize(look.iconSize, look.iconSize);
    const QPixmap &picture = up ? look.plus : look.minus;
    if (picture.isNull()) {
        ShowIcon(button, up ? Pic::Plus : Pic::Minus, iconSize);
    } else {
        button->setIcon(picture);
        button->setIconSize(iconSize);
    }
    button->setFixedSize(look.buttonSize, look.buttonSize);
    button->setFlat(true);
    button->setAutoDefault(false);
    // A press must not take the keyboard from a field, which would end its edit.
    button->setFocusPolicy(Qt::NoFocus);
    connect(button, &QPushButton::pressed, this, [this, index, up] { StepTimeField(fields, boxes, index, up); });
    return button;
}

void CClockEdit::OnChanged() {
    emit timeChanged(QTime::fromMSecsSinceStartOfDay(GetMSecs() / roundedTo * roundedTo));
    // Set before the test, as TellEntered does nothing without it. A step is complete at once;
    // typing waits for OnFinished.
    isEntering = true;
    if (std::none_of(boxes.begin(), boxes.end(), [](const auto *box) { return box->IsTyping(); })) {
        TellEntered();
    }
}

void CClockEdit::OnFinished(size_t index) {
    if (boxes[index]->Excess() > 0) {
        // Splits the total over the fields again, which also clears the excess.
        SetMSecs(GetMSecs());
    }
    if (fields[index].unit == TimeUnit::Milliseconds) {
        boxes[index]->setValue(boxes[index]->value() / roundedTo * roundedTo);
    }
    const QWidget *now = QApplication::focusWidget();
    // After Return the keyboard is still in this same box, which counts as finished; only a move
    // to another field puts off the signal.
    const bool isInNextField = now != boxes[index] && std::find(boxes.begin(), boxes.end(), now) != boxes.end();
    if (!isInNextField) {
        TellEntered();
    }
}

void CClockEdit::TellEntered() {
    // Cleared before the signal, so an edit that ends without a change tells nothing.
    if (std::exchange(isEntering, false)) {
        emit timeEntered();
    }
}

int CClockEdit::GetMSecs() const {
    return TimeIn(fields, boxes);
}

QTime CClockEdit::GetTime() const {
    return QTime::fromMSecsSinceStartOfDay(GetMSecs());
}

void CClockEdit::SetTime(const QTime &time) {
    if (buttons != ClockLook::Arrows) {
        SetMSecs(time.msecsSinceStartOfDay());
        return;
    }
    for (CFocusSpinBox *box : boxes) {
        box->ForgetExcess();
    }
    // Read by the number of the field's unit, so the order here must be that of TimeUnit.
    const int parts[] = {time.hour(), time.minute(), time.second(), time.msec()};
    for (size_t i = 0; i < fields.size(); ++i) {
        boxes[i]->setValue(parts[int(fields[i].unit)]);
    }
}

void CClockEdit::SetMSecs(int ms) {
    const std::vector<int> values = SplitTime(ms, fields);
    // All are cleared before the first setValue, because each change makes OnChanged read the
    // whole time from all boxes. Slots see the steps between: from 01:59 to 02:00, in minutes and
    // seconds, they get 02:59 first.
    for (CFocusSpinBox *box : boxes) {
        box->ForgetExcess();
    }
    for (size_t i = 0; i < fields.size(); ++i) {
        boxes[i]->setValue(values[i]);
    }
}

// Over a cell

void CClockEdit::EditCell() {
    isInCell = true;
    for (size_t i = 0; i < fields.size(); ++i) {
        if (fields[i].unit == TimeUnit::Seconds) {
            setFocusProxy(boxes[i]);
        }
    }
    connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *, const QWidget *now) {
        // Null means that no widget of the program has the keyboard, as when the user goes to
        // another window; the edit then stays open.
        if (now && !isAncestorOf(now)) {
            LeaveCell(true);
        }
    });
}

void CClockEdit::LeaveCell(bool keep) {
    // Closing the editor can move the keyboard and so call this again; the flag is cleared first
    // to keep the signal single.
    if (std::exchange(isInCell, false)) {
        emit cellLeft(keep);
    }
}

void CClockEdit::keyPressEvent(QKeyEvent *event) {
    const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isInCell && (isReturn || event->key() == Qt::Key_Escape)) {
        // The base class would ignore the key and let it travel on to the table.
        LeaveCell(isReturn);
    } else {
        QWidget::keyPressEvent(event);
    }
}
