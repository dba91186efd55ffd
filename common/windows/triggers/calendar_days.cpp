/*
 * Offers the months, the range of days and the week days of a calendar trigger as check boxes and
 * two lists. Changes go out through the callbacks of the base class, and ShowDays sets the
 * controls from the times it is given. Its setting of controls sends the same signals as the user
 * does. The owner must therefore assign the callbacks before the first ShowDays and ignore calls
 * that arrive during it.
 */
#include "common/windows/triggers/calendar_days.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>

#include "common/triggers/calendar_times.h"
#include "common/widgets/form.h"
#include "common/widgets/times/clock_edit.h"

namespace {

constexpr int kIcon = 32;

class CCalendarChecks : public CCalendarDays {
public:
    CCalendarChecks() : nextMonth(new QLabel) {
        nextMonth->setFixedSize(kIcon, kIcon);
        nextMonth->setPixmap(Theme().Picture(Pic::Warning, kIcon));
        // The sign comes and goes without moving the rest.
        QSizePolicy policy = nextMonth->sizePolicy();
        policy.setRetainSizeWhenHidden(true);
        nextMonth->setSizePolicy(policy);

        auto *grid = new QGridLayout(this);
        grid->setContentsMargins(0, 0, 0, 0);
        grid->setSpacing(6);
        // The callbacks are still empty here; they are passed by reference, so that what the owner
        // assigns later is what gets called.
        grid->addLayout(NewChecks(MonthLetters(), months, monthChosen), 0, 0);
        auto *range = new QHBoxLayout;
        firstDay = AddDayList(*range, Text::DayStart, firstDayChosen);
        lastDay = AddDayList(*range, Text::DayStop, lastDayChosen);
        grid->addLayout(range, 1, 0);
        // Spans the rows of the months and of the range, so it stands centred beside both.
        grid->addWidget(nextMonth, 0, 1, 2, 1);
        grid->addLayout(NewChecks(WeekDayNames(), weekDays, weekDayChosen), 2, 0);
    }

    void ShowDays(const CalendarTimes *times) override {
        // Disables the whole widget at once while nothing repeats; the boxes are then cleared and
        // the lists left blank.
        setEnabled(times);
        for (size_t i = 0; i < months.size(); i++) {
            months[i]->setChecked(times && times->months[i]);
        }
        for (size_t i = 0; i < weekDays.size(); i++) {
            weekDays[i]->setChecked(times && times->days[i]);
        }
        firstDay->setCurrentIndex(times ? times->dayStart : -1);
        lastDay->setCurrentIndex(times ? times->dayStop : -1);
        // A stop before the start means the next month: from the 25th to the 5th the indexes are
        // 24 and 4.
        nextMonth->setVisible(times && times->dayStop <= times->dayStart);
    }

private:
    QLayout *NewChecks(const QStringList &names, std::vector<QCheckBox *> &checks,
                       const std::function<void(int, bool)> &chosen) {
        auto *row = new QHBoxLayout;
        row->setSpacing(2);
        for (int i = 0; i < names.size(); i++) {
            checks.push_back(new QCheckBox(names[i]));
            // The index is copied, since it changes with the loop. The callback is a member of
            // this object and so outlives the connection.
            connect(checks.back(), &QCheckBox::toggled, this, [i, &chosen](bool on) { chosen(i, on); });
            row->addWidget(checks.back());
        }
        return row;
    }

    QComboBox *AddDayList(QBoxLayout &row, Text label, const std::function<void(int)> &chosen) {
        auto *list = new QComboBox;
        for (int day = 1; day <= kDaysOfMonth; day++) {
            list->addItem(QStringLiteral("%1").arg(day, 2, 10, QLatin1Char('0')));
        }
        // Connected after the list is filled: the first item moves the index from -1 to 0, and
        // that signal would call a function that is still empty, which throws. A list blanked by
        // ShowDays reports -1, which is passed on as 0 so that the callback gets no negative day.
        connect(list, QOverload<int>::of(&QComboBox::currentIndexChanged), this,
                [&chosen](int day) { chosen(std::max(0, day)); });
        row.addWidget(Form::Label(label));
        row.addWidget(list, 1);
        return list;
    }

    std::vector<QCheckBox *> months, weekDays;
    QComboBox *firstDay, *lastDay;
    QLabel *nextMonth;
};

}  // namespace

QStringList CCalendarDays::MonthLetters() {
    // January comes first, as the position of a letter is the month number given to the callback.
    // Letters repeat, so they can't serve to tell months apart.
    return {"J", "F", "M", "A", "M", "J", "J", "A", "S", "O", "N", "D"};
}

QStringList CCalendarDays::WeekDayNames() {
    return {Translate(Text::Monday), Translate(Text::Tuesday),  Translate(Text::Wednesday), Translate(Text::Thursday),
            Translate(Text::Friday), Translate(Text::Saturday), Translate(Text::Sunday)};
}

CCalendarDays *NewCalendarChecks() {
    return new CCalendarChecks;
}

CClockEdit *NewHourAndMinuteEdit() {
    return new CHMTimeEdit;
}
