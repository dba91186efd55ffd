/*
 * Changes the times of a calendar trigger in place and repairs what a change upsets. The setters
 * that can move the start, the end or the repetition finish in KeepEndBehindStart, some of them by
 * way of SwitchRepeat. SwitchRepeat also remembers two ends, so that turning the repetition off
 * and on again doesn't lose its release time.
 */
#include "common/windows/triggers/calendar/calendar_editor.h"

#include <algorithm>
#include <tuple>

namespace {

constexpr int kMinute = 60;  // seconds

QTime KnownTime(const QTime &time) {
    return time.isValid() ? time : QTime(0, 0);
}

}  // namespace

CCalendarEditor::Mode CCalendarEditor::GetMode() const {
    if (!times.hasStart) {
        return Never;
    }
    return times.repeat ? Repeated : Once;
}

void CCalendarEditor::SetStart(bool on, const QDateTime &now) {
    times.hasStart = on;
    // A date from before is kept; a caller who wants to start now clears it first. Seconds are
    // dropped: 14:05:37 becomes 14:05.
    if (on && !times.startDate.isValid()) {
        times.startDate = now.date();
        times.startTime = QTime(now.time().hour(), now.time().minute());
    }
    KeepEndBehindStart();
}

void CCalendarEditor::SetEnd(bool on, const QDate &today) {
    times.hasEnd = on;
    if (!on || times.endDate.isValid()) {
        KeepEndBehindStart();
        return;
    }
    times.endDate = today;
    if (!times.repeat) {  // else it is the time of the daily release
        times.endTime = QTime(0, 0);
    }
    KeepEndBehindStart();
}

void CCalendarEditor::SetRepeat(bool on) {
    // Must come before the switch: a repetition without months would never be due.
    if (std::none_of(times.months.begin(), times.months.end(), [](bool chosen) { return chosen; })) {
        times.months.fill(true);
    }
    SwitchRepeat(on);
}

void CCalendarEditor::SetMonth(int month, bool on) {
    times.months[size_t(month)] = on;
    // Doesn't go through SetRepeat, which would choose all months again as soon as the last one is
    // cleared.
    SwitchRepeat(std::any_of(times.months.begin(), times.months.end(), [](bool chosen) { return chosen; }));
}

void CCalendarEditor::SwitchRepeat(bool on) {
    // Taken before anything changes, since KeepEndBehindStart may move the end once nothing
    // repeats.
    const End before = GetEnd();
    const bool wasOn = std::exchange(times.repeat, on);
    // The old end returns only if the user left the substitute alone. Start 22:00 and release
    // 06:00 on one date become an end at 22:01 when the repetition goes off; back on, 22:01 is
    // still there and 06:00 is restored.
    if (on && !wasOn && ofSingleStart.first.isValid() && before == ofSingleStart) {
        std::tie(times.endDate, times.endTime) = ofRepetition;
    }
    KeepEndBehindStart();
    if (wasOn && !on) {
        ofRepetition = before;
        ofSingleStart = GetEnd();
    }
}

void CCalendarEditor::SetReleaseTime(bool on) {
    times.releaseTime = on;
    times.endTime = KnownTime(times.endTime);
}

void CCalendarEditor::SetStartDate(const QDate &date) {
    times.startDate = date;
    KeepEndBehindStart();
}

void CCalendarEditor::SetEndDate(const QDate &date) {
    times.endDate = date;
    KeepEndBehindStart();
}

void CCalendarEditor::KeepEndBehindStart() {
    if (!times.hasStart || !times.hasEnd) {
        return;
    }
    times.endDate = std::max(times.startDate, times.endDate);
    // The end time of a repetition is its daily release, which may be earlier than the start, so
    // just the dates are put in order.
    if (times.repeat) {
        return;
    }
    times.endTime = KnownTime(times.endTime);
    if (times.endDate == times.startDate && times.endTime <= times.startTime) {
        // An end at or before the start moves to a minute after it: 10:00 gives 10:01. QTime wraps
        // at midnight, so 23:59 gives 00:00, which needs the next date.
        times.endTime = times.startTime.addSecs(kMinute);
        if (times.endTime.hour() == 0 && times.endTime.minute() == 0) {
            times.endDate = times.endDate.addDays(1);
        }
    }
}
