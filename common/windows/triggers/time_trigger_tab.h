#pragma once

#include <QWidget>
#include <array>

#include "common/base/texts.h"
#include "common/triggers/time_trigger.h"
#include "common/windows/triggers/calendar_editor.h"

class CHMTimeEdit;
class QCheckBox;
class QComboBox;
class QGridLayout;
class QLabel;
class QLayout;
class QPushButton;

/// When the calendar starts and stops a button, with a summary in words.
class CTimeTriggerTab : public QWidget {
    Q_OBJECT

public:
    explicit CTimeTriggerTab(const CTimeTrigger &edited);

    CTimeTrigger trigger;  ///< a copy, as the user has edited it

private:
    struct Moment {
        QCheckBox *check;
        CHMTimeEdit *time;
        QPushButton *date;
    };
    struct Row {
        QLabel *picture, *text;
    };

    Moment AddMoment(QGridLayout *grid, Text text, int column);
    QLayout *MakeDays();
    QLayout *MakeDayRange();
    QWidget *MakeSummary();
    template <size_t Count>
    QLayout *MakeChecks(const std::array<QString, Count> &names, std::array<QCheckBox *, Count> &checks,
                        std::function<void(int, bool)> choose);

    /// Runs an edit of the user's, then shows what became of everything. Nothing while the tab shows it.
    template <class Edit>
    void Do(Edit edit);
    void AskDate(const QDate &date, void (CCalendarEditor::*set)(const QDate &));
    void ShowAll();
    void ShowSummary();

    CCalendarEditor editor{trigger};
    bool isShowing = false;
    Moment start{}, end{};
    QCheckBox *repeat;
    std::array<QCheckBox *, 12> months{};
    std::array<QCheckBox *, 7> days{};
    QComboBox *dayStart, *dayStop;
    QLabel *nextMonth;
    CHMTimeEdit *dailyStart, *dailyRelease;
    QCheckBox *releases;
    std::array<Row, 5> summary{};
};
