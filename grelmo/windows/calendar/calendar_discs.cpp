/*
 * Sets a disc of months, a range of days and a disc of week days side by side and links them to a
 * schedule. ShowDays writes a schedule into the selectors, whose setters emit nothing, so showing
 * one isn't mistaken for a choice. Clicks travel the other way, from the selectors' signals to the
 * inherited calls such as monthChosen.
 */
#include "grelmo/windows/calendar/calendar_discs.h"

#include "common/triggers/calendar_times.h"
#include "common/widgets/form.h"
#include "grelmo/widgets/entries/number_entries.h"
#include "grelmo/windows/calendar/sa_day_selector.h"
#include "grelmo/windows/calendar/sa_pie_chart_selector.h"

#include <QHBoxLayout>

CCalendarDiscs::CCalendarDiscs(QWidget *monthsHelp, QWidget *weekHelp)
    : months(new CSaPieChartSelector(MonthLetters())),
      range(new CSaDaySelector),
      weekDays(new CSaPieChartSelector(WeekDayNames())) {
    months->setObjectName("months");
    weekDays->setObjectName("week days");
    QHBoxLayout *row = Form::Row({nullptr, months, nullptr, range, nullptr, weekDays, nullptr});
    if (monthsHelp && weekHelp) {
        row->insertWidget(row->indexOf(months) + 1, monthsHelp, 0, Qt::AlignTop);
        // The index is looked up again, because the first insertion has moved the week disc along
        // by one.
        row->insertWidget(row->indexOf(weekDays), weekHelp, 0, Qt::AlignTop);
        row->setContentsMargins({});
    }
    setLayout(row);
    Form::Follow(this, [this] { weekDays->SetLabels(WeekDayNames()); });
    connect(months, &CSaPieChartSelector::stateChanged, this, [this](int month, bool on) { monthChosen(month, on); });
    connect(weekDays, &CSaPieChartSelector::stateChanged, this, [this](int day, bool on) { weekDayChosen(day, on); });
    connect(range, &CSaDaySelector::startDayChanged, this, [this](int day) { firstDayChosen(day); });
    connect(range, &CSaDaySelector::stopDayChanged, this, [this](int day) { lastDayChosen(day); });
}

// Null means there is no schedule: the selectors are disabled, the sectors switched off and the
// range set to none.
void CCalendarDiscs::ShowDays(const CalendarTimes *times) {
    for (QWidget *selector : std::initializer_list<QWidget *>{months, range, weekDays}) {
        selector->setEnabled(times);
    }
    // The default object supplies the array sizes for the loops; the test of times below keeps its
    // contents from being shown.
    const CalendarTimes shown = times ? *times : CalendarTimes();
    for (size_t month = 0; month < shown.months.size(); ++month) {
        months->SetState(int(month), times && shown.months[month]);
    }
    for (size_t day = 0; day < shown.days.size(); ++day) {
        weekDays->SetState(int(day), times && shown.days[day]);
    }
    range->SetDays(times ? shown.dayStart : -1, times ? shown.dayStop : -1);
}

// The look holds functions rather than widgets: a call makes a new selector, without help buttons,
// or a new editor of hours and minutes.
CalendarLook MapperCalendarLook() {
    return {[]() -> CCalendarDays * { return new CCalendarDiscs; },
            []() -> CClockEdit * {
                return new CCustomTimeEdit({kHourField, kMinuteField}, true);
            },
            Text::StartSchedule, Text::EndSchedule, false};
}
