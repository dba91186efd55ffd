/*
 * Plays whole days of a computer's clock to a time trigger and writes down when it is switched on
 * and off. Happenings sets the trigger up from a schedule and lets the calendar clock look at it
 * twice a minute through each stretch of time. Between stretches the clock may jump, the file may
 * be opened again or the whole program may start anew, and only what Save writes outlives the last
 * two. The cases thus tell what is made up for after a gap, and what isn't repeated.
 */
#include "common/triggers/calendar_clock.h"

#include <gtest/gtest.h>

#include <QTimeZone>

#include "common/files/vn_file.h"
#include "common/triggers/time_trigger.h"

namespace {

constexpr char kHome[] = "Europe/Berlin";

QDateTime At(const char *time, const char *zone = kHome) {
    QDateTime local = QDateTime::fromString(QString("2026-") + time, "yyyy-MM-dd hh:mm");
    // Keeps the date and time as written and only says which zone they belong to, so the result
    // doesn't depend on the zone of the computer that runs the test.
    local.setTimeZone(QTimeZone(zone));
    EXPECT_TRUE(local.isValid()) << time;
    return local;
}

/// What the computer's clock shows without a break.
struct Stretch {
    QDateTime from;
    int hours;
    bool afterRestart = false;
    bool afterOpening = false;  // somebody has opened the file, while the program went on
};

struct Schedule {
    QTime start, end;
    QDate lastDay = {};
    // Monday comes first. A shorter list such as {true} leaves the remaining days false, which
    // makes Mondays only.
    std::array<bool, 7> days = {true, true, true, true, true, true, true};
};

void Reopen(CTimeTrigger &trigger) {
    CVNFile file("2.0");
    file.NewDocument();
    trigger.Save(file);
    // The trigger is built anew in the same place, so the pointer to it stays good, and whatever
    // Save doesn't write is lost.
    trigger.~CTimeTrigger();
    new (&trigger) CTimeTrigger;
    trigger.Load(file);
}

QString Happenings(const Schedule &schedule, const std::vector<Stretch> &stretches) {
    CTimeTrigger trigger;
    trigger.repeat = trigger.hasStart = true;
    trigger.startDate = {2026, 1, 1};
    trigger.startTime = schedule.start;
    trigger.endTime = schedule.end;
    trigger.releaseTime = schedule.end.isValid();
    trigger.endDate = schedule.lastDay;
    trigger.hasEnd = schedule.lastDay.isValid();
    trigger.days = schedule.days;
    trigger.months.fill(true);

    // Unless the story begins with a restart, the trigger has already followed the minute before
    // it. Without that it has no past, as in the case of the show from before files knew, where
    // nothing is released.
    if (!stretches[0].afterRestart) {
        const QDateTime before = stretches[0].from.addSecs(-60);
        const qint64 minute = WallMinute(before.date(), before.time());
        trigger.Follow(minute, minute);
    }

    CCalendarClock clock;
    QStringList happenings;
    for (const Stretch &stretch : stretches) {
        if (stretch.afterRestart || stretch.afterOpening) {
            Reopen(trigger);
        }
        if (stretch.afterRestart) {
            clock = {};
        }
        // Both ends are looked at, so a stretch of 0 hours is a single look. Two looks in the same
        // minute must not give the same happening twice.
        for (int second = 0; second <= stretch.hours * 3600; second += 30) {
            const QDateTime now = stretch.from.addSecs(second);
            for (const CCalendarClock::Due &due : clock.Look(now, {&trigger})) {
                happenings += now.toString("dd. hh:mm ") + (due.starts ? "on" : "off");
            }
        }
    }
    return happenings.join(", ");
}

}  // namespace

