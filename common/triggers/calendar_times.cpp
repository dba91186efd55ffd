/*
 * Tests whether a date is a chosen day, turns wall clock times into a running count of minutes and
 * back, and carries the calendar fields to and from files. Both trigger classes load the dates
 * first, because the repeat flag read there decides whether they load the days too. The minute
 * count ignores time zones, so each day has 1440 minutes, also when summer time begins.
 */
#include "common/triggers/calendar_times.h"

#include "common/files/vn_file.h"

namespace {

constexpr quint8 kLastDay = 30;
constexpr int kDayMinutes = 24 * 60;
constexpr qint64 kFirstDay = 2440588;  // 1970-01-01

template <size_t Count>
void WriteFlags(CVNFile &file, const char *name, const std::array<bool, Count> &flags) {
    quint8 bytes[Count];
    for (size_t i = 0; i < Count; ++i) {
        bytes[i] = flags[i];
    }
    file.WriteFlags(name, bytes, static_cast<int>(Count));
}

/// A text that is too short leaves the other flags alone.
template <size_t Count>
void ReadFlags(const CVNFile &file, const char *name, std::array<bool, Count> &flags) {
    quint8 bytes[Count];
    // The buffer starts with the present flags, so those that the file doesn't reach are copied
    // back unchanged.
    for (size_t i = 0; i < Count; ++i) {
        bytes[i] = flags[i];
    }
    file.ReadFlags(name, bytes, static_cast<int>(Count));
    for (size_t i = 0; i < Count; ++i) {
        flags[i] = bytes[i] != 0;
    }
}

// Reads into an int first, so that 300 is refused instead of being cut to 44 in a byte. The old
// day stays then.
void ReadDay(const CVNFile &file, const char *name, quint8 &day) {
    int number = 0;
    if (file.ReadInt(name, number) && number >= 0 && number <= kLastDay) {
        day = static_cast<quint8>(number);
    }
}

}  // namespace

bool CalendarTimes::IsChosenDay(const QDate &date) const {
    if (!date.isValid()) {
        return false;
    }
    int month = 0, day = 0;
    date.getDate(nullptr, &month, &day);
    month--;
    day--;
    // Both ends belong to the range. When the start is greater than the stop, the range runs over
    // the end of the month.
    if (dayStart <= dayStop) {
        if (day < dayStart || day > dayStop) {
            return false;
        }
    } else if (day < dayStart) {
        if (day > dayStop) {
            return false;
        }
        // With 24 to 4, the 3rd of March is day 2 and asks for the flag of February. The week day
        // is still that of the date itself.
        month = (month + 11) % 12;  // the range began in the month before
    }
    return months[static_cast<size_t>(month)] && days[static_cast<size_t>(date.dayOfWeek() - 1)];
}

void CalendarTimes::LoadDates(CVNFile &file) {
    // Files hold numbers that are no date where none was set.
    const bool hasDate = file.ReadDate("VNTStartDate", startDate);
    const bool hasTime = file.ReadTime("VNTStartTime", startTime);
    hasStart = hasDate && hasTime;
    // The end time is read whether or not there is an end date, since a daily release needs only
    // the time.
    hasEnd = file.ReadDate("VNTEndDate", endDate);
    file.ReadTime("VNTEndTime", endTime);
    file.ReadBool("VNTRepeat", repeat);
}

void CalendarTimes::SaveDates(CVNFile &file) const {
    file.WriteDate("VNTStartDate", hasStart ? startDate : QDate());
    file.WriteTime("VNTStartTime", hasStart ? startTime : QTime());
    const bool ends = hasStart && hasEnd;
    if (ends) {
        file.WriteDate("VNTEndDate", endDate);
    }
    // A daily release needs its time in the file even when no end date limits the repetition.
    if (ends || (repeat && releaseTime)) {
        file.WriteTime("VNTEndTime", endTime);
    }
    file.WriteBool("VNTRepeat", repeat);
}

void CalendarTimes::LoadDays(const CVNFile &file) {
    ReadDay(file, "VNTDayStart", dayStart);
    ReadDay(file, "VNTDayStop", dayStop);
    ReadFlags(file, "VNTMonths", months);
    ReadFlags(file, "VNTDow", days);
}

void CalendarTimes::SaveDays(CVNFile &file) const {
    file.WriteByte("VNTDayStart", dayStart);
    file.WriteByte("VNTDayStop", dayStop);
    WriteFlags(file, "VNTMonths", months);
    WriteFlags(file, "VNTDow", days);
}

qint64 WallMinute(const QDate &date, const QTime &time) {
    if (!date.isValid()) {
        return -1;
    }
    // 1970-01-02 at 01:30 gives 1 * 1440 + 90 = 1530, and DateOfMinute divides that by 1440 to get
    // the same day.
    return (date.toJulianDay() - kFirstDay) * kDayMinutes + time.hour() * 60 + time.minute();
}

QDate DateOfMinute(qint64 minute) {
    return QDate::fromJulianDay(kFirstDay + minute / kDayMinutes);
}

void AddOneHour(QDate &date, QTime &time) {
    // The date has to be moved before the time is replaced, as this test needs the old hour: 23:40
    // becomes 0:40 of the next day.
    if (time.hour() == 23) {
        date = date.addDays(1);
    }
    time = QTime((time.hour() + 1) % 24, time.minute(), time.second());
}
