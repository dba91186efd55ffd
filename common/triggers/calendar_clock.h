#pragma once

#include <QDateTime>
#include <vector>

class CTimeTrigger;

/// Follows the calendar triggers from minute to minute, whatever is done to the computer and its clock. One that is set
/// forward leaves none out, and one that is set right by a little, or back to winter time, repeats none. Where nobody
/// has followed them for longer, or the clock told another time altogether, they resume.
class CCalendarClock {
public:
    struct Due {
        size_t trigger;  // its place among the given ones
        bool starts;     // else it is released
        bool isAgain;    // it had started before the program was
    };
    /// To be asked every second. Each trigger is due once at most: what has begun and ended meanwhile only ends.
    std::vector<Due> Look(const QDateTime &now, const std::vector<CTimeTrigger *> &triggers);

private:
    qint64 lastMinute = 0;  // by the clock on the wall
    qint64 lastSecond = 0;  // of real time
    bool hasLooked = false;
};
