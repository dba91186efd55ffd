/*
 * Edits when a trigger fires by the calendar: once, from a start with an optional end, or
 * repeatedly in chosen months and on chosen days. Each change of a widget goes through Do, which
 * alters the trigger, by the calendar editor or directly, and then lets ShowAll redraw the whole
 * tab. Redrawing makes the widgets signal again, and isShowing keeps those signals from counting
 * as edits. The two modes have their own time fields but share the start and end time of the
 * trigger; the time fields of a mode that isn't in use are disabled and show midnight.
 */
#include "common/windows/triggers/time_trigger_tab.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/widgets/times/clock_edit.h"
#include "common/windows/triggers/calendar_dlg.h"
#include "common/windows/triggers/calendar_words.h"
#include "common/windows/triggers/trigger_kind_box.h"

namespace {

constexpr int kIcon = 32;
constexpr int kDays = 31;

QLabel *NewIcon(Pic picture) {
    auto *label = new QLabel;
    label->setFixedSize(kIcon, kIcon);
    label->setPixmap(Theme().Picture(picture, kIcon));
    return label;
}

}  // namespace

CTimeTriggerTab::CTimeTriggerTab(const CTimeTrigger &edited)
    : trigger(edited),
      repeat(new QCheckBox(Translate(Text::RepeatEveryYear))),
      dayStart(new QComboBox),
      dayStop(new QComboBox),
      nextMonth(NewIcon(Pic::Warning)),
      dailyStart(new CHMTimeEdit),
      dailyRelease(new CHMTimeEdit),
      releases(new QCheckBox(TriggerLabelText(Text::ReleaseTime))) {
    auto *grid = new QGridLayout;
    grid->setContentsMargins(6, 6, 6, 6);
    grid->setSpacing(6);
    start = AddMoment(grid, Text::StartSchedule, 0);
    end = AddMoment(grid, Text::EndSchedule, 2);
    grid->addWidget(repeat, 2, 0, 1, 4);
    grid->addLayout(MakeDays(), 3, 0, 1, 4);
    grid->addWidget(NewTriggerLabel(Text::StartTime), 4, 0);
    grid->addWidget(dailyStart, 4, 1);
    grid->addWidget(releases, 4, 2, Qt::AlignRight);
    grid->addWidget(dailyRelease, 4, 3);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(4, 4, 4, 4);
    column->addLayout(grid);
    column->addWidget(MakeSummary(), 1);

    // The current time is read at the click, not when the tab is made.
    connect(start.check, &QCheckBox::toggled, this,
            [this](bool on) { Do([&] { editor.SetStart(on, QDateTime::currentDateTime()); }); });
    connect(end.check, &QCheckBox::toggled, this,
            [this](bool on) { Do([&] { editor.SetEnd(on, QDate::currentDate()); }); });
    connect(start.date, &QPushButton::clicked, this,
            [this] { AskDate(trigger.startDate, &CCalendarEditor::SetStartDate); });
    connect(end.date, &QPushButton::clicked, this, [this] { AskDate(trigger.endDate, &CCalendarEditor::SetEndDate); });
    // Both fields set the same start time, as no more than one of them is enabled at a time.
    for (CHMTimeEdit *edit : {start.time, dailyStart}) {
        connect(edit, &CHMTimeEdit::timeChanged, this,
                [this](const QTime &time) { Do([&] { editor.SetStartTime(time); }); });
    }
    for (CHMTimeEdit *edit : {end.time, dailyRelease}) {
        connect(edit, &CHMTimeEdit::timeChanged, this,
                [this](const QTime &time) { Do([&] { editor.SetEndTime(time); }); });
    }
    connect(repeat, &QCheckBox::toggled, this, [this](bool on) { Do([&] { editor.SetRepeat(on); }); });
    connect(releases, &QCheckBox::toggled, this, [this](bool on) { Do([&] { editor.SetReleaseTime(on); }); });
    // Needs all the widgets above, and gives them their first values.
    ShowAll();
}

// Layout

