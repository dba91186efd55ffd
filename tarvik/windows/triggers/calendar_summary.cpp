/*
 * Shows a calendar's times as five rows, each with an icon and a wrapped text. The constructor
 * builds the labels once; ShowTimes then only refills the texts and hides the rows that have
 * nothing to say, so it can run again after an edit. Labels, icons and texts belong together by
 * their index alone, so their orders must match.
 */
#include "tarvik/windows/triggers/calendar_summary.h"

#include "common/widgets/form.h"
#include "common/windows/triggers/calendar/calendar_words.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kLeastWidth = 200;
// Dates, start, end, days of the month, days of the week.
constexpr Icon16 kIcons[] = {Icon16::Clock, Icon16::Play, Icon16::Stop, Icon16::Loops, Icon16::Check};

}  // namespace

CCalendarSummary::CCalendarSummary(const CalendarTimes &times) {
    auto *grid = new QGridLayout;
    for (size_t row = 0; row < lines.size(); ++row) {
        auto *icon = new QLabel(this), *words = new QLabel(this);
        Form::Follow(icon, [icon, row] { icon->setPixmap(CSkinManager::Picture(kIcons[row])); });
        words->setWordWrap(true);
        grid->addWidget(icon, int(row), 0);
        grid->addWidget(words, int(row), 1);
        lines[row] = {icon, words};
    }
    grid->setColumnStretch(1, 1);
    // The empty row behind the last line takes the spare height, so the lines stay together at the
    // top.
    grid->setRowStretch(int(lines.size()), 1);
    Form::MakeGroup(this, Text::Time, grid);
    setMinimumWidth(kLeastWidth);
    ShowTimes(times);
}

void CCalendarSummary::ShowTimes(const CalendarTimes &times) {
    const auto texts = DescribeCalendar(times);
    for (size_t row = 0; row < lines.size(); ++row) {
        lines[row].words->setText(texts[row]);
        lines[row].words->setHidden(texts[row].isEmpty());
        lines[row].icon->setHidden(texts[row].isEmpty());
    }
}
