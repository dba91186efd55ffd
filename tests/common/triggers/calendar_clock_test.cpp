#include "common/triggers/calendar_clock.h"

#include <gtest/gtest.h>

#include <QTimeZone>

TEST(CalendarClock, GivesEachMinuteOnceWhateverIsDoneToTheClock) {
    const QTimeZone zone("Europe/Berlin");
    ASSERT_TRUE(zone.isValid());
    const auto at = [&zone](const char *text) {
        QDateTime time = QDateTime::fromString(text, "yyyy-MM-dd hh:mm:ss");
        time.setTimeZone(zone);
        return time;
    };
    const QDateTime summerEnds = at("2026-10-25 01:59:30");
    const struct {
        const char *what;
        std::vector<QDateTime> calls;
        QString minutes;
    } cases[] = {
        {"a second check in the same minute", {at("2026-03-02 20:00:01"), at("2026-03-02 20:00:59")}, "20:00"},
        {"an hour later to the minute", {at("2026-03-02 20:00:01"), at("2026-03-02 23:00:01")}, "20:00 23:00"},
        {"set forward", {at("2026-03-02 23:58:50"), at("2026-03-03 00:01:10")}, "23:58 23:59 00:00 00:01"},
        {"set back by seconds",
         {at("2026-03-02 20:00:01"), at("2026-03-02 19:59:58"), at("2026-03-02 20:00:10"), at("2026-03-02 20:01:00")},
         "20:00 20:01"},
        {"turned back by hand", {at("2026-03-02 20:00:01"), at("2026-03-02 19:40:00")}, "20:00 19:40"},
        {"summer time begins", {at("2026-03-29 01:59:30"), at("2026-03-29 03:00:30")}, "01:59 61 more"},
        {"summer time ends",
         {summerEnds.addSecs(3600), summerEnds.addSecs(3660), summerEnds.addSecs(7200), summerEnds.addSecs(7260)},
         "02:59 03:00"},
    };
    for (const auto &given : cases) {
        CCalendarClock clock;
        QStringList minutes;
        for (const QDateTime &now : given.calls) {
            clock.ForNewMinutes(now,
                                [&minutes](const QDate &, const QTime &time) { minutes += time.toString("hh:mm"); });
        }
        if (minutes.size() > 10) {
            minutes = QStringList{minutes[0], QString::number(minutes.size() - 1), "more"};
        }
        EXPECT_EQ(minutes.join(' '), given.minutes) << given.what;
    }
}
