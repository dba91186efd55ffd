/*
 * Turns the times of a calendar trigger into five short texts in a fixed order, which callers rely
 * on by index. A single start fills the second and third, a repetition can fill all of them.
 * Months and days are stored from 0 and are moved to the numbering of Qt or of the texts here.
 */
#include "common/windows/triggers/calendar/calendar_words.h"

#include <QLocale>
#include <QStringList>
#include <algorithm>

#include "common/base/nth.h"
#include "common/base/shown_time.h"
#include "common/base/texts.h"

namespace {

QString TimeText(const QTime &time) {
    // The C locale keeps the digits the same everywhere: five past nine is "09 h 05".
    return QLocale::c().toString(time, QStringLiteral("hh 'h' mm"));
}

QString MonthName(int month) {
    const QString name = QLocale().monthName(month + 1, QLocale::ShortFormat);
    // A short name that ends in a small letter is taken as cut off and gets a dot, as in "Jan.";
    // others stay as they are.
    return name.back().isLower() ? name + '.' : name;
}

QString DayName(int day) {
    return Translate(Nth(Text::Sunday, (day + 1) % 7));  // the week begins on Monday here
}

template <size_t Count>
QString ListText(const std::array<bool, Count> &chosen, QString (*nameOf)(int), Text all) {
    // One text replaces the full list; with nothing chosen the result is empty.
    if (std::all_of(chosen.begin(), chosen.end(), [](bool one) { return one; })) {
        return Translate(all);
    }
    QStringList texts;
    for (size_t i = 0; i < Count; ++i) {
        if (chosen[i]) {
            texts.append(nameOf(int(i)));
        }
    }
    return texts.join(' ');
}

}  // namespace

std::array<QString, 5> DescribeCalendar(const CalendarTimes &times) {
    if (!times.hasStart) {
        return {};
    }
    const QString from = ShownDate(times.startDate);
    const QString to = ShownDate(times.endDate);
    if (!times.repeat) {
        const QString moment = QStringLiteral("%1 - %2");
        // The two texts not given here, for months and week days, are left empty by the array.
        return {QString(), moment.arg(from, TimeText(times.startTime)),
                times.hasEnd ? moment.arg(to, TimeText(times.endTime)) : QString()};
    }
    // The range is stored from 0, so 0 and 30 read "[1 => 31]", followed by the months in the same
    // text.
    return {times.hasEnd ? QStringLiteral("%1 => %2").arg(from, to) : from, TimeText(times.startTime),
            times.releaseTime ? TimeText(times.endTime) : QString(),
            QStringLiteral("[%1 => %2] ").arg(times.dayStart + 1).arg(times.dayStop + 1) +
                ListText(times.months, MonthName, Text::EveryMonth),
            ListText(times.days, DayName, Text::EveryDay)};
}
