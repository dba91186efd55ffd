/*
 * Edits a copy of a time trigger in a tab and shows the result. Signals of the controls run a
 * small change through Do, which changes the trigger directly or by way of the editor and then has
 * ShowAll set all controls from it. The trigger is thus the one source of what is shown, and a
 * change may touch several fields without knowing their controls. While ShowAll runs, isShowing
 * makes Do ignore the signals that the controls send back. The owner reads the outcome from the
 * public copy.
 */
#include "common/windows/triggers/calendar/time_trigger_tab.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

#include "common/base/shown_time.h"
#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/times/clock_edit.h"
#include "common/windows/triggers/calendar/calendar_dlg.h"
#include "common/windows/triggers/calendar/calendar_words.h"
#include "common/windows/triggers/trigger_kind_box.h"

namespace {

constexpr int kIcon = 32;

QLabel *NewIcon(Pic picture) {
    auto *label = new QLabel;
    label->setFixedSize(kIcon, kIcon);
    label->setPixmap(Theme().Picture(picture, kIcon));
    return label;
}

}  // namespace

// The look is declared before the controls and so is copied first; the initializers below already
// call its factory functions.
CTimeTriggerTab::CTimeTriggerTab(const CTimeTrigger &edited, const CalendarLook &calendarLook)
    : trigger(edited),
      look(calendarLook),
      repeat(new QCheckBox(Translate(Text::RepeatEveryYear))),
      days(look.newDays()),
      dailyStart(look.newTimeEdit()),
      dailyRelease(look.newTimeEdit()),
      releases(new QCheckBox(TriggerLabelText(look.dailyRelease))) {
    dailyRelease->setObjectName("daily release");
    auto *grid = new QGridLayout;
    grid->setContentsMargins(6, 6, 6, 6);
    grid->setSpacing(6);
    start = AddMoment(grid, Text::StartSchedule, 0);
    end = AddMoment(grid, Text::EndSchedule, 2);
    grid->addWidget(repeat, 2, 0, 1, 4);
    // Has to come before ShowAll at the end, because a days widget may call back as soon as it is
    // shown new days.
    ConnectDays();
    grid->addWidget(days, 3, 0, 1, 4);
    grid->addWidget(NewTriggerLabel(look.dailyStart), 4, 0);
    grid->addWidget(dailyStart, 4, 1);
    grid->addWidget(releases, 4, 2, Qt::AlignRight);
    grid->addWidget(dailyRelease, 4, 3);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(4, 4, 4, 4);
    column->addLayout(grid);
    if (look.hasSummary) {
        column->addWidget(MakeSummary(), 1);
    } else {
        column->addStretch();
    }

    // What is switched on again begins anew: it starts now, and ends today.
    connect(start.check, &QCheckBox::toggled, this, [this](bool on) {
        Do([&] {
            // SetStart keeps a valid date, so it is cleared to make the start move to now. The end
            // is switched off along with it, as it belonged to the old start.
            trigger.startDate = {};
            trigger.hasEnd = false;
            editor.SetStart(on, QDateTime::currentDateTime());
        });
    });
    connect(end.check, &QCheckBox::toggled, this, [this](bool on) {
        Do([&] {
            // Cleared for the same reason, so that SetEnd takes today. For a single start it also
            // sets midnight, which then lies before the start: with a start today at 14:05 the end
            // becomes 14:06.
            trigger.endDate = {};
            editor.SetEnd(on, QDate::currentDate());
        });
    });
    connect(start.date, &QPushButton::clicked, this,
            [this] { AskDate(trigger.startDate, &CCalendarEditor::SetStartDate); });
    connect(end.date, &QPushButton::clicked, this, [this] { AskDate(trigger.endDate, &CCalendarEditor::SetEndDate); });
    // Both fields stand for the same start time, one for a single start and one for a repetition;
    // ShowAll enables at most one of them. The two end fields below share the end time likewise.
    for (CClockEdit *edit : {start.time, dailyStart}) {
        connect(edit, &CClockEdit::timeChanged, this,
                [this](const QTime &time) { Do([&] { trigger.startTime = time; }); });
    }
    for (CClockEdit *edit : {end.time, dailyRelease}) {
        connect(edit, &CClockEdit::timeChanged, this,
                [this](const QTime &time) { Do([&] { trigger.endTime = time; }); });
    }
    // Order is restored when a time has been entered, not at each change: on the way to 18:00 a
    // field may pass through times before the start. The daily fields aren't needed here, as a
    // repetition may end at an earlier time than it starts.
    for (CClockEdit *edit : {start.time, end.time}) {
        connect(edit, &CClockEdit::timeEntered, this, [this] { Do([this] { editor.KeepEndBehindStart(); }); });
    }
    connect(repeat, &QCheckBox::toggled, this, [this](bool on) { Do([&] { editor.SetRepeat(on); }); });
    connect(releases, &QCheckBox::toggled, this, [this](bool on) { Do([&] { editor.SetReleaseTime(on); }); });
    // The signals are connected by now, but ShowAll blocks their edits, so filling the controls
    // leaves the trigger as it was given.
    ShowAll();
}

