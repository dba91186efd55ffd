#include "common/widgets/times/calendar_colors.h"

#include <QCalendarWidget>
#include <QHeaderView>
#include <QTableView>
#include <QTextCharFormat>
#include <QToolButton>

void MakeCalendarReadable(QCalendarWidget &calendar) {
    const bool isDark = calendar.palette().color(QPalette::Base).lightness() < 128;
    QTextCharFormat red;
    red.setForeground(isDark ? QColor(255, 128, 116) : QColor(190, 0, 0));
    calendar.setWeekdayTextFormat(Qt::Saturday, red);
    calendar.setWeekdayTextFormat(Qt::Sunday, red);
    // Where letters have a broken scale, its weeks may want more height than it asks for, and the last one is cut off.
    calendar.setMinimumHeight(calendar.minimumSizeHint().height());
    calendar.findChild<QTableView *>()->verticalHeader()->setMinimumSectionSize(0);
    calendar.findChild<QToolButton *>("qt_calendar_monthbutton")->setStyleSheet("::menu-indicator { image: none; }");
}
