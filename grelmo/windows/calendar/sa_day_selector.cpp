/*
 * Draws the days as a grid below two squares and turns clicks into a range. The squares set
 * editsStart, which decides whether a click on a day moves the start or the stop, and which holds
 * until the other square is clicked. A stop before the start is valid: the range then runs into
 * the next month, and a warning picture appears that explains this when clicked.
 */
#include "grelmo/windows/calendar/sa_day_selector.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/calendar/selector_colors.h"

namespace {

constexpr QSize kSize(160, 132);
constexpr int kDays = 31, kDaysInRow = 8, kCell = 20, kDaysTop = 52, kCaptionLeft = 29, kTextPixels = 11;
constexpr QRect kStartSquare(0, 0, kCell, kCell), kStopSquare(0, 26, kCell, kCell), kWarning(128, 7, 32, 32);
constexpr QRgb kStartColor = qRgb(45, 215, 105), kStopColor = qRgb(230, 75, 60);

void PaintSquare(QPainter &painter, const QRect &square, QRgb color, Text caption, bool isEdited) {
    painter.setPen(QPen(isEdited ? QColor(Qt::white) : QColor(kSelectorPen), 2));
    painter.setBrush(QColor(color));
    // A pen of width 2 straddles the outline, so the rectangle is drawn one pixel further in to
    // stay within its square.
    painter.drawRect(square.adjusted(1, 1, -1, -1));
    painter.setPen(Qt::white);
    painter.drawText(QRect(kCaptionLeft, square.top(), kSize.width() - kCaptionLeft, kCell), Qt::AlignVCenter,
                     Translate(caption));
}

}  // namespace

CSaDaySelector::CSaDaySelector(QWidget *parent) : QWidget(parent) {
    setFixedSize(kSize);
}

QRect CSaDaySelector::DayRect(int day) {
    // Day 10 is in column 2 of row 1, so its cell starts at x = 40, y = 72. mousePressEvent
    // reverses this sum, so the two must change together.
    return {day % kDaysInRow * kCell, kDaysTop + day / kDaysInRow * kCell, kCell, kCell};
}

QRect CSaDaySelector::SquareOf(bool start) {
    return start ? kStartSquare : kStopSquare;
}

void CSaDaySelector::SetDays(int start, int stop) {
    startDay = start;
    stopDay = stop;
    update();
}

QColor CSaDaySelector::ColorOf(int day) const {
    // If both ends fall on the same day, the colour of the stop wins.
    if (day == startDay || day == stopDay) {
        return day == stopDay ? kStopColor : kStartColor;
    }
    const bool isBehindStart = day > startDay, isBeforeStop = day < stopDay;
    // A range over the month's end needs one condition, a plain one both: from 27 to 3, the days
    // 28 to 30 and 0 to 2 lie within. With both ends at -1 no day is before the stop, so none is
    // lit.
    const bool isWithin = ReachesNextMonth() ? isBehindStart || isBeforeStop : isBehindStart && isBeforeStop;
    return isWithin && day < kDays ? kSelectorOn : kSelectorOff;
}

void CSaDaySelector::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    QFont font(QStringLiteral("Arial"), -1, QFont::Bold);
    font.setPixelSize(kTextPixels);
    painter.setFont(font);
    PaintSquare(painter, kStartSquare, kStartColor, Text::DayStart, editsStart);
    PaintSquare(painter, kStopSquare, kStopColor, Text::DayStop, !editsStart);
    if (ReachesNextMonth()) {
        painter.drawPixmap(kWarning, CSkinManager::Picture(Icon32::Warning));
    }
    painter.setPen(QPen(QColor(kSelectorPen), 2));
    for (int day = 0; day <= kDays; ++day) {  // one more fills the last row
        painter.setBrush(ColorOf(day));
        painter.drawRect(DayRect(day));
        painter.drawText(DayRect(day), Qt::AlignCenter, day < kDays ? QString::number(day + 1) : QString());
    }
}

void CSaDaySelector::mousePressEvent(QMouseEvent *event) {
    const QPoint point = event->pos();
    // The point (45, 75) gives row 1 and column 2, thus day 10. Points above the grid are sorted
    // out first, since integer division rounds towards zero and would put those just above it in
    // row 0.
    const int day = point.y() < kDaysTop ? -1 : (point.y() - kDaysTop) / kCell * kDaysInRow + point.x() / kCell;
    if (kStartSquare.contains(point) || kStopSquare.contains(point)) {
        editsStart = kStartSquare.contains(point);
        update();
    } else if (day >= 0 && day < kDays && editsStart) {
        SetDays(day, stopDay);
        emit startDayChanged(day);
    } else if (day >= 0 && day < kDays) {
        SetDays(startDay, day);
        emit stopDayChanged(day);
    } else if (ReachesNextMonth() && kWarning.contains(point)) {
        ShowInformation(this, Translate(Text::Help), TranslateHelp(Help::StopsNextMonth));
    }
}
