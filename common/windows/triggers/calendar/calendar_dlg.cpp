/*
 * Lets the user pick a date in a month calendar and works out the answer from the selection and
 * the shown page when GetDate is called, so the dialog must still exist then.
 */
#include "common/windows/triggers/calendar/calendar_dlg.h"

#include <QCalendarWidget>
#include <QPushButton>
#include <QVBoxLayout>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/times/calendar_colors.h"

CCalendarDlg::CCalendarDlg(const QDate &date, QWidget *parent)
    : QDialog(parent, Qt::Tool), calendar(new QCalendarWidget) {
    setWindowTitle(Translate(Text::Time));
    calendar->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    calendar->setDateEditEnabled(false);  // Qt leaks its field for a typed date when the dialog closes over it
    MakeCalendarReadable(*calendar);
    calendar->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    // An invalid date, as of a moment that was never set, opens the calendar on today.
    calendar->setSelectedDate(date.isValid() ? date : QDate::currentDate());

    auto *buttons = new CCustomButtonBox;
    connect(buttons->okButton, &QPushButton::pressed, this, &CCalendarDlg::accept);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &CCalendarDlg::reject);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 6);
    column->addWidget(calendar);
    column->addStretch();
    column->addWidget(buttons);
    column->setSizeConstraint(QLayout::SetFixedSize);
}

QDate CCalendarDlg::GetDate() const {
    // Paging to another month can leave the selection behind, so just its day number is used. With
    // the 31st selected and a February of 28 days shown, min(31, 28) - 1 = 27 days are added to
    // the 1st, which gives the 28th.
    const QDate month(calendar->yearShown(), calendar->monthShown(), 1);
    return month.addDays(std::min(calendar->selectedDate().day(), month.daysInMonth()) - 1);
}
