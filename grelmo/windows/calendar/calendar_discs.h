#pragma once

#include "common/windows/triggers/calendar/calendar_days.h"

class CSaDaySelector;
class CSaPieChartSelector;

/// The mapper's choice of days: a disc of months, the days of the month, and a disc of the week.
class CCalendarDiscs : public CCalendarDays {
public:
    /// Takes over help buttons, which stand beside the months and the week.
    explicit CCalendarDiscs(QWidget *monthsHelp = nullptr, QWidget *weekHelp = nullptr);

    void ShowDays(const CalendarTimes *times) override;

private:
    CSaPieChartSelector *months;
    CSaDaySelector *range;
    CSaPieChartSelector *weekDays;
};

CalendarLook MapperCalendarLook();