CTimeTriggerTab::Moment CTimeTriggerTab::AddMoment(QGridLayout *grid, Text text, int column) {
    const Moment moment{new QCheckBox(TriggerLabelText(text)), new CHMTimeEdit, new QPushButton(QStringLiteral("..."))};
    moment.date->setFixedHeight(kIcon);
    // Return in a dialog could otherwise press this button and open the calendar.
    moment.date->setAutoDefault(false);
    auto *row = new QHBoxLayout;
    row->setSpacing(2);
    row->addWidget(NewIcon(Pic::Calendar));
    row->addWidget(moment.date, 1);
    grid->addWidget(moment.check, 0, column);
    grid->addWidget(moment.time, 0, column + 1);
    grid->addLayout(row, 1, column, 1, 2);
    return moment;
}

template <size_t Count>
QLayout *CTimeTriggerTab::MakeChecks(const std::array<QString, Count> &names, std::array<QCheckBox *, Count> &checks,
                                     std::function<void(int, bool)> choose) {
    auto *row = new QHBoxLayout;
    row->setSpacing(2);
    for (size_t i = 0; i < Count; i++) {
        checks[i] = new QCheckBox(names[i]);
        // Each box keeps its own index and its own copy of choose, since both are gone when this
        // method ends.
        connect(checks[i], &QCheckBox::toggled, this, [this, i, choose](bool on) { Do([&] { choose(int(i), on); }); });
        row->addWidget(checks[i]);
    }
    return row;
}

QLayout *CTimeTriggerTab::MakeDays() {
    auto *grid = new QGridLayout;
    grid->setSpacing(6);
    // Months count from 0, so the third box, March, sets month 2; in the same way Monday is day 0
    // below.
    grid->addLayout(MakeChecks<12>({"J", "F", "M", "A", "M", "J", "J", "A", "S", "O", "N", "D"}, months,
                                   [this](int month, bool on) { editor.SetMonth(month, on); }),
                    0, 0);
    grid->addLayout(MakeDayRange(), 1, 0);
    grid->addWidget(nextMonth, 0, 1, 2, 1);
    grid->addLayout(MakeChecks<7>({Translate(Text::Monday), Translate(Text::Tuesday), Translate(Text::Wednesday),
                                   Translate(Text::Thursday), Translate(Text::Friday), Translate(Text::Saturday),
                                   Translate(Text::Sunday)},
                                  days, [this](int day, bool on) { trigger.days[size_t(day)] = on; }),
                    2, 0);
    // The sign comes and goes without moving the rest.
    QSizePolicy policy = nextMonth->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    nextMonth->setSizePolicy(policy);
    return grid;
}

QLayout *CTimeTriggerTab::MakeDayRange() {
    struct Bound {
        Text text;
        QComboBox *box;
        quint8 &day;
    };
    auto *row = new QHBoxLayout;
    for (const Bound &bound :
         {Bound{Text::DayStart, dayStart, trigger.dayStart}, Bound{Text::DayStop, dayStop, trigger.dayStop}}) {
        for (int day = 1; day <= kDays; day++) {
            bound.box->addItem(QStringLiteral("%1").arg(day, 2, 10, QLatin1Char('0')));
        }
        // Connected after the entries are in, because the first one added to an empty box becomes
        // current and would pass for an edit. The captured day refers to the trigger's own member,
        // not to bound, which is gone after the loop. Day 1 is stored as 0, and an index of -1
        // also becomes 0 instead of wrapping to 255.
        connect(bound.box, QOverload<int>::of(&QComboBox::currentIndexChanged), this,
                [this, &day = bound.day](int chosen) { Do([&] { day = quint8(std::max(0, chosen)); }); });
        row->addWidget(NewTriggerLabel(bound.text));
        row->addWidget(bound.box, 1);
    }
    return row;
}

QWidget *CTimeTriggerTab::MakeSummary() {
    // In the order of the texts from DescribeCalendar, which ShowSummary puts beside them by
    // index.
    constexpr Pic pictures[] = {Pic::CalendarDates, Pic::CalendarStart, Pic::CalendarEnd, Pic::CalendarMonths,
                                Pic::CalendarDays};
    auto *group = new QGroupBox(Translate(Text::Summary));
    auto *grid = new QGridLayout(group);
    grid->setContentsMargins(10, 10, 10, 10);
    grid->setSpacing(10);
    grid->setColumnStretch(1, 1);
    for (size_t i = 0; i < summary.size(); i++) {
        summary[i] = {NewIcon(pictures[i]), new QLabel};
        grid->addWidget(summary[i].picture, int(i), 0);
        grid->addWidget(summary[i].text, int(i), 1);
    }
    // The empty row below takes up the spare height, so the lines stay together at the top.
    grid->setRowStretch(int(summary.size()), 1);
    return group;
}

