/*
 * Follows a time trigger from the rules of its editor to the controls of its tab. CCalendarEditor
 * changes a CalendarTimes that the test owns and at times writes to directly, and DescribeCalendar
 * turns it into five texts to compare. CTimeTriggerTab is worked through its check boxes, and
 * CCalendarDlg is asked for its date after month changes. CNumberedTheme makes texts of the
 * program appear as numbers.
 */
#include <gtest/gtest.h>

#include <QCalendarWidget>
#include <QCheckBox>
#include <QLabel>
#include <QtTest>

#include "common/widgets/times/clock_edit.h"
#include "common/windows/triggers/calendar/calendar_dlg.h"
#include "common/windows/triggers/calendar/calendar_editor.h"
#include "common/windows/triggers/calendar/calendar_words.h"
#include "common/windows/triggers/calendar/time_trigger_tab.h"
#include "tests/common/windows/triggers/numbered_theme.h"

namespace {

const QDate kToday(2030, 3, 31);

QString Words(const CalendarTimes &times) {
    QStringList words;
    for (const QString &text : DescribeCalendar(times)) {
        words.append(text);
    }
    return words.join("|");
}

}  // namespace

TEST(Calendar, EachChoiceBringsWhatBelongsToIt) {
    const CNumberedTheme theme;
    // The steps share one editor, so each expectation rests on the steps before it.
    struct Step {
        const char *what;
        std::function<void(CCalendarEditor &, CalendarTimes &)> edit;
        const char *words;
    };
    const Step steps[] = {
        {"nothing", [](auto &, auto &) {}, "||||"},
        {"starts now",
         [](auto &e, auto &) {
             // Less than a minute before midnight, so that the end set in the next step, one
             // minute later, falls on the next day.
             e.SetStart(true, {kToday, QTime(23, 59, 30)});
         },
         "|31/03/2030 - 23 h 59|||"},
        {"ends a minute later, tomorrow", [](auto &e, auto &) { e.SetEnd(true, kToday); },
         "|31/03/2030 - 23 h 59|01/04/2030 - 00 h 00||"},
        {"starts later than it ended",
         [](auto &e, auto &) {
             // The end of 1 April now lies before the start, so it moves to one minute after it: 1
             // May 23:59 gives 2 May 00:00.
             e.SetStartDate({2030, 5, 1});
         },
         "|01/05/2030 - 23 h 59|02/05/2030 - 00 h 00||"},
        {"repeats in all months", [](auto &e, auto &) { e.SetRepeat(true); },
         "01/05/2030 => 02/05/2030|23 h 59||[1 => 31] 931|932"},
        {"is released daily",
         [](auto &e, auto &times) {
             e.SetReleaseTime(true), times.endTime = {8, 0};
         },
         "01/05/2030 => 02/05/2030|23 h 59|08 h 00|[1 => 31] 931|932"},
        {"an end comes back, and keeps the release",
         [](auto &e, auto &) {
             // The date passed here is not taken: the former end of 2 May, later than the start,
             // comes back with its release at 08:00.
             e.SetEnd(false, kToday), e.SetEnd(true, {2030, 9, 1});
         },
         "01/05/2030 => 02/05/2030|23 h 59|08 h 00|[1 => 31] 931|932"},
        {"some days",
         [](auto &e, auto &times) {
             // Months count from 0, so January and February remain. Day 0 is told as text 199 and
             // day 6 as text 198: the numbers of the texts do not follow the index.
             for (int month = 2; month < 12; ++month) {
                 e.SetMonth(month, false);
             }
             times.days = {true, false, false, false, false, false, true};
         },
         "01/05/2030 => 02/05/2030|23 h 59|08 h 00|[1 => 31] Jan. Feb.|199 198"},
        {"no month is no repetition", [](auto &e, auto &) { e.SetMonth(0, false), e.SetMonth(1, false); },
         "|01/05/2030 - 23 h 59|02/05/2030 - 08 h 00||"},
        {"switched off and on",
         [](auto &e, auto &) {
             // Neither today nor noon is taken, since the former start is still to come.
             e.SetStart(false, {}), e.SetStart(true, {kToday, QTime(12, 0)});
         },
         "|01/05/2030 - 23 h 59|02/05/2030 - 08 h 00||"},
        {"never", [](auto &e, auto &) { e.SetStart(false, {}); }, "||||"},
    };
    CalendarTimes times;
    CCalendarEditor editor(times);
    for (const Step &step : steps) {
        step.edit(editor, times);
        EXPECT_EQ(Words(times), step.words) << step.what;
    }
}

