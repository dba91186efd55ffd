#pragma once

#include <QWidget>
#include <array>
#include <functional>

#include "common/base/texts.h"

class CClockEdit;
struct CalendarTimes;

/// Where the user chooses the months and days on which a calendar trigger repeats. It keeps nothing: it tells what he
/// chose, and is shown what came of it.
class CCalendarDays : public QWidget {
public:
    static constexpr int kDaysOfMonth = 31;

    /// Null while nothing repeats.
    virtual void ShowDays(const CalendarTimes *times) = 0;

    // All count from 0, from January and from Monday.
    std::function<void(int month, bool on)> monthChosen;
    std::function<void(int day, bool on)> weekDayChosen;
    std::function<void(int day)> firstDayChosen, lastDayChosen;

protected:
    static QStringList MonthLetters();
    static QStringList WeekDayNames();
};

/// What stands beside the months, the range of days and the days of the week; null for nothing. The second one shows
/// only while the range goes on into the next month.
struct CalendarSigns {
    QWidget *months, *nextMonth, *weekDays;
};

/// With check boxes and lists.
CCalendarDays *NewCalendarChecks(const CalendarSigns &signs);
CCalendarDays *NewCalendarChecks();
CClockEdit *NewHourAndMinuteEdit();

/// The controls of a program's calendar tab.
struct CalendarLook {
    CCalendarDays *(*newDays)() = NewCalendarChecks;
    CClockEdit *(*newTimeEdit)() = NewHourAndMinuteEdit;
    Text dailyStart = Text::StartTime, dailyRelease = Text::ReleaseTime;
    bool hasSummary = true;
};