// Editing

template <class Edit>
void CTimeTriggerTab::Do(Edit edit) {
    // Redraws after the edit, since one tick can change the mode and with it what is enabled.
    // While ShowAll runs, edits are dropped: a start of 20:30 shows as midnight in the field of
    // the other mode, and that signal would otherwise store midnight.
    if (!isShowing) {
        edit();
        ShowAll();
    }
}

void CTimeTriggerTab::AskDate(const QDate &date, void (CCalendarEditor::*set)(const QDate &)) {
    // A cancelled dialog changes nothing. The method pointer lets start and end share this path.
    CCalendarDlg dialog(date, this);
    if (dialog.exec() == QDialog::Accepted) {
        Do([&] { (editor.*set)(dialog.GetDate()); });
    }
}

namespace {

void ShowTime(CHMTimeEdit *edit, bool isUsed, const QTime &time) {
    // Cuts off seconds: 20:30:15 compares and shows as 20:30, and an invalid time as midnight.
    const QTime shown = isUsed && time.isValid() ? QTime(time.hour(), time.minute()) : QTime(0, 0);
    if (edit->GetTime() != shown) {  // else a time that is being typed would be tidied
        edit->SetTime(shown);
    }
    edit->setEnabled(isUsed);
}

void ShowCheck(QCheckBox *check, bool isUsed, bool isOn) {
    // Clears the tick of a box that isn't in use but not the flag in the trigger, so the tick can
    // come back with the box.
    check->setChecked(isUsed && isOn);
    check->setEnabled(isUsed);
}

}  // namespace

void CTimeTriggerTab::ShowAll() {
    isShowing = true;
    const bool isOnce = editor.GetMode() == CCalendarEditor::Once;
    const bool isRepeated = editor.GetMode() == CCalendarEditor::Repeated;
    // An end counts only together with a start.
    const bool hasEnd = trigger.hasStart && trigger.hasEnd;

    start.check->setChecked(trigger.hasStart);
    ShowTime(start.time, isOnce, trigger.startTime);
    start.date->setEnabled(trigger.hasStart);
    if (trigger.hasStart) {
        start.date->setText(CalendarDateText(trigger.startDate));
    }
    ShowCheck(end.check, trigger.hasStart, trigger.hasEnd);
    ShowTime(end.time, isOnce && hasEnd, trigger.endTime);
    end.date->setEnabled(hasEnd);
    end.date->setText(hasEnd ? CalendarDateText(trigger.endDate) : QStringLiteral("..."));

    ShowCheck(repeat, trigger.hasStart, trigger.repeat);
    for (size_t i = 0; i < months.size(); i++) {
        ShowCheck(months[i], isRepeated, trigger.months[i]);
    }
    for (size_t i = 0; i < days.size(); i++) {
        ShowCheck(days[i], isRepeated, trigger.days[i]);
    }
    for (const auto &[box, day] : {std::pair(dayStart, trigger.dayStart), std::pair(dayStop, trigger.dayStop)}) {
        box->setEnabled(isRepeated);
        // Both days count from 0, so a stored 4 shows "05"; outside the repeated mode the box is
        // blank.
        box->setCurrentIndex(isRepeated ? day : -1);
    }
    nextMonth->setVisible(isRepeated && editor.ReachesNextMonth());
    ShowTime(dailyStart, isRepeated, trigger.startTime);
    ShowCheck(releases, isRepeated, trigger.releaseTime);
    ShowTime(dailyRelease, isRepeated && trigger.releaseTime, trigger.endTime);
    ShowSummary();
    // Cleared last; an early return above would leave the tab deaf to all edits.
    isShowing = false;
}

void CTimeTriggerTab::ShowSummary() {
    const auto texts = DescribeCalendar(trigger);
    for (size_t i = 0; i < summary.size(); i++) {
        summary[i].text->setText(texts[i]);
        // A line without text disappears together with its picture.
        summary[i].text->setVisible(!texts[i].isEmpty());
        summary[i].picture->setVisible(!texts[i].isEmpty());
    }
}
