/*
 * Builds the check boxes and day lists with which the user picks the months, the week days and the
 * range of days of a calendar trigger. A choice goes out through the callbacks of the base class.
 * Their owner changes its times and passes them to ShowDays, which sets the controls again. The
 * widget keeps no times of its own, so a change made elsewhere shows up only after another
 * ShowDays. The factory functions return the base class, which hides the kind of control from the
 * caller.
 */
#include "common/windows/triggers/calendar/calendar_days.h"

#include "common/base/nth.h"
#include "common/base/shown_time.h"
#include "common/triggers/calendar_times.h"
#include "common/widgets/form.h"
#include "common/widgets/times/clock_edit.h"

namespace {

constexpr int kIcon = 32, kDayListWidth = 80, kGap = 4, kWeekDays = 7, kMonths = 12;

QComboBox *NewDayList() {
    QStringList days;
    for (int day = 1; day <= CCalendarDays::kDaysOfMonth; ++day) {
        days += QString::asprintf("%02d", day);
    }
    QComboBox *list = Form::List(days);
    list->setFixedWidth(kDayListWidth);
    return list;
}

class CCalendarChecks : public CCalendarDays {
public:
    explicit CCalendarChecks(const CalendarSigns &signs)
        : firstDay(NewDayList()), lastDay(NewDayList()), nextMonth(signs.nextMonth) {
        for (const QString &letter : MonthLetters()) {
            AddCheck(months, letter, monthChosen);
        }
        for (int day = 0; day < kWeekDays; ++day) {
            // The texts start with Sunday, the callbacks with Monday: day 0 takes the text one
            // after Sunday, and day 6 gives 7 % 7 = 0, Sunday itself.
            AddCheck(weekDays, Nth(Text::Sunday, (day + 1) % kWeekDays), weekDayChosen);
        }
        Form::OnChosen(firstDay, this, [this](int day) { firstDayChosen(day); });
        Form::OnChosen(lastDay, this, [this](int day) { lastDayChosen(day); });
        nextMonth->setObjectName("ends next month");
        // The sign comes and goes without moving the rest.
        QSizePolicy policy = nextMonth->sizePolicy();
        policy.setRetainSizeWhenHidden(true);
        nextMonth->setSizePolicy(policy);

        auto *grid = new QGridLayout(this);
        grid->setContentsMargins({});
        grid->setSpacing(kGap);
        grid->addLayout(Spread(months), 0, 0);
        grid->addLayout(Form::Row({nullptr, Form::Label(Text::DayStart), firstDay, nullptr, Form::Label(Text::DayStop),
                                   lastDay, nullptr}),
                        1, 0);
        grid->addLayout(Spread(weekDays), 2, 0);
        int row = 0;
        for (QWidget *sign : {signs.months, signs.nextMonth, signs.weekDays}) {
            if (sign) {
                grid->addWidget(sign, row, 1);
            }
            // Counts on without a sign too, so that each sign stays beside its row: months 0,
            // range 1, week days 2.
            row++;
        }
    }

    void ShowDays(const CalendarTimes *times) override {
        // Without times this is a default value that stands in for them, so nothing below reads
        // through the null pointer.
        const CalendarTimes shown = times ? *times : CalendarTimes();
        for (size_t i = 0; i < months.size(); ++i) {
            months[i]->setEnabled(times);
            months[i]->setChecked(times && shown.months[i]);
        }
        for (size_t i = 0; i < weekDays.size(); ++i) {
            weekDays[i]->setEnabled(times);
            weekDays[i]->setChecked(times && shown.days[i]);
        }
        for (const auto &[list, day] : {std::pair(firstDay, shown.dayStart), std::pair(lastDay, shown.dayStop)}) {
            list->setEnabled(times);
            // Index 0 is the 1st of the month; -1 leaves the list blank.
            list->setCurrentIndex(times ? day : -1);
        }
        // A range from the 25th to the 5th has the indexes 24 and 4, and 4 < 24 shows the sign.
        nextMonth->setVisible(times && shown.dayStop < shown.dayStart);
    }

private:
    void AddCheck(std::vector<QCheckBox *> &checks, const Form::CCaption &caption,
                  const std::function<void(int, bool)> &chosen) {
        QCheckBox *check = Form::CheckBox(caption);
        // The signal clicked comes from the user and not from setChecked, so ShowDays causes no
        // callback here. The number is copied before the box joins the list, which makes it the
        // box's index. The callback is held by reference because its owner assigns it after
        // construction; it lives in this object, as long as the connection.
        connect(check, &QCheckBox::clicked, this, [i = int(checks.size()), &chosen](bool on) { chosen(i, on); });
        checks.push_back(check);
    }

    static QLayout *Spread(const std::vector<QCheckBox *> &checks) {
        auto *row = new QHBoxLayout;
        row->setSpacing(0);
        for (QCheckBox *check : checks) {
            row->addWidget(check);
        }
        return row;
    }

    std::vector<QCheckBox *> months, weekDays;
    QComboBox *const firstDay, *const lastDay;
    QWidget *const nextMonth;
};

}  // namespace

QStringList CCalendarDays::MonthLetters() {
    const QLocale locale = TextLocale();
    QStringList letters;
    for (int month = 1; month <= kMonths; ++month) {
        const QString name = locale.standaloneMonthName(month, QLocale::NarrowFormat);
        // A name that begins with a digit is replaced by the bare number, which leaves out the
        // sign for "month" behind it.
        letters += name.front().isDigit() ? QString::number(month) : name;  // Asian months have numbers
    }
    return letters;
}

QStringList CCalendarDays::WeekDayNames() {
    return {Translate(Text::Monday), Translate(Text::Tuesday),  Translate(Text::Wednesday), Translate(Text::Thursday),
            Translate(Text::Friday), Translate(Text::Saturday), Translate(Text::Sunday)};
}

CCalendarDays *NewCalendarChecks(const CalendarSigns &signs) {
    return new CCalendarChecks(signs);
}

CCalendarDays *NewCalendarChecks() {
    auto *warning = new QLabel;
    warning->setFixedSize(kIcon, kIcon);
    warning->setPixmap(Theme().Picture(Pic::Warning, kIcon));
    return NewCalendarChecks({nullptr, warning, nullptr});
}

CClockEdit *NewHourAndMinuteEdit() {
    return new CHMTimeEdit;
}
