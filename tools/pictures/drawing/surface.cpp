/*
 * Holds the colours of the skins and paints raised parts with colours that the caller passes in.
 * The palettes are static, so a reference to one stays valid.
 */
#include "tools/pictures/drawing/surface.h"

const Surface &SkinSurface(int skin) {
    static const Surface light = {"#FAFAFA", "#B4B4B4", "#5A5A5A", "#8C8C8C", "#646464", "#F5B482", "#E67846"};
    static const Surface dark = {"#828282", "#464646", "#0F0F0F", "#121212", "#6E6E6E", "#6982FF", "#3246C8"};
    static const Surface night = {"#544644", "#261F1E", "#0F0A0A", "#120C0C", "#6E3732", "#F03228", "#8C0F0A"};
    // A number other than 1 or 3 gets the dark skin.
    return skin == 1 ? light : skin == 3 ? night : dark;
}

void DrawRaised(QPainter &painter, const QRectF &area, double radius, const QColor &light, const QColor &shade,
                const QColor &edge) {
    // Half a unit inwards, the edge line of width 1 stays within the area.
    const QRectF body = area.adjusted(0.5, 0.5, -0.5, -0.5);
    QLinearGradient fill(body.topLeft(), body.bottomLeft());
    fill.setColorAt(0, light);
    fill.setColorAt(1, shade);
    painter.setPen(QPen(edge, 1));
    painter.setBrush(fill);
    painter.drawRoundedRect(body, radius, radius);
    painter.setPen(QPen(QColor(255, 255, 255, 70), 1));
    // Starts and ends a radius away from the sides, so that it misses the round corners.
    painter.drawLine(body.topLeft() + QPointF(radius, 1), body.topRight() + QPointF(-radius, 1));
}