// Layout

CTimeTriggerTab::Moment CTimeTriggerTab::AddMoment(QGridLayout *grid, Text text, int column) {
    const Moment moment{new QCheckBox(TriggerLabelText(text)), look.newTimeEdit(),
                        new QPushButton(QStringLiteral("..."))};
    moment.date->setFixedHeight(kIcon);
    // In a dialog Enter would otherwise press this button and open the calendar.
    moment.date->setAutoDefault(false);
    auto *row = new QHBoxLayout;
    row->setSpacing(2);
    row->addWidget(NewIcon(Pic::Calendar));
    row->addWidget(moment.date, 1);
    // A moment takes two columns and two rows: check box and time above, the date across both
    // below. The start uses columns 0 and 1, the end 2 and 3.
    grid->addWidget(moment.check, 0, column);
    grid->addWidget(moment.time, 0, column + 1);
    grid->addLayout(row, 1, column, 1, 2);
    return moment;
}

void CTimeTriggerTab::ConnectDays() {
    // The numbers count from 0 and go into the trigger unchanged. Just the months need the editor,
    // since clearing the last one ends the repetition; the others affect no other field.
    days->monthChosen = [this](int month, bool on) { Do([&] { editor.SetMonth(month, on); }); };
    days->weekDayChosen = [this](int day, bool on) { Do([&] { trigger.days[size_t(day)] = on; }); };
    days->firstDayChosen = [this](int day) { Do([&] { trigger.dayStart = quint8(day); }); };
    days->lastDayChosen = [this](int day) { Do([&] { trigger.dayStop = quint8(day); }); };
}

QWidget *CTimeTriggerTab::MakeSummary() {
    // In the order of the texts from DescribeCalendar, because ShowSummary pairs them by index.
    constexpr Pic pictures[] = {Pic::CalendarDates, Pic::CalendarStart, Pic::CalendarEnd, Pic::CalendarMonths,
                                Pic::CalendarDays};
    auto *group = new QGroupBox(Translate(Text::Summary));
    auto *grid = new QGridLayout(group);
    grid->setContentsMargins(10, 10, 10, 10);
    grid->setSpacing(10);
    grid->setColumnStretch(1, 1);
    for (size_t i = 0; i < summary.size(); ++i) {
        summary[i] = {NewIcon(pictures[i]), new QLabel};
        grid->addWidget(summary[i].picture, int(i), 0);
        grid->addWidget(summary[i].text, int(i), 1);
    }
    // The empty row below takes the spare height and keeps the five rows together at the top.
    grid->setRowStretch(int(summary.size()), 1);
    return group;
}

// Editing

