/*
 * Small geometry and painting helpers without state, for the grid, for keeping things on the
 * canvas, and for strokes and rubber bands.
 */
#include "common/windows/profiles/canvas_grid.h"

#include <QPainter>

#include "common/widgets/frame.h"

void PaintGrid(QPainter &painter, const QRect &area, qreal zoom, const QColor &color) {
    // Rounded outwards, so that lines reach the area's edge at a fractional zoom.
    const QRect pixels = QRectF(area.topLeft() * zoom, QSizeF(area.size()) * zoom).toAlignedRect();
    // Starts at the line at or before the area, yet never at 0: a left edge of 37 starts at 30,
    // one of 4 at 10.
    for (int x = std::max(area.left() / kGridStep, 1) * kGridStep; x <= area.right(); x += kGridStep) {
        painter.fillRect(qRound(x * zoom), pixels.top(), 1, pixels.height(), color);
    }
    for (int y = std::max(area.top() / kGridStep, 1) * kGridStep; y <= area.bottom(); y += kGridStep) {
        painter.fillRect(pixels.left(), qRound(y * zoom), pixels.width(), 1, color);
    }
}

QPoint SnapToGrid(const QPoint &point) {
    // The remainder has the sign of the coordinate: 37 becomes 30, but -7 becomes 0, not -10.
    return {point.x() - point.x() % kGridStep, point.y() - point.y() % kGridStep};
}

QPoint ShiftInto(const QRect &canvas, const QRect &rect) {
    // On a canvas from 0 to 99, a rectangle from 95 to 104 moves by -5. If it sticks out at both
    // ends, the left or top edge wins.
    const auto shift = [](int toStart, int toEnd) { return toStart > 0 ? toStart : std::min(toEnd, 0); };
    return {shift(canvas.left() - rect.left(), canvas.right() - rect.right()),
            shift(canvas.top() - rect.top(), canvas.bottom() - rect.bottom())};
}

QRect SpanBand(const QPoint &from, const QPoint &to) {
    return {std::min(from.x(), to.x()), std::min(from.y(), to.y()), std::abs(to.x() - from.x()),
            std::abs(to.y() - from.y())};
}

QVector<QPoint> StrokeTo(const QPoint &from, const QPoint &to, int pace) {
    const QPoint way = to - from;
    // The longer axis sets the number of steps, and pace must not be 0. From 0, 0 to 7, 3 at pace
    // 2 there are three: 2, 1 then 5, 2 then 7, 3. The start is left out.
    const int steps = std::max({1, std::abs(way.x()) / pace, std::abs(way.y()) / pace});
    QVector<QPoint> places;
    for (int step = 1; step <= steps; ++step) {
        places.append(from + way * step / steps);
    }
    return places;
}

void PaintBand(QPainter &painter, const QRect &band, const QPixmap &veil, const QColor &frame) {
    if (!band.isEmpty()) {
        painter.drawPixmap(band, veil);
        DrawFrame(painter, band, frame);
    }
}
