#pragma once

#include <QTime>
#include <vector>

class CFocusSpinBox;
class QSpinBox;

// What the editors of durations and of clock times share: a row of number fields, one for each unit.

enum class TimeUnit { Hours, Minutes, Seconds, Milliseconds };

/// Fields count from 0 to their maximum and begin again behind it.
struct TimeField {
    TimeUnit unit;
    int maximum;
    int step = 1;
};

/// From the largest unit to the smallest.
using TimeFields = std::vector<TimeField>;

constexpr int kFrameMs = 40;  ///< the desk's times are multiples of it

constexpr TimeField kHourField{TimeUnit::Hours, 23};
constexpr TimeField kMinuteField{TimeUnit::Minutes, 59};
constexpr TimeField kSecondField{TimeUnit::Seconds, 59};
constexpr TimeField kFrameField{TimeUnit::Milliseconds, 960, kFrameMs};

int UnitMs(TimeUnit unit);

/// Range, step, wrapping and suffix.
void SetUpTimeField(QSpinBox &box, const TimeField &field);

/// How the fields share a duration: what the fields before it didn't take falls to the next.
std::vector<int> SplitTime(int ms, const TimeFields &fields);

/// What the fields show together. Where more was typed into one than it holds, the larger ones take the rest; if they
/// can't, its old value counts.
int TimeIn(const TimeFields &fields, const std::vector<CFocusSpinBox *> &boxes);

/// Steps one field up or down. Where it begins again at its other end, the next larger unit steps too, if it is there.
void StepTimeField(const TimeFields &fields, const std::vector<CFocusSpinBox *> &boxes, size_t index, bool up);

/// Gives the keyboard to the field before or after the one that has it. False at the ends, and when they are being
/// hidden.
bool GoToNextField(const std::vector<CFocusSpinBox *> &boxes, bool forward);
