#include "common/triggers/calendar_clock.h"

namespace {

constexpr int kDayMinutes = 24 * 60;
constexpr int kMostLeftOut = 90;  // more than summer time; a computer that slept for longer has missed them
constexpr int kMostSetRight = 5;  // who turns the clock back further wants to see his triggers again

}  // namespace

void CCalendarClock::ForNewMinutes(const QDateTime &now,
                                   const std::function<void(const QDate &date, const QTime &time)> &check) {
    const qint64 minute = now.date().toJulianDay() * kDayMinutes + now.time().hour() * 60 + now.time().minute();
    const qint64 second = now.toSecsSinceEpoch();
    const qint64 passed = minute - lastMinute;
    const bool isWinterTime = second >= lastSecond;
    if (lastMinute >= 0 && passed <= 0 && (isWinterTime || passed >= -kMostSetRight)) {
        return;
    }
    const bool isNear = lastMinute >= 0 && passed > 0 && passed <= kMostLeftOut;
    for (qint64 next = isNear ? lastMinute + 1 : minute; next <= minute; ++next) {
        check(QDate::fromJulianDay(next / kDayMinutes), QTime(0, 0).addSecs(int(next % kDayMinutes) * 60));
    }
    lastMinute = minute;
    lastSecond = second;
}
