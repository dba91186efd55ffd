/*
 * Turns the times of an item into table texts and tells whether its trigger spans a period of the
 * calendar.
 */
#include "grelmo/project/standalone/sa_page_item.h"

#include <QtCore/QTime>
#include <tuple>

namespace {

constexpr int kSecondMs = 1000, kMinuteMs = 60 * kSecondMs, kHourMs = 60 * kMinuteMs, kDayMs = 24 * kHourMs;

}  // namespace

QString CSaPageItem::TimeText() const {
    // 83456 ms gives 1, 23 and 456. From 60 minutes on the QTime is invalid and its text empty.
    return QTime(0, time / kMinuteMs, time % kMinuteMs / kSecondMs, time % kSecondMs).toString("mm':'ss':'zzz");
}

QString CSaPageItem::LengthText() const {
    const int hours = length % kDayMs / kHourMs, minutes = length % kHourMs / kMinuteMs;
    const int seconds = length % kMinuteMs / kSecondMs, ms = length % kSecondMs;
    // From a day on the milliseconds are dropped: 90061000 gives "01d 01h 01m 01s".
    if (length >= kDayMs) {
        return QString::asprintf("%.2dd %.2dh %.2dm %.2ds", length / kDayMs, hours, minutes, seconds);
    }
    const QString belowAnHour = QString::asprintf("%.2dm %.2ds %.3d", minutes, seconds, ms);
    return hours > 0 ? QString::asprintf("%.2dh ", hours) + belowAnHour : belowAnHour;
}

bool CSaPageItem::HasCalendarPeriod() const {
    if (!trigger.hasStart || trigger.startLightValue != 0 || trigger.stopLightValue != 0) {
        return false;
    }
    // Without an end the period is open. Otherwise dates count before times, and an end equal to
    // the start gives none.
    return !trigger.hasEnd ||
           std::tie(trigger.startDate, trigger.startTime) < std::tie(trigger.endDate, trigger.endTime);
}
