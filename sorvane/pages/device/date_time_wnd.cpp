/*
 * Lets the user pick a date and time or follow the computer's clock, with one switch deciding
 * which of the two is read. The calendar holds the date: the month and year editors turn it, and
 * its selectionChanged writes back into them, so the three agree. A timer of one second redraws
 * the text, which shows the time that GetDateTime would hand out at that moment.
 */
#include "sorvane/pages/device/date_time_wnd.h"
#include "common/base/shown_time.h"

#include <QCalendarWidget>
#include <QTextCharFormat>

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {
namespace {

constexpr int kFirstYear = 2000, kLastYear = 3000;

}  // namespace

CDateTimeWnd::CDateTimeWnd(QWidget *parent)
    : QWidget(parent),
      text(NewLabel({}, 24, this)),
      manualSwitch(new CSwitchIconCtrl(ControlSize(), Icon::DateTime, tr("Set the time by hand"), this)),
      timeEdit(new CTimeEdit(this)),
      month(new CValueEdit(1, 12, tr("Month"), this)),
      year(new CValueEdit(kFirstYear, kLastYear, tr("Year"), this)),
      calendar(new QCalendarWidget(this)) {
    calendar->setLocale(QLocale(QLocale::English));  // as all else here, but the week begins as the user knows it
    calendar->setFirstDayOfWeek(QLocale::system().firstDayOfWeek());
    calendar->setNavigationBarVisible(false);
    calendar->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    calendar->setDateRange({kFirstYear, 1, 1}, {kLastYear, 12, 31});
    calendar->setFont(BoldFont(12));
    for (const Qt::DayOfWeek day : {Qt::Saturday, Qt::Sunday}) {
        calendar->setWeekdayTextFormat(day, {});  // red is hard to read on the dark
    }
    setLayout(
        Column({text, manualSwitch->NamedRow(), timeEdit, Row({month, year}, Margin()), {calendar, 1}}, Margin()));

    // Turning to another month selects day 1, which any month has: from 31 January, a step to
    // month 2 gives 1 February, where keeping the day would make an invalid date.
    const auto turnCalendar = [this] { calendar->setSelectedDate({year->GetValue(), month->GetValue(), 1}); };
    connect(month, &CStepNumberEdit::valueChanged, this, turnCalendar);
    connect(year, &CStepNumberEdit::valueChanged, this, turnCalendar);
    connect(calendar, &QCalendarWidget::selectionChanged, this, [this] {
        month->SetValue(calendar->selectedDate().month(), false);
        year->SetValue(calendar->selectedDate().year(), false);
        Refresh();
    });
    connect(timeEdit, &CClockEdit::timeChanged, this, &CDateTimeWnd::Refresh);
    connect(manualSwitch, &CSwitchCtrl::stateChanged, this, &CDateTimeWnd::Refresh);
    connect(&clock, &QTimer::timeout, this, &CDateTimeWnd::Refresh);
    clock.start(1000);
    // Comes after the connections above, because SetDateTime leaves the month and year editors to
    // the calendar's selectionChanged.
    SetDateTime({QDate(2020, 1, 1), QTime(0, 0), Qt::UTC});
    Refresh();
}

void CDateTimeWnd::SetDateTime(const QDateTime &time) {
    timeEdit->SetTime(time.time());
    calendar->setSelectedDate(time.date());
}

QDateTime CDateTimeWnd::GetDateTime() {
    // Read once, so that the editors and the caller get the same time even if the clock ticks in
    // between.
    const QDateTime time = ChosenTime();
    SetDateTime(time);
    return time;
}

QDateTime CDateTimeWnd::ChosenTime() const {
    // A time set by hand is tagged as UTC, so no daylight-saving rule of this computer can shift
    // it, such as 02:30 in the night when clocks go forward.
    return manualSwitch->State() ? QDateTime(calendar->selectedDate(), timeEdit->GetTime(), Qt::UTC)
                                 : QDateTime::currentDateTime();
}

void CDateTimeWnd::Refresh() {
    for (QWidget *editor : std::initializer_list<QWidget *>{timeEdit, month, year, calendar}) {
        editor->setEnabled(manualSwitch->State());
    }
    const QDateTime time = ChosenTime();
    text->setText(ShownDate(time.date()) + QLocale::c().toString(time.time(), QStringLiteral("  /  hh:mm:ss")));
}

}  // namespace sorvane
