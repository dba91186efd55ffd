/*
 * Builds the check boxes for months and weekdays and the two lists for the first and last day of
 * the month. User input leaves through the signals of the base class, with an index and the new
 * state. ShowDays goes the other way and fills the controls from the calendar times.
 */
#include "tarvik/windows/standalone/sa_day_boxes.h"

#include "common/base/nth.h"
#include "common/triggers/calendar_times.h"
#include "common/windows/standalone/sa_form.h"

namespace {

constexpr int kWeekDays = 7, kMostDays = 31, kDayListWidth = 80, kGap = 4;

QComboBox *NewDayList() {
    QStringList days;
    for (int day = 1; day <= kMostDays; day++) {
        days += QString::asprintf("%02d", day);
    }
    QComboBox *list = Form::List(days);
    list->setFixedWidth(kDayListWidth);
    return list;
}

QLayout *Spread(const std::vector<QCheckBox *> &boxes) {
    auto *row = new QHBoxLayout;
    row->setSpacing(0);
    for (QCheckBox *box : boxes) {
        row->addWidget(box);
    }
    return row;
}

}  // namespace

CSaDayBoxes::CSaDayBoxes()
    : firstDay(NewDayList()),
      lastDay(NewDayList()),
      nextMonthWarning(SaForm::HelpButton(Help::StopsNextMonth, Text::Help, Pic::Warning)) {
    for (const QString &letter : MonthLetters()) {
        // Read before emplace_back adds the box, so the first box reports month 0 and the twelfth
        // month 11.
        const int month = int(months.size());
        connect(months.emplace_back(new QCheckBox(letter)), &QCheckBox::clicked, this,
                [this, month](bool on) { monthChosen(month, on); });
    }
    for (int day = 0; day < kWeekDays; day++) {
        // The names count from Sunday, the boxes from Monday: day 0 takes name 1, and day 6 takes
        // (6 + 1) % 7 = 0, Sunday.
        connect(weekDays.emplace_back(Form::CheckBox(Nth(Text::Sunday, (day + 1) % kWeekDays))), &QCheckBox::clicked,
                this, [this, day](bool on) { weekDayChosen(day, on); });
    }
    Form::OnChosen(firstDay, this, [this](int day) { firstDayChosen(day); });
    Form::OnChosen(lastDay, this, [this](int day) { lastDayChosen(day); });

    auto *grid = new QGridLayout(this);
    grid->setContentsMargins({});
    grid->setSpacing(kGap);
    grid->addLayout(Spread(months), 0, 0);
    grid->addWidget(SaForm::HelpButton(Help::MonthlyTriggers), 0, 1);
    grid->addLayout(Form::Row({nullptr, Form::Label(Text::DayStart), firstDay, nullptr, Form::Label(Text::DayStop),
                               lastDay, nullptr}),
                    1, 0);
    grid->addWidget(nextMonthWarning, 1, 1);
    grid->setRowMinimumHeight(1, nextMonthWarning->height());
    grid->addLayout(Spread(weekDays), 2, 0);
    grid->addWidget(SaForm::HelpButton(Help::DailyTriggers), 2, 1);
}

void CSaDayBoxes::ShowDays(const CalendarTimes *times) {
    // Without times, a default CalendarTimes supplies the values, while the null pointer itself
    // still goes to SaForm::Show.
    const CalendarTimes shown = times ? *times : CalendarTimes();
    for (size_t i = 0; i < months.size(); i++) {
        SaForm::Show(months[i], times, shown.months[i]);
    }
    for (size_t i = 0; i < weekDays.size(); i++) {
        SaForm::Show(weekDays[i], times, shown.days[i]);
    }
    SaForm::Show(firstDay, times, shown.dayStart);
    SaForm::Show(lastDay, times, shown.dayStop);
    // A span from day 25 to day 5 runs into the next month and brings up the warning; equal days
    // do not.
    nextMonthWarning->setVisible(shown.dayStop < shown.dayStart);
}
