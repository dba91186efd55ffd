/*
 * Translates between milliseconds and a row of fields, and moves steps and the keyboard along that
 * row. Fields and boxes are parallel lists, largest unit first. SplitTime hands the remainder down
 * from field to field; TimeIn adds the fields up and splits the sum again to see whether they can
 * hold it. StepTimeField walks the other way, towards index 0.
 */
#include "common/widgets/times/time_fields.h"

#include <algorithm>
#include <limits>

#include "common/widgets/times/focus_spin_box.h"

int UnitMs(TimeUnit unit) {
    // In the order of TimeUnit, whose values are the index, as for the suffixes below.
    constexpr int kMs[] = {3600000, 60000, 1000, 1};
    return kMs[int(unit)];
}

void SetUpTimeField(QSpinBox &box, const TimeField &field) {
    static const char *const kSuffixes[] = {" h", " m", " s", ""};
    box.setRange(0, field.maximum);
    box.setSingleStep(field.step);
    // StepTimeField knows a carry by the box arriving at its other end.
    box.setWrapping(true);
    box.setSuffix(QString::fromLatin1(kSuffixes[int(field.unit)]));
}

std::vector<int> SplitTime(int ms, const TimeFields &fields) {
    std::vector<int> values;
    for (const TimeField &field : fields) {
        // Whole seconds never show as milliseconds.
        const int rest = field.unit == TimeUnit::Milliseconds ? ms % 1000 : ms;
        // A field begins again behind its maximum: the end of a second would show as its start.
        values.push_back(std::min(rest / UnitMs(field.unit), field.maximum));
        ms = rest % UnitMs(field.unit);
    }
    return values;
}

int TimeIn(const TimeFields &fields, const std::vector<CFocusSpinBox *> &boxes) {
    // Wider than int, since 9999 typed as hours would overflow it.
    qint64 typed = 0;
    int before = 0;
    for (size_t i = 0; i < fields.size(); ++i) {
        const int unit = UnitMs(fields[i].unit);
        // Rounded down to the step: 1010 typed as milliseconds counts as 1000 and so becomes one
        // second.
        const int excess = boxes[i]->Excess() / fields[i].step * fields[i].step;
        typed += qint64(excess > 0 ? excess : boxes[i]->value()) * unit;
        before += (excess > 0 ? boxes[i]->ValueBefore() : boxes[i]->value()) * unit;
    }
    if (typed > std::numeric_limits<int>::max()) {
        return before;
    }
    qint64 shown = 0;
    const std::vector<int> values = SplitTime(int(typed), fields);
    for (size_t i = 0; i < fields.size(); ++i) {
        shown += qint64(values[i]) * UnitMs(fields[i].unit);
    }
    // With 59 minutes as the largest field, 90 typed as seconds makes 3630000 ms, but the fields
    // can show only 3570000, so the old value counts.
    return shown == typed ? int(typed) : before;
}

void StepTimeField(const TimeFields &fields, const std::vector<CFocusSpinBox *> &boxes, size_t index, bool up) {
    for (;; --index) {
        CFocusSpinBox &box = *boxes[index];
        up ? box.stepUp() : box.stepDown();
        if (!box.hasFocus()) {
            box.Deselect();  // each step selects the number, for somebody who types
        }
        const bool wrapped = box.value() == (up ? box.minimum() : box.maximum());
        // Neighbouring units differ by 1 in the enum, so seconds never carry into hours directly.
        // The test for 0 also ends the loop before the index can run below it.
        if (!wrapped || index == 0 || int(fields[index - 1].unit) != int(fields[index].unit) - 1) {
            return;
        }
    }
}

bool GoToNextField(const std::vector<CFocusSpinBox *> &boxes, bool forward) {
    const auto current = std::find_if(boxes.begin(), boxes.end(), [](const auto *box) { return box->hasFocus(); });
    // The test for the end comes first, as the others need a box; an empty row stops there too.
    if (current == boxes.end() || current == (forward ? boxes.end() - 1 : boxes.begin()) || !(*current)->isVisible()) {
        return false;
    }
    (*(forward ? current + 1 : current - 1))->setFocus(forward ? Qt::TabFocusReason : Qt::BacktabFocusReason);
    return true;
}
