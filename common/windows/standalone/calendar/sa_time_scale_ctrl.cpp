/*
 * Holds the period, the cursor and the part in view, and converts between places and pixels for
 * itself and the rows below. Start and Shown derive the part in view from the thumb; ToX and
 * MoveCursor use them in opposite directions. Changes of date, view and cursor end in Changed,
 * which repaints and emits the signal that the rows and the panel follow.
 */
#include "common/windows/standalone/calendar/sa_time_scale_ctrl.h"

#include <QLocale>
#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/theme.h"

namespace {

constexpr int kHeight = 39;
constexpr int kLongTick = 5, kShortTick = 3, kLabelGap = 4;
constexpr QPoint kCursorTip(10, 22);
constexpr int kMonths = 12, kHalves = 2;

}  // namespace

CSaTimeScaleCtrl::CSaTimeScaleCtrl() {
    setFixedHeight(kHeight);
    SetDate(period.date);
}

void CSaTimeScaleCtrl::Changed() {
    update();
    emit changed();
}

void CSaTimeScaleCtrl::SetView(SaPeriod::View view) {
    period.view = view;
    thumb.SetZoom(100);
    // Comes after the new view is set, since PlaceOf measures the cursor's place by it.
    SetDate(period.date);
}

void CSaTimeScaleCtrl::SetDate(const QDate &date) {
    period.date = date;
    cursorPlace = period.PlaceOf(date, 0);
    Changed();
}

// The ends of the thumb take room, but stand for no time.

double CSaTimeScaleCtrl::Start() const {
    // If kMinThumb were 20 on a bar of 1000 pixels, a left edge at 245 would start a quarter into
    // the period, 245 of 980.
    return double(period.Length()) * thumb.ThumbLeft() / std::max(thumb.Width() - CTimeView::kMinThumb, 1);
}

double CSaTimeScaleCtrl::Shown() const {
    // A thumb over the whole bar covers Width() less kMinThumb, which makes Shown the full length.
    // The minimum of 1 below keeps ToX from dividing by zero.
    const int covered = thumb.ThumbRight() + 1 - thumb.ThumbLeft() - CTimeView::kMinThumb;
    return double(period.Length()) * std::max(covered, 1) / std::max(thumb.Width() - CTimeView::kMinThumb, 1);
}

int CSaTimeScaleCtrl::ToX(qint64 place) const {
    return int((double(place) - Start()) * width() / Shown());
}

void CSaTimeScaleCtrl::MoveCursor(int x) {
    // A drag may leave the widget, so x is held inside it. The cursor keeps the exact place, while
    // the date is the day that DateAt finds for it.
    cursorPlace = std::min(qint64(Start() + std::clamp(x, 0, width() - 1) * Shown() / width()), period.Length() - 1);
    period.date = period.DateAt(cursorPlace);
    Changed();
}

void CSaTimeScaleCtrl::resizeEvent(QResizeEvent *) {
    // Asked before the width changes, so that a ruler that showed the whole period goes on doing
    // so.
    const bool showedAll = thumb.Zoom() == 100;
    thumb.SetWidth(width());
    if (showedAll) {
        thumb.SetZoom(100);
    }
    Changed();
}

void CSaTimeScaleCtrl::mousePressEvent(QMouseEvent *event) {
    // The press decides for the whole drag whether cursor or thumb moves, wherever the mouse goes
    // before the release.
    holdsCursor = event->pos().y() >= CZoomBar::kHeight;
    holdsCursor ? MoveCursor(event->pos().x()) : bar.Press(event->pos().x());
}

void CSaTimeScaleCtrl::mouseMoveEvent(QMouseEvent *event) {
    if (holdsCursor) {
        MoveCursor(event->pos().x());
    } else if (bar.Move(event->pos().x())) {
        Changed();
    }
}

void CSaTimeScaleCtrl::mouseReleaseEvent(QMouseEvent *) {
    holdsCursor = false;
    bar.Release();
}

void CSaTimeScaleCtrl::paintEvent(QPaintEvent *) {
    const CTheme &theme = Theme();
    QPainter painter(this);
    QLinearGradient gradient(0, CZoomBar::kHeight, 0, height());
    gradient.setColorAt(0, theme.Color(Col::RulerLowerTop));
    gradient.setColorAt(1, theme.Color(Col::RulerLowerBottom));
    painter.fillRect(rect(), gradient);
    painter.fillRect(0, height() - 1, width(), 1, theme.Color(Col::RulerTicks));
    bar.Paint(painter);
    PaintTicks(painter);
    painter.drawPixmap(QPoint(CursorX(), height() - 1) - kCursorTip, theme.Picture(Pic::RulerCursor));
}

QString CSaTimeScaleCtrl::Label(qint64 place) const {
    if (period.view == SaPeriod::Day) {
        return TickText(int(place));
    }
    const QLocale locale;
    if (period.view == SaPeriod::Year) {
        return locale.monthName(period.DateAt(place).month(), QLocale::ShortFormat);
    }
    // DateAt would stop at the last day of the month. In a 28-day February, the place 28 days in
    // is labelled as 1 March, not as a second 28th.
    const QDate day = period.FirstDay().addDays(place / kDayMs);
    return QStringLiteral("%1 %2").arg(locale.dayName(day.dayOfWeek(), QLocale::ShortFormat)).arg(day.day());
}

void CSaTimeScaleCtrl::PaintTicks(QPainter &painter) const {
    qint64 step = period.view == SaPeriod::Year ? period.Length() / kMonths : kDayMs;
    int divisions = kHalves;
    if (period.view == SaPeriod::Day) {
        const TickStep ticks = ChooseTickStep(int(Shown()), false);
        step = ticks.ms;
        divisions = ticks.divisions;
    }
    const int bottom = height() - 1;
    painter.setPen(Theme().Color(Col::RulerTicks));
    painter.setFont(QFont(QStringLiteral("Arial"), 7));
    int freeFrom = 0;  // labels that would run into the one before are left out
    // Begins at the multiple of step at or before the left edge, so that the short ticks of a
    // partly hidden interval are drawn too.
    for (qint64 place = qint64(Start()) / step * step; place < period.Length() && ToX(place) < width(); place += step) {
        const int x = ToX(place);
        painter.drawLine(x, bottom - kLongTick, x, bottom);
        for (int i = 1; i < divisions; ++i) {
            const int between = ToX(place + step * i / divisions);
            painter.drawLine(between, bottom - kShortTick, between, bottom);
        }
        const QString label = Label(place);
        const int labelWidth = painter.fontMetrics().horizontalAdvance(label);
        // Centred on the tick, but at least 2 pixels from the edge. For a tick left of the view
        // the result is x itself, which is below freeFrom, so that label is left out.
        const int left = std::max(x - labelWidth / 2, x < 0 ? x : kLabelGap / 2);
        if (left >= freeFrom) {
            painter.drawText(left, bottom - kLongTick - kLabelGap, label);
            freeFrom = left + labelWidth + 1;
        }
    }
}
