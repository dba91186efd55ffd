#pragma once

#include <QDialog>

#include "common/standalone/summer_dates.h"

class QCalendarWidget;
class QComboBox;

/// Edits, year by year, when summer time begins and ends.
class CSummerDatesDlg : public QDialog {
public:
    /// What the user saves as defaults stays so, also when he cancels.
    CSummerDatesDlg(const CSummerDates &dates, CSummerDates &defaults, QWidget *parent);

    const CSummerDates &Dates() const { return dates; }

private:
    QCalendarWidget *NewCalendar(QDate CSummerDates::Year::*date);
    void ShowYear();

    CSummerDates dates;
    QComboBox *const year;
    QCalendarWidget *const summer, *const winter;
};
