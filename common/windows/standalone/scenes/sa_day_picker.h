#pragma once

#include <QWidget>

struct CalendarTimes;

/// The part of CTimeTriggersWnd that looks different in each program: the months, days of the month and week days on
/// which a scene repeats. It only tells what the user chose; all count from 0.
class CSaDayPicker : public QWidget {
    Q_OBJECT

public:
    /// Null: nothing repeats, so all is empty and disabled.
    virtual void ShowDays(const CalendarTimes *times) = 0;

signals:
    void monthChosen(int month, bool on);
    void weekDayChosen(int day, bool on);
    void firstDayChosen(int day);
    void lastDayChosen(int day);
};