TEST(CalendarClock, TheLightFollowsTheCalendarWhateverIsDoneToTheComputer) {
    const Schedule evening{{20, 0}, {23, 30}}, night{{23, 0}, {1, 0}}, early{{2, 30}, {4, 0}}, shop{{9, 0}, {17, 0}};
    const struct {
        const char *what;
        Schedule schedule;
        std::vector<Stretch> stretches;
        QString happenings;
    } cases[] = {
        {"nights until an end date",
         {{23, 0}, {1, 0}, {2026, 3, 3}},
         {{At("03-02 12:00"), 72}},
         "02. 23:00 on, 03. 01:00 off, 03. 23:00 on, 04. 01:00 off"},
        {"the night of each Monday",
         {{23, 0}, {1, 0}, {}, {true}},
         {{At("03-01 12:00"), 24 * 9}},
         "02. 23:00 on, 03. 01:00 off, 09. 23:00 on, 10. 01:00 off"},
        {"summer time begins", early, {{At("03-29 00:00"), 12}}, "29. 03:00 on, 29. 04:00 off"},
        {"summer time ends", early, {{At("10-25 00:00"), 12}}, "25. 02:30 on, 25. 04:00 off"},
        {"summer time ends after both", {{2, 10}, {2, 20}}, {{At("10-25 00:00"), 12}}, "25. 02:10 on, 25. 02:20 off"},

        {"set forward over the start", evening, {{At("03-02 18:55"), 1}, {At("03-02 20:10"), 1}}, "02. 20:10 on"},
        {"set forward over both",
         {{20, 0}, {20, 30}},
         {{At("03-02 18:55"), 1}, {At("03-02 20:40"), 1}},
         "02. 20:40 off"},
        {"set right by minutes",
         evening,
         {{At("03-02 19:02"), 1}, {At("03-02 19:59"), 4}},
         "02. 20:00 on, 02. 23:30 off"},
        {"turned back by hand",
         evening,
         {{At("03-02 19:10"), 1}, {At("03-02 19:50"), 1}},
         "02. 20:00 on, 02. 19:50 off, 02. 20:00 on"},
        {"the time zone goes back by six hours",
         shop,
         {{At("03-02 08:00"), 6}, {At("03-02 08:00", "America/New_York"), 10}},
         "02. 09:00 on, 02. 08:00 off, 02. 09:00 on, 02. 17:00 off"},
        {"asleep at the start",
         evening,
         {{At("03-02 18:00"), 1}, {At("03-02 22:00"), 2}},
         "02. 22:00 on, 02. 23:30 off"},

        {"off at the start",
         night,
         {{At("03-02 20:00"), 1}, {At("03-03 00:20"), 1, true}},
         "03. 00:20 on, 03. 01:00 off"},
        {"off at the release",
         night,
         {{At("03-02 22:30"), 1}, {At("03-03 03:00"), 1, true}},
         "02. 23:00 on, 03. 03:00 off"},
        {"off for a weekend",
         {{18, 0}, {1, 0}, {}, {true, true, true, true, true}},
         {{At("03-06 20:00"), 1}, {At("03-09 07:00"), 1, true}},
         "06. 20:00 on, 09. 07:00 off"},
        {"off and on again while it is to shine",
         evening,
         {{At("03-02 19:30"), 1}, {At("03-02 21:00"), 3, true}},
         "02. 20:00 on, 02. 21:00 on, 02. 23:30 off"},
        {"opened again while it shines",
         evening,
         {{At("03-02 19:30"), 1}, {At("03-02 20:30"), 4, false, true}},
         "02. 20:00 on, 02. 23:30 off"},
        {"lit by hand after the release, then off and on again",
         evening,
         {{At("03-02 23:00"), 1}, {At("03-03 00:10"), 1, true}},
         "02. 23:00 on, 02. 23:30 off"},
        {"off from before the start until after the release",
         evening,
         {{At("03-02 19:00"), 0}, {At("03-03 00:30"), 24, true}},
         "03. 20:00 on, 03. 23:30 off"},
        {"a show from before files knew", evening, {{At("03-03 03:00"), 1, true}}, ""},
        {"off at the start of what is never released",
         {{20, 0}, {}},
         {{At("03-02 19:00"), 0}, {At("03-02 21:00"), 24, true}},
         "03. 20:00 on"},
    };
    for (const auto &given : cases) {
        EXPECT_EQ(Happenings(given.schedule, given.stretches), given.happenings) << given.what;
    }
}

TEST(CalendarClock, WhatIsDueTogetherKeepsTheOrderOfItsTimes) {
    CTimeTrigger late, early;
    for (CTimeTrigger *trigger : {&late, &early}) {
        trigger->hasStart = trigger->hasEnd = true;
        trigger->startDate = trigger->endDate = {2026, 3, 2};
        trigger->startTime = trigger == &late ? QTime(13, 0) : QTime(8, 0);
        trigger->endTime = trigger == &late ? QTime(18, 0) : QTime(12, 0);
    }
    // At 15:00 the early trigger is past its end at 12:00 and the late one past its start at
    // 13:00. The answer is in the order of these times, not of the list: if both had the same
    // scene, the release would otherwise end what had just started.
    const auto due = CCalendarClock().Look(At("03-02 15:00"), {&late, &early});
    ASSERT_EQ(due.size(), 2u);
    EXPECT_EQ(std::pair(due[0].trigger, due[0].starts), std::pair(size_t(1), false)) << "they may share a scene";
    EXPECT_EQ(std::pair(due[1].trigger, due[1].starts), std::pair(size_t(0), true));
}
