#pragma once

#include <QDateTime>

#include "common/triggers/calendar_times.h"

/// The rules by which calendar triggers are edited, for all windows that show one: what a choice brings with it, and
/// that the end stays behind the start. What isn't listed here is set in the times directly.
class CCalendarEditor {
public:
    enum Mode { Never, Once, Repeated };

    /// The times must outlive it.
    explicit CCalendarEditor(CalendarTimes &edited) : times(edited) {}

    Mode GetMode() const;

    /// Switched on, it starts when it did before it was switched off; the first time now.
    void SetStart(bool on, const QDateTime &now);
    void SetEnd(bool on, const QDate &today);
    /// The first time all months are chosen.
    void SetRepeat(bool on);
    /// Without any month nothing repeats.
    void SetMonth(int month, bool on);
    void SetReleaseTime(bool on);

    void SetStartDate(const QDate &date);
    void SetEndDate(const QDate &date);
    void SetStartTime(const QTime &time);
    void SetEndTime(const QTime &time);

private:
    void KeepEndBehindStart();

    CalendarTimes &times;
};