template <class Edit>
void CTimeTriggerTab::Do(Edit edit) {
    // Setting a check box in ShowAll emits toggled and leads back here. Without this test,
    // switching the start off would uncheck the repetition on screen, and that signal would clear
    // it in the trigger too.
    if (!isShowing) {
        edit();
        ShowAll();
    }
}

void CTimeTriggerTab::AskDate(const QDate &date, void (CCalendarEditor::*set)(const QDate &)) {
    const CModalGuard guard;
    CCalendarDlg dialog(date, this);
    // The setter is called after the dialog has closed but while it still exists, as GetDate reads
    // its calendar. Both setters put the end behind the start again. Cancel changes nothing.
    if (dialog.exec() == QDialog::Accepted) {
        Do([&] { (editor.*set)(dialog.GetDate()); });
    }
}

namespace {

void ShowTime(CClockEdit *edit, bool isUsed, const QTime &time) {
    // Seconds are left out, so 14:05:37 is compared and shown as 14:05. A field that isn't in use
    // shows 00:00, whatever the trigger holds.
    const QTime shown = isUsed && time.isValid() ? QTime(time.hour(), time.minute()) : QTime(0, 0);
    if (edit->GetTime() != shown) {  // else a time that is being typed would be tidied
        edit->SetTime(shown);
    }
    edit->setEnabled(isUsed);
}

void ShowCheck(QCheckBox *check, bool isUsed, bool isOn) {
    // Unused boxes look unchecked while the trigger keeps its value, which shows again once the
    // box is in use.
    check->setChecked(isUsed && isOn);
    check->setEnabled(isUsed);
}

}  // namespace

void CTimeTriggerTab::ShowAll() {
    isShowing = true;
    const bool isOnce = editor.GetMode() == CCalendarEditor::Once;
    const bool isRepeated = editor.GetMode() == CCalendarEditor::Repeated;
    // The trigger can still have an end while it has no start; it counts here only with one.
    const bool hasEnd = trigger.hasStart && trigger.hasEnd;

    start.check->setChecked(trigger.hasStart);
    ShowTime(start.time, isOnce, trigger.startTime);
    start.date->setEnabled(trigger.hasStart);
    // Without a start the button keeps its last text and is merely disabled.
    if (trigger.hasStart) {
        start.date->setText(ShownDate(trigger.startDate));
    }
    ShowCheck(end.check, trigger.hasStart, trigger.hasEnd);
    ShowTime(end.time, isOnce && hasEnd, trigger.endTime);
    end.date->setEnabled(hasEnd);
    end.date->setText(hasEnd ? ShownDate(trigger.endDate) : QStringLiteral("..."));

    ShowCheck(repeat, trigger.hasStart, trigger.repeat);
    // Null blanks the day controls; the choices themselves stay in the trigger for the next
    // repetition.
    days->ShowDays(isRepeated ? &trigger : nullptr);
    ShowTime(dailyStart, isRepeated, trigger.startTime);
    ShowCheck(releases, isRepeated, trigger.releaseTime);
    ShowTime(dailyRelease, isRepeated && trigger.releaseTime, trigger.endTime);
    if (look.hasSummary) {
        ShowSummary();
    }
    isShowing = false;
}

QStringList CTimeTriggerTab::Words() const {
    // Made from the trigger and not from the labels, so it works for a look without a summary.
    // Empty texts are included, which keeps the positions fixed.
    const auto words = DescribeCalendar(trigger);
    return {words.begin(), words.end()};
}

void CTimeTriggerTab::ShowSummary() {
    const auto texts = DescribeCalendar(trigger);
    for (size_t i = 0; i < summary.size(); ++i) {
        summary[i].text->setText(texts[i]);
        // A text that doesn't apply takes its picture with it, so no lone icon remains.
        summary[i].text->setVisible(!texts[i].isEmpty());
        summary[i].picture->setVisible(!texts[i].isEmpty());
    }
}
