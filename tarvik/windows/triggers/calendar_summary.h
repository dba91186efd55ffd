#pragma once

#include <QGroupBox>
#include <array>

struct CalendarTimes;
class QLabel;

/// Says in a few lines when the calendar fires a trigger button.
class CCalendarSummary : public QGroupBox {
public:
    explicit CCalendarSummary(const CalendarTimes &times);
    void ShowTimes(const CalendarTimes &times);

private:
    struct Line {
        QLabel *icon, *words;
    };
    std::array<Line, 5> lines;
};
