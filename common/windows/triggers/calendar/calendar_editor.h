#pragma once

#include <QDateTime>
#include <utility>

#include "common/triggers/calendar_times.h"

/// The rules by which calendar triggers are edited, for all windows that show one: what a choice brings with it, and
/// that the end stays behind the start. What isn't listed here is set in the times directly.
class CCalendarEditor {
public:
    enum Mode { Never, Once, Repeated };

    /// The times must outlive it.
    explicit CCalendarEditor(CalendarTimes &edited) : times(edited) {}

    bool IsOf(const CalendarTimes &others) const { return &times == &others; }
    Mode GetMode() const;

    /// Switched on, it starts and ends when it did before it was switched off; the first time it starts now.
    void SetStart(bool on, const QDateTime &now);
    void SetEnd(bool on, const QDate &today);
    /// The first time all months are chosen.
    void SetRepeat(bool on);
    /// Without any month nothing repeats.
    void SetMonth(int month, bool on);
    void SetReleaseTime(bool on);

    void SetStartDate(const QDate &date);
    void SetEndDate(const QDate &date);

    /// After a time was entered: what is still being typed may lie anywhere.
    void KeepEndBehindStart();

private:
    using End = std::pair<QDate, QTime>;
    void SwitchRepeat(bool on);
    End GetEnd() const { return {times.endDate, times.endTime}; }

    CalendarTimes &times;
    // What repeats may be released on the next morning. A single start needs a later end then; that of the repetition
    // comes back with it.
    End ofRepetition, ofSingleStart;
};
