#pragma once

#include <QDateTime>
#include <QTimer>
#include <QWidget>

class QCalendarWidget;
class QLabel;

namespace sorvane {

class CSwitchIconCtrl;
class CTimeEdit;
class CValueEdit;

/// The time to give to a device: that of this computer, or with the switch on one that the user sets.
class CDateTimeWnd : public QWidget {
    Q_OBJECT

public:
    explicit CDateTimeWnd(QWidget *parent);

    /// Into the editors.
    void SetDateTime(const QDateTime &time);
    /// The computer's time also goes into the editors, for the user to go on from it.
    QDateTime GetDateTime();

private:
    QDateTime ChosenTime() const;
    void Refresh();

    QLabel *text;
    CSwitchIconCtrl *manualSwitch;
    CTimeEdit *timeEdit;
    CValueEdit *month, *year;
    QCalendarWidget *calendar;
    QTimer clock;
};

}  // namespace sorvane
