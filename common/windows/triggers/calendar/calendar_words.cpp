#include "common/windows/triggers/calendar/calendar_words.h"

#include <QStringList>
#include <algorithm>

namespace {

QString TimeText(const QTime &time) {
    return time.toString(QStringLiteral("hh 'h' mm"));
}

}  // namespace

QString CalendarDateText(const QDate &date) {
    return date.toString(QStringLiteral("MM.dd.yyyy"));
}

namespace {

template <size_t Count>
QString ListText(const std::array<bool, Count> &chosen, const char *const (&names)[Count], const char *all) {
    if (std::all_of(chosen.begin(), chosen.end(), [](bool one) { return one; })) {
        return QLatin1String(all);
    }
    QStringList texts;
    for (size_t i = 0; i < Count; ++i) {
        if (chosen[i]) {
            texts.append(QLatin1String(names[i]));
        }
    }
    return texts.join(' ');
}

}  // namespace

std::array<QString, 5> DescribeCalendar(const CalendarTimes &times) {
    static const char *const months[] = {"Jan.", "Feb.", "Mar.", "Apr.", "May.", "Jun.",
                                         "Jul.", "Aug.", "Sep.", "Oct.", "Nov.", "Dec."};
    static const char *const days[] = {"Mon.", "Tue.", "Wed.", "Thu.", "Fri.", "Sat.", "Sun."};

    if (!times.hasStart) {
        return {};
    }
    const QString from = CalendarDateText(times.startDate);
    const QString to = CalendarDateText(times.endDate);
    if (!times.repeat) {
        const QString moment = QStringLiteral("%1 - %2");
        return {QString(), moment.arg(from, TimeText(times.startTime)),
                times.hasEnd ? moment.arg(to, TimeText(times.endTime)) : QString()};
    }
    return {times.hasEnd ? QStringLiteral("%1 => %2").arg(from, to) : from, TimeText(times.startTime),
            times.releaseTime ? TimeText(times.endTime) : QString(),
            QStringLiteral("[%1 => %2] ").arg(times.dayStart + 1).arg(times.dayStop + 1) +
                ListText(times.months, months, "Every month"),
            ListText(times.days, days, "Every day")};
}
