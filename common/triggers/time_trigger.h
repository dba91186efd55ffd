#pragma once

#include "common/base/not_copied.h"
#include "common/triggers/calendar_times.h"

/// The calendar trigger of a button, which the program itself watches.
class CTimeTrigger : public CalendarTimes {
public:
    enum Action : int { Nothing, Start, Release };

    /// What the button has to do. To be asked once in every minute, since a minute fires as often as it is asked for.
    Action Check(const QDate &date, const QTime &time);

    // The trigger is a child "VNTrigger" of the file's current element, which is the same afterwards.

    /// Without such a child, the trigger stays as it is.
    void Load(CVNFile &file);
    void Save(CVNFile &file) const;

private:
    /// A repeating trigger has started, and may be released.
    NotCopied<bool> fired;
};
