#pragma once

#include <QDateTime>
#include <functional>

/// Gives each minute to the calendar triggers once, whatever is done to the computer's clock. One that is set forward
/// leaves none out, and one that is set right by a little, or back to winter time, repeats none.
class CCalendarClock {
public:
    /// Those that have begun since the last call, in their order; at first the present one.
    void ForNewMinutes(const QDateTime &now, const std::function<void(const QDate &date, const QTime &time)> &check);

private:
    qint64 lastMinute = -1;  // by the clock on the wall
    qint64 lastSecond = 0;   // of real time
};
