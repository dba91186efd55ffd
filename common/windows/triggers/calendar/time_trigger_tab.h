#pragma once

#include <QWidget>
#include <array>

#include "common/base/texts.h"
#include "common/triggers/time_trigger.h"
#include "common/windows/triggers/calendar/calendar_days.h"
#include "common/windows/triggers/calendar/calendar_editor.h"

class QCheckBox;
class QGridLayout;
class QLabel;
class QPushButton;

/// When the calendar starts and stops a button, with a summary in words.
class CTimeTriggerTab : public QWidget {
    Q_OBJECT
    Q_PROPERTY(QStringList words READ Words USER true)  // its dates stand in no field

public:
    explicit CTimeTriggerTab(const CTimeTrigger &edited, const CalendarLook &look = {});

    /// As in the summary.
    QStringList Words() const;

    CTimeTrigger trigger;  ///< a copy, as the user has edited it

private:
    struct Moment {
        QCheckBox *check;
        CClockEdit *time;
        QPushButton *date;
    };
    struct Row {
        QLabel *picture, *text;
    };

    Moment AddMoment(QGridLayout *grid, Text text, int column);
    void ConnectDays();
    QWidget *MakeSummary();

    /// Runs an edit of the user's, then shows what became of everything. Nothing while the tab shows it.
    template <class Edit>
    void Do(Edit edit);
    void AskDate(const QDate &date, void (CCalendarEditor::*set)(const QDate &));
    void ShowAll();
    void ShowSummary();

    const CalendarLook look;
    CCalendarEditor editor{trigger};
    bool isShowing = false;
    Moment start{}, end{};
    QCheckBox *repeat;
    CCalendarDays *days;
    CClockEdit *dailyStart, *dailyRelease;
    QCheckBox *releases;
    std::array<Row, 5> summary{};
};
