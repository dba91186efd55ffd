/*
 * Edits a copy of the summer and winter dates, one year at a time, with a calendar for each of the
 * two. The index of the year list is also the index into dates.years, and both calendars write to
 * that entry whenever their selection changes. ShowYear goes the other way and must run after
 * dates or the year has changed.
 */
#include "common/windows/standalone/tabs/summer_dates_dlg.h"

#include <QCalendarWidget>

#include "common/widgets/times/calendar_colors.h"
#include "common/windows/standalone/sa_form.h"

namespace {

constexpr int kFirstYear = CSummerDates::kFirstYear, kLastYear = kFirstYear + CSummerDates::kYears - 1;

}  // namespace

// The caller's defaults are held by reference for the two buttons, so they must outlive the
// dialog. The list opens at the current year, or at the nearest one it has.
CSummerDatesDlg::CSummerDatesDlg(const CSummerDates &first, CSummerDates &defaults, QWidget *parent)
    : QDialog(parent, Qt::Tool),
      dates(first),
      year(Form::List(Form::Numbers(kFirstYear, kLastYear),
                      std::clamp(QDate::currentDate().year(), kFirstYear, kLastYear) - kFirstYear)),
      summer(NewCalendar(&CSummerDates::Year::start)),
      winter(NewCalendar(&CSummerDates::Year::end)) {
    setWindowTitle(Translate(Text::SummerWinterTime));
    QPushButton *apply = Form::Button(Text::ApplyDefaultDates), *save = Form::Button(Text::SaveDefaultDates);
    connect(apply, &QPushButton::clicked, this, [this, &defaults] {
        dates = defaults;
        ShowYear();
    });
    // This writes to the caller's object at once, without waiting for OK.
    connect(save, &QPushButton::clicked, this, [this, &defaults] { defaults = dates; });
    Form::OnChosen(year, this, [this](int) { ShowYear(); });

    auto *grid = new QGridLayout(this);
    grid->addLayout(Form::Row({Form::Label(Text::Year), year, nullptr, apply, save}), 0, 0, 1, 2);
    grid->addWidget(Form::Label(Text::SummerDate), 1, 0, Qt::AlignLeft);
    grid->addWidget(Form::Label(Text::WinterDate), 1, 1, Qt::AlignLeft);
    grid->addWidget(summer, 2, 0);
    grid->addWidget(winter, 2, 1);
    grid->addWidget(SaForm::OkCancel(this), 3, 0, 1, 2);
    grid->setSizeConstraint(QLayout::SetFixedSize);
    ShowYear();
}

// The chosen day goes along when the page is turned.
QCalendarWidget *CSummerDatesDlg::NewCalendar(QDate CSummerDates::Year::*date) {
    auto *calendar = new QCalendarWidget;
    calendar->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    calendar->setDateEditEnabled(false);  // Qt leaks its field for a typed date when the dialog closes over it
    MakeCalendarReadable(*calendar);
    connect(calendar, &QCalendarWidget::selectionChanged, this,
            [=] { dates.years[size_t(year->currentIndex())].*date = calendar->selectedDate(); });
    connect(calendar, &QCalendarWidget::currentPageChanged, this, [calendar](int shownYear, int month) {
        const QDate firstDay(shownYear, month, 1);
        // A shorter month takes its last day: from 31 January to a February of 28 days, min(31,
        // 28) gives the 28th. The new selection then reaches dates through the handler above.
        const int day = std::min(calendar->selectedDate().day(), firstDay.daysInMonth());
        calendar->setSelectedDate(firstDay.addDays(day - 1));
    });
    return calendar;
}

void CSummerDatesDlg::ShowYear() {
    const int shown = kFirstYear + year->currentIndex();
    for (const auto &[calendar, date] :
         {std::pair(summer, dates.Of(shown).start), std::pair(winter, dates.Of(shown).end)}) {
        // A new range can move the selection by itself. Unblocked, the handlers would write that
        // passing date into the year just chosen.
        const QSignalBlocker quiet(calendar);
        // Within one year's range the calendar can't be paged to a date that belongs to another
        // entry.
        calendar->setDateRange(QDate(shown, 1, 1), QDate(shown, 12, 31));
        calendar->setSelectedDate(date);
    }
}
