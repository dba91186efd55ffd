#pragma once

#include <QDateTime>
#include <functional>
#include <vector>

#include "common/triggers/calendar_clock.h"

class CTriggerButtonData;

/// Plays the project's trigger buttons, whoever fires them, and watches their calendars. A button that was fired
/// flashes for a second.
class CTriggerButtonPlayer {
public:
    static constexpr int kFlashMs = 1000;

    /// Restart: by the calendar, and all that the button starts has come back with the project.
    enum class By { Press, Calendar, Restart };

    /// Plays or stops the entries of the button. An index outside the list does nothing.
    void ActivateTriggerButton(int index, bool start, By by = By::Press);
    bool IsFlashing(int index) const;

    /// Ends flashes, and looks at the calendars once in a second.
    void AdvanceTime(int elapsedMs);
    /// Fires what is due, once in each minute.
    void CheckCalendars(const QDateTime &now);
    /// The next look is like the first one: what has begun before it starts.
    void ResumeCalendars() { calendarClock = {}; }

    /// Before the button ends; null for all.
    void ForgetButton(const CTriggerButtonData *button);

private:
    static constexpr int kCalendarMs = 1000;

    struct Flash {
        const CTriggerButtonData *button;
        int remainingMs;
    };

    std::vector<Flash> flashes;
    int sinceCalendarMs = kCalendarMs;  // what is due already starts with the first tick
    CCalendarClock calendarClock;
};
