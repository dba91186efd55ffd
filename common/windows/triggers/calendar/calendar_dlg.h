#pragma once

#include <QDate>
#include <QDialog>

class QCalendarWidget;

/// Asks for a date. After exec() has returned Accepted, GetDate() is the answer.
class CCalendarDlg : public QDialog {
    Q_OBJECT

public:
    explicit CCalendarDlg(const QDate &date, QWidget *parent = nullptr);

    /// The chosen day in the month that is shown; that month's last day where it is shorter.
    QDate GetDate() const;

    QCalendarWidget *calendar;
};