TEST(Calendar, ARepetitionThatIsSwitchedOffAndOnEndsAsBefore) {
    CalendarTimes times;
    CCalendarEditor editor(times);
    editor.SetStart(true, {kToday, QTime(22, 0)});
    editor.SetRepeat(true);
    editor.SetEnd(true, kToday);
    editor.SetReleaseTime(true);
    times.endTime = {2, 0};  // on the next morning
    // With repetition the end date and the release time are read apart, so 02:00 may stand with
    // today's date. As a single moment it would lie before the start at 22:00, so switching off
    // has to move it.
    editor.SetRepeat(false);
    EXPECT_GT(QDateTime(times.endDate, times.endTime), QDateTime(times.startDate, times.startTime));
    editor.SetRepeat(true);
    EXPECT_EQ(std::pair(times.endDate, times.endTime), std::pair(kToday, QTime(2, 0)));
}

TEST(Calendar, TheTabEditsACopy) {
    const CNumberedTheme theme;
    CTimeTrigger trigger;
    CTimeTriggerTab tab(trigger);
    tab.show();
    const auto checks = tab.findChildren<QCheckBox *>();
    const auto find = [&checks](const QString &text) {
        for (QCheckBox *check : checks) {
            if (check->text() == text) {
                return check;
            }
        }
        return static_cast<QCheckBox *>(nullptr);
    };
    QCheckBox *start = find("205 :"), *repeat = find("530"), *release = find("534 :");
    ASSERT_TRUE(start && repeat && release);
    // Until there is a start, the other check boxes are locked.
    EXPECT_EQ(std::count_if(checks.begin(), checks.end(), [](auto *check) { return check->isEnabled(); }), 1);

    start->click();
    EXPECT_EQ(tab.trigger.startDate, QDate::currentDate());
    EXPECT_FALSE(release->isEnabled());
    repeat->click();
    EXPECT_TRUE(find("D")->isChecked());
    find("204")->click();
    release->click();
    auto *releaseTime = tab.findChild<CHMTimeEdit *>("daily release");
    ASSERT_TRUE(releaseTime->isEnabled());
    releaseTime->SetTime(QTime(22, 15));
    EXPECT_EQ(tab.trigger.endTime, QTime(22, 15));
    // The box with text 204 belongs to index 5.
    EXPECT_FALSE(tab.trigger.days[5]);
    bool isTold = false;
    for (const QLabel *label : tab.findChildren<QLabel *>()) {
        isTold |= label->isVisible() && label->text() == "22 h 15";
    }
    EXPECT_TRUE(isTold);
    EXPECT_FALSE(trigger.hasStart);

    QCheckBox *end = find("206 :");
    ASSERT_TRUE(end);
    end->click();
    // Dates in the past are not brought back: switching off and on makes them today, while the
    // time of 22:15 stays.
    tab.trigger.startDate = {2020, 1, 1};
    tab.trigger.endDate = {2020, 1, 2};
    end->click();
    end->click();
    EXPECT_EQ(tab.trigger.endDate, QDate::currentDate());
    EXPECT_EQ(tab.trigger.endTime, QTime(22, 15));
    start->click();
    start->click();
    EXPECT_EQ(tab.trigger.startDate, QDate::currentDate());
    EXPECT_FALSE(tab.trigger.hasEnd);
}

TEST(Calendar, TheLastDayOfAShorterMonthIsMeant) {
    CCalendarDlg dialog(kToday);
    dialog.calendar->showNextMonth();
    EXPECT_EQ(dialog.GetDate(), QDate(2030, 4, 30));
    // Going on from 30 April gives 31 May, so the dialog goes by the day it was first given, not
    // by the one last shown.
    dialog.calendar->showNextMonth();
    EXPECT_EQ(dialog.GetDate(), QDate(2030, 5, 31));
}
