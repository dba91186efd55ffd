/*
 * Draws frames as four filled bars, with no pen whose width could reach beyond the area.
 */
#include "common/widgets/frame.h"

void DrawFrame(QPainter &painter, const QRect &area, const QColor &color, int thickness) {
    // The side bars fit between the other two, so a translucent colour isn't laid twice on the
    // corners: height 10 and thickness 1 leave 8.
    const int inner = area.height() - 2 * thickness;
    painter.fillRect(area.left(), area.top(), area.width(), thickness, color);
    painter.fillRect(area.left(), area.bottom() + 1 - thickness, area.width(), thickness, color);
    painter.fillRect(area.left(), area.top() + thickness, thickness, inner, color);
    painter.fillRect(area.right() + 1 - thickness, area.top() + thickness, thickness, inner, color);
}

void DrawBox(QPainter &painter, const QRect &area, const QBrush &fill, const QColor &frame) {
    painter.fillRect(area, fill);
    DrawFrame(painter, area, frame);
}
