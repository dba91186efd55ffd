#pragma once

#include <vector>

#include "common/windows/standalone/scenes/sa_day_picker.h"

class QCheckBox;
class QComboBox;
class QPushButton;

/// The days on which a stand-alone scene repeats, as rows of check boxes.
class CSaDayBoxes : public CSaDayPicker {
public:
    CSaDayBoxes();

    void ShowDays(const CalendarTimes *times) override;

private:
    std::vector<QCheckBox *> months, weekDays;
    QComboBox *const firstDay, *const lastDay;
    QPushButton *const nextMonthWarning;
};
