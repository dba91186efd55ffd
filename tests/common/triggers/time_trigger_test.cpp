/*
 * Checks which minutes a time trigger answers with a start or a release, and that its settings
 * survive being saved and loaded. Repeating builds a trigger for a range of days in chosen months,
 * and Check asks it about a single minute. Follow also changes the trigger, which remembers
 * whether it has started something, so the order of the checks within a test matters. SaveAndLoad
 * goes through the text of a file and back, and makes sure that neither direction leaves the file
 * at another element.
 */
#include "common/triggers/time_trigger.h"

#include <gtest/gtest.h>

#include "common/files/vn_file.h"
#include "common/triggers/sa_time_trigger.h"

namespace {

const QTime kStart(20, 0);
const QTime kEnd(23, 30);

// Days of the month count from 0, so 5 to 19 is the 6th to the 20th, while `months` holds ordinary
// numbers from 1 to 12. The end time is set, but has no effect until `releaseTime` is.
CTimeTrigger Repeating(int dayStart, int dayStop, std::initializer_list<int> months) {
    CTimeTrigger trigger;
    trigger.repeat = trigger.hasStart = true;
    trigger.dayStart = static_cast<quint8>(dayStart);
    trigger.dayStop = static_cast<quint8>(dayStop);
    trigger.startDate = QDate(2024, 1, 1);
    trigger.startTime = kStart;
    trigger.endTime = kEnd;
    for (int month : months) {
        trigger.months[static_cast<size_t>(month - 1)] = true;
    }
    return trigger;
}

CTimeTrigger::Action Check(CTimeTrigger &trigger, const QDate &date, const QTime &time) {
    // The first and the last minute are both part of what Follow looks at, so giving the same one
    // twice asks about just that minute.
    const qint64 minute = WallMinute(date, time);
    return trigger.Follow(minute, minute).action;
}

template <class Trigger>
Trigger SaveAndLoad(const Trigger &trigger, QByteArray *xml = nullptr) {
    CVNFile file("2.0");
    file.NewDocument();
    const ElementRef owner = file.CurrentElement();
    trigger.Save(file);
    // Save has to return to the element where it began, or whatever is written next would land
    // inside the trigger.
    EXPECT_EQ(file.CurrentElement(), owner);
    CVNFile reread("2.0");
    // Reads the text again instead of the elements in memory, so what is lost in writing shows up
    // too.
    EXPECT_TRUE(reread.LoadXml(file.GetXml(1)));
    Trigger read;
    read.Load(reread);
    EXPECT_EQ(reread.CurrentElement(), reread.RootElement());
    if (xml) {
        *xml = file.GetXml(1);
    }
    return read;
}

TEST(TimeTrigger, RepeatsOnTheChosenDays) {
    struct Case {
        CTimeTrigger trigger;
        QDate date;
        bool starts;
    };
    const CTimeTrigger middle = Repeating(5, 19, {3});
    // From the 25th to the 5th of the next month. The chosen month is the one in which the range
    // begins: March 5 belongs to February and January 5 to December, while February 3 would belong
    // to January, which isn't chosen.
    const CTimeTrigger overTheEnd = Repeating(24, 4, {2, 12});
    CTimeTrigger mondays = Repeating(0, 30, {3});
    mondays.days = {true};
    for (const Case &c :
         {Case{Repeating(0, 30, {}), {2024, 3, 10}, false}, Case{middle, {2024, 3, 5}, false},
          Case{middle, {2024, 3, 6}, true}, Case{middle, {2024, 3, 20}, true}, Case{middle, {2024, 3, 21}, false},
          Case{overTheEnd, {2024, 2, 3}, false}, Case{overTheEnd, {2024, 2, 29}, true},
          Case{overTheEnd, {2024, 3, 5}, true}, Case{overTheEnd, {2024, 3, 6}, false},
          Case{overTheEnd, {2024, 3, 28}, false}, Case{overTheEnd, {2025, 1, 5}, true},
          Case{mondays, {2024, 3, 4}, true}, Case{mondays, {2024, 3, 5}, false}, Case{middle, {2023, 3, 10}, false}}) {
        // A copy, since Follow changes what it is called on.
        CTimeTrigger trigger = c.trigger;
        // 59 seconds after the start it is still the same minute, so the trigger starts.
        EXPECT_EQ(Check(trigger, c.date, kStart.addSecs(59)) == CTimeTrigger::Start, c.starts)
            << c.date.toString(Qt::ISODate).toStdString();
    }
}

TEST(TimeTrigger, WhatRepeatsReleasesOnlyWhatItHasStarted) {
    CTimeTrigger trigger = Repeating(9, 9, {3});
    const QDate date(2024, 3, 10);
    EXPECT_EQ(Check(trigger, date, kStart), CTimeTrigger::Start);
    EXPECT_EQ(Check(trigger, date, kEnd), CTimeTrigger::Nothing);
    trigger.releaseTime = true;
    // The end passed once while `releaseTime` was off. Turning it on later doesn't bring back the
    // claim to what was started before, so a new start is needed for a release.
    EXPECT_EQ(Check(trigger, date, kEnd), CTimeTrigger::Nothing) << "what shines then isn't its own";
    EXPECT_EQ(Check(trigger, date, kStart), CTimeTrigger::Start);
    trigger.dayStart = trigger.dayStop = 20;  // the user has changed his mind since
    // The range begins a minute after the start, so nothing can start in it. The release comes
    // although the 10th is no longer a chosen day, because the trigger itself has started what
    // plays.
    EXPECT_EQ(trigger.Follow(WallMinute(date, kStart) + 1, WallMinute(date, kEnd)).action, CTimeTrigger::Release);
}

TEST(TimeTrigger, WhatAFilePlaysIsReleasedWhereTheScheduleRunsWhenItIsOpened) {
    const QDate date(2024, 3, 10);
    // With lastDay 9 only the 10th is chosen, so a file opened on the 11th releases nothing. With
    // 10 the 11th is chosen too, and the release follows a day late.
    for (const auto &[lastDay, daysLater, ends] : {std::tuple(9, 0, true), {9, 1, false}, {10, 1, true}}) {
        CTimeTrigger saved = Repeating(9, lastDay, {3}), opened;
        saved.releaseTime = true;
        Check(saved, date, kStart);
        CVNFile file("2.0");
        file.NewDocument();
        saved.Save(file);
        // The opened trigger has never started anything itself: that something plays can only come
        // from the file.
        opened.Load(file);
        EXPECT_EQ(Check(opened, date.addDays(daysLater), kEnd) == CTimeTrigger::Release, ends) << lastDay << daysLater;
    }
}

TEST(TimeTrigger, StartsOnce) {
    CTimeTrigger trigger;
    trigger.hasStart = true;
    trigger.startDate = trigger.endDate = QDate(2024, 5, 1);
    trigger.startTime = kStart;
    trigger.endTime = kEnd;
    EXPECT_EQ(Check(trigger, trigger.startDate, kStart), CTimeTrigger::Start);
    EXPECT_EQ(Check(trigger, trigger.startDate, kEnd), CTimeTrigger::Nothing);
    EXPECT_EQ(Check(trigger, trigger.startDate.addDays(1), kStart), CTimeTrigger::Nothing);
    // Without `repeat`, it is `hasEnd` that allows a release. The end date and time were set all
    // along and did nothing.
    trigger.hasEnd = true;
    EXPECT_EQ(Check(trigger, trigger.startDate, kEnd), CTimeTrigger::Release);
}

TEST(TimeTrigger, WhatIsNotSetStaysNotSet) {
    CTimeTrigger trigger;
    trigger.startDate = QDate(2024, 5, 1);
    trigger.startTime = kStart;
    CTimeTrigger read = SaveAndLoad(trigger);
    // A date and a time alone don't make a start. Loading must not take their presence in the file
    // for the flag.
    EXPECT_FALSE(read.hasStart);
    EXPECT_FALSE(read.hasEnd);
    EXPECT_EQ(Check(read, QDate(2024, 5, 1), kStart), CTimeTrigger::Nothing);
}

TEST(TimeTrigger, RepetitionSurvives) {
    CTimeTrigger trigger = Repeating(24, 4, {2, 12});
    trigger.releaseTime = trigger.hasEnd = true;
    trigger.endDate = QDate(2030, 12, 31);
    trigger.days[2] = false;
    const CTimeTrigger read = SaveAndLoad(trigger);
    EXPECT_TRUE(read.repeat && read.hasStart && read.hasEnd && read.releaseTime);
    EXPECT_EQ(read.startDate, trigger.startDate);
    EXPECT_EQ(read.endDate, trigger.endDate);
    EXPECT_EQ(read.startTime, kStart);
    EXPECT_EQ(read.endTime, kEnd);
    EXPECT_EQ(read.dayStart, 24);
    EXPECT_EQ(read.dayStop, 4);
    EXPECT_EQ(read.months, trigger.months);
    EXPECT_EQ(read.days, trigger.days);
}

TEST(TimeTrigger, DamagedElementsAreHarmless) {
    CVNFile file("2.0");
    ASSERT_TRUE(
        file.LoadXml("<VNFile><VNTrigger VNTRepeat='1' VNTDayStart='200' VNTMonths='11111111111111' VNTDow='0'>"
                     "<VNTStartDate VNTYear='2024' VNTMonth='13' VNTDay='1'/><VNTStartTime VNTHour='7'/>"
                     "</VNTrigger></VNFile>"));
    CTimeTrigger trigger;
    trigger.Load(file);
    EXPECT_FALSE(trigger.hasStart);
    EXPECT_EQ(trigger.dayStart, 0);
    EXPECT_TRUE(trigger.months[11]);
    EXPECT_EQ(trigger.days, (std::array<bool, 7>{false, true, true, true, true, true, true}));
}

TEST(SaTimeTrigger, ContentSurvivesAndNothingIsWrittenForNothing) {
    QByteArray xml;
    SaveAndLoad(CSaTimeTrigger(), &xml);
    // A trigger with nothing set writes no element at all.
    EXPECT_FALSE(xml.contains("VNTrigger"));

    CSaTimeTrigger trigger;
    trigger.button = 4;
    trigger.calendarButtons = {1, 2, 30};
    // 0 is a real contact, so it has to come back as 0 and not be taken for none.
    trigger.contact = 0;
    trigger.contactType = 3;
    trigger.remote = 15;
    trigger.repeat = trigger.hasStart = trigger.restart = true;
    trigger.startDate = QDate(2024, 1, 1);
    trigger.startTime = kStart;
    // More than a signed number of 16 bits can hold.
    trigger.stopLightValue = 40000;
    trigger.stopLightSense = false;
    const CSaTimeTrigger read = SaveAndLoad(trigger, &xml);
    EXPECT_FALSE(xml.contains("VNTReleaseTime"));
    EXPECT_EQ(read.button, 4);
    EXPECT_EQ(read.calendarButtons, trigger.calendarButtons);
    EXPECT_EQ(read.contact, 0);
    EXPECT_EQ(read.contactType, 3);
    EXPECT_EQ(read.remote, 15);
    EXPECT_TRUE(read.restart && read.hasStart && read.repeat);
    EXPECT_EQ(read.stopLightValue, 40000);
    EXPECT_FALSE(read.stopLightSense);

    // What goes on after a power cut or with priority may have no trigger at all.
    for (bool CSaTimeTrigger::*option : {&CSaTimeTrigger::restart, &CSaTimeTrigger::noRelease}) {
        CSaTimeTrigger plain;
        plain.*option = true;
        EXPECT_TRUE(SaveAndLoad(plain).*option);
    }

    CSaTimeTrigger other;
    other.CopyTime(read);
    // CopyTime takes the schedule and the light sensor along, but leaves the button at -1, as in a
    // new trigger.
    EXPECT_EQ(other.button, -1);
    EXPECT_EQ(other.startTime, kStart);
    EXPECT_EQ(other.stopLightValue, 40000);
}

}  // namespace
