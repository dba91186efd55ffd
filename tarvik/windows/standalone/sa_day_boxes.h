#pragma once

#include <vector>

#include "common/windows/triggers/calendar_days.h"

class QCheckBox;
class QComboBox;
class QPushButton;

/// The days on which a stand-alone scene repeats, as rows of check boxes.
class CSaDayBoxes : public CCalendarDays {
public:
    CSaDayBoxes();

    void ShowDays(const CalendarTimes *times) override;

private:
    std::vector<QCheckBox *> months, weekDays;
    QComboBox *const firstDay, *const lastDay;
    QPushButton *const nextMonthWarning;
};
