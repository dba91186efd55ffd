/*
 * Shows a duration as a row of number fields with a plus and a minus button, and keeps it within a
 * range. No time is stored: GetTime adds up what the boxes hold, and SetTime spreads a time over
 * them. Edits arrive in OnFinished and button presses in Step; both read the time, hold it to the
 * range, write back what differs and emit timeChanged. While the code itself changes the boxes,
 * the flag updating keeps OnFinished from taking that for an edit.
 */
#include "common/widgets/times/duration_edit.h"

#include <QHBoxLayout>
#include <QPushButton>

#include "common/widgets/theme_icon.h"
#include "common/widgets/times/focus_spin_box.h"

namespace {

constexpr int kHourMs = 3600000;

struct SizeRow {
    int fieldWidth;  ///< 0: as wide as the layout wants
    int fieldHeight;
    QFont font;
    int button;
};

SizeRow GetSize(TimeEditSize size) {
    if (size == TimeEditSize::Large) {
        return {64, 34, QFont(QStringLiteral("Arial"), 18, QFont::Bold), 32};
    }
    // What fits into the frame of so low a field.
    QFont small;
    small.setPixelSize(11);
    return {0, 18, small, size == TimeEditSize::Compact ? 16 : 24};
}

}  // namespace

// The list must hold at least one field, largest unit first: its front decides the first maximum,
// 24 hours or 1 hour.
CDurationEdit::CDurationEdit(const TimeFields &fields, TimeEditSize size, QWidget *parent)
    : QWidget(parent), fields(fields), maximum(fields.front().unit == TimeUnit::Hours ? 24 * kHourMs : kHourMs) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    for (const TimeField &field : fields) {
        AddField(field, size);
    }
    AddButton(true, size);
    AddButton(false, size);
    setFocusProxy(boxes.front());
    SelectField(TimeUnit::Seconds);
}

CDurationEdit::~CDurationEdit() {
    // A field that has the keyboard would report the end of its edit.
    for (CFocusSpinBox *box : boxes) {
        // The boxes are children, deleted by the base class when the members used in these slots
        // are already gone.
        box->disconnect(this);
    }
}

void CDurationEdit::AddField(const TimeField &field, TimeEditSize size) {
    const SizeRow look = GetSize(size);
    // Taken before the box is appended, so the same index finds the field and its box in both
    // lists.
    const size_t index = boxes.size();
    auto *box = new CFocusSpinBox(this);
    SetUpTimeField(*box, field);
    box->setButtonSymbols(QAbstractSpinBox::NoButtons);
    box->setFixedHeight(look.fieldHeight);
    box->setFont(look.font);
    if (look.fieldWidth > 0) {
        box->setFixedWidth(look.fieldWidth);
        box->setAlignment(Qt::AlignCenter);
    }
    connect(box, &QSpinBox::editingFinished, this, [this, index] { OnFinished(index); });
    connect(box, &CFocusSpinBox::focusChanged, this, [this, index] { OnFocusChanged(index); });
    boxes.push_back(box);
    layout()->addWidget(box);
}

void CDurationEdit::AddButton(bool up, TimeEditSize size) {
    const SizeRow look = GetSize(size);
    auto *button = new QPushButton(this);
    ShowIcon(button, up ? Pic::Plus : Pic::Minus, {look.button, look.button});
    button->setFixedSize(look.button, look.button);
    button->setFlat(true);
    button->setFocusPolicy(Qt::NoFocus);  // or the space bar would step on, instead of playing the show
    // In a dialog, Return in a field would press the first button that offers itself.
    button->setAutoDefault(false);
    connect(button, &QPushButton::pressed, this, [this, up] { Step(up); });
    layout()->addWidget(button);
}

int CDurationEdit::GetTime() const {
    return TimeIn(fields, boxes);
}

void CDurationEdit::SetTime(int ms) {
    updating = true;
    const std::vector<int> values = SplitTime(ms, fields);
    for (CFocusSpinBox *box : boxes) {
        // TimeIn prefers an excess to the box's value, so one left here would hide the new time.
        box->ForgetExcess();
    }
    for (size_t i = 0; i < fields.size(); ++i) {
        boxes[i]->setValue(values[i]);
    }
    updating = false;
}

void CDurationEdit::SetRange(int min, int max) {
    minimum = min;
    maximum = max;
    if (fields.size() == 1) {
        const int unit = UnitMs(fields.front().unit);
        // A single box can keep the limits itself, in its unit and rounded down: 0 to 60000 ms
        // become 0 to 60 seconds. With several fields only their sum can be checked, after an edit
        // or step.
        boxes.front()->setRange(min / unit, max / unit);
    }
}

void CDurationEdit::SelectField(TimeUnit unit) {
    for (size_t i = 0; i < fields.size(); ++i) {
        if (fields[i].unit == unit) {
            selected = i;
        }
    }
    // A single field needs no mark.
    for (size_t i = 0; i < fields.size() && fields.size() > 1; ++i) {
        boxes[i]->SetHighlighted(i == selected);
    }
}

void CDurationEdit::OnFocusChanged(size_t index) {
    // Only a click chooses a field: who walks through them with the Tab key keeps the one that the buttons step.
    if (fields.size() == 1 || !boxes[index]->underMouse()) {
        return;
    }
    // Ends selections left in other fields; the mouse release then selects the number that was
    // clicked.
    Deselect();
    SelectField(fields[index].unit);
}

void CDurationEdit::OnFinished(size_t index) {
    if (updating) {
        return;
    }
    CFocusSpinBox &box = *boxes[index];
    if (box.Excess() > 0) {
        // Spreads the excess or takes it back: 90 typed as seconds beside 2 minutes makes 210000
        // ms, shown as 3 and 30.
        SetTime(GetTime());
    }
    // Integer division rounds down to a whole step: 50 in a field with step 40 becomes 40.
    box.setValue(box.value() / fields[index].step * fields[index].step);
    const int now = GetTime();
    const int ms = now < minimum ? minimum : qMin(now, maximum);
    if (ms != now) {
        SetTime(ms);
    }
    // Also sent when the edit ended without a change.
    emit timeChanged(ms);
}

void CDurationEdit::Step(bool up) {
    SetTime(GetTime());  // with what is being typed
    updating = true;
    const int before = GetTime();
    StepTimeField(fields, boxes, selected, up);
    updating = false;
    int now = GetTime();
    // A step up that gives a smaller time has run over the end of the largest field: 24 hours,
    // stepped up, would be 0. The time before the step is then restored.
    const bool wrapped = up ? now < before : now > before;
    // With a maximum of 10000, a step from 9960 by one second gives 10960 and ends at 10000.
    const int limit = up ? qMin(now, maximum) : qMax(now, minimum);
    if (wrapped || limit != now) {
        now = wrapped ? before : limit;
        SetTime(now);
    }
    // StepTimeField leaves the number selected in the box that has the keyboard.
    Deselect();
    emit timeChanged(now);
}

void CDurationEdit::Deselect() {
    for (CFocusSpinBox *box : boxes) {
        box->Deselect();
    }
}
