#pragma once

#include <optional>

#include "common/base/not_copied.h"
#include "common/triggers/calendar_times.h"

/// The calendar trigger of a button, which the program itself watches. What repeats releases only what it has started,
/// perhaps on the day after, also when that start was the last. What starts once is released in any case.
class CTimeTrigger : public CalendarTimes {
public:
    enum Action : int { Nothing, Start, Release };
    struct Change {
        Action action = Nothing;
        qint64 minute = 0;
        bool isAgain = false;  // it had started before the program was
    };

    /// The last thing that the button has to do of all that these minutes bring, both included. To be asked for each
    /// minute once.
    Change Follow(qint64 firstMinute, qint64 lastMinute);
    /// The same after a time in which nobody asked, as when the computer was off: what is between its start and its
    /// release starts, and what should have been released meanwhile is released. After the program's start nothing
    /// plays for sure, so what has been started starts again.
    Change Resume(qint64 minute, bool isFirst);

    // The trigger is a child "VNTrigger" of the file's current element, which is the same afterwards.

    /// Without such a child, the trigger stays as it is. What had begun by the last minute that was asked for counts as
    /// started.
    void Load(CVNFile &file);
    void Save(CVNFile &file) const;

private:
    struct Run {
        qint64 start, end;  // minutes
    };

    bool IsReleased() const { return endTime.isValid() && (repeat ? releaseTime : hasEnd); }
    bool StartsOn(const QDate &date) const;
    /// Of a run that starts on that day, if it repeats.
    Run RunOf(const QDate &date) const;
    Action ActionAt(qint64 minute) const;
    /// The last one that has begun. Of what repeats, one that began today or yesterday: it lasts a day at most.
    std::optional<Run> LastRun(qint64 minute) const;

    NotCopied<bool> isOn;            // it has started what it will release
    NotCopied<qint64> lastFollowed;  // minute, 0 for never; files keep it, as they keep what plays
};
