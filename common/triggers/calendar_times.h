#pragma once

#include <QDate>
#include <QTime>
#include <array>

class CVNFile;

/// When something starts and ends by the calendar: once, or again and again on chosen days. Times count to the minute.
struct CalendarTimes {
    /// Start on the chosen days instead of once.
    bool repeat = false;
    /// The start date and time are set; without them nothing ever starts.
    bool hasStart = false;
    bool hasEnd = false;
    /// What repeats ends at endTime of each day.
    bool releaseTime = false;
    /// The first and last day of the month, counted from 0. A range may run over the end of the month.
    quint8 dayStart = 0;
    quint8 dayStop = 30;
    QDate startDate;
    QDate endDate;
    QTime startTime;
    QTime endTime;
    /// January first.
    std::array<bool, 12> months{};
    /// Monday first.
    std::array<bool, 7> days{true, true, true, true, true, true, true};

    /// True when the days, the month and the week day let something that repeats start on this date.
    bool IsChosenDay(const QDate &date) const;

protected:
    // The parts that both kinds of trigger store, on the current element "VNTrigger".
    void LoadDates(CVNFile &file);
    void SaveDates(CVNFile &file) const;
    void LoadDays(const CVNFile &file);
    void SaveDays(CVNFile &file) const;
};

/// Minutes since 1970 by the clock on the wall; -1 for a date that was never set.
qint64 WallMinute(const QDate &date, const QTime &time);
QDate DateOfMinute(qint64 minute);

/// The same minute an hour later, on the next day after 23 h. Summer time doesn't count.
void AddOneHour(QDate &date, QTime &time);
