/*
 * Paints the pieces that the sliders share, each function working on the painter it is given and
 * leaving its pen, brush and render hints changed. A groove is a line widened into a rounded bar,
 * and a handle is a skin picture with a coloured disc and a grey ring on top.
 */
#include "grelmo/widgets/sliders/round_parts.h"

#include "grelmo/widgets/skin_manager.h"

void DrawGroove(QPainter &painter, const QLineF &line, double thickness, const QBrush &fill) {
    const double radius = thickness / 2;
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(CSkinManager::Color(SkinColor::SliderOutline));
    painter.setBrush(fill);
    // The line has no height or runs upwards for some sliders, hence normalized(). From (23, 23)
    // to (177, 23) with thickness 30, the bar covers 8 to 192 across and 8 to 38 down.
    painter.drawRoundedRect(QRectF(line.p1(), line.p2()).normalized().adjusted(-radius, -radius, radius, radius),
                            radius, radius);
}

void DrawRoundHandle(QPainter &painter, const QPointF &centre, double size, const QColor &color) {
    const double radius = size / 2;
    const QPixmap picture = CSkinManager::Picture(SliderPiece::RoundHandle);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.drawPixmap(QRectF(centre.x() - radius, centre.y() - radius, size, size), picture, picture.rect());
    painter.setPen(Qt::NoPen);
    painter.setBrush(color);
    painter.drawEllipse(centre, radius * 0.7, radius * 0.7);
    painter.setPen(QPen(Qt::gray, 2));
    painter.setBrush(Qt::NoBrush);
    painter.drawEllipse(centre, radius - 1, radius - 1);
}

QBrush HueGradient(const QLineF &line) {
    QLinearGradient hues(line.p1(), line.p2());
    for (int sixth = 0; sixth <= 6; ++sixth) {
        // Hues go from 0 to 359, so the last stop, 6 * 60 = 360, wraps to 0.
        hues.setColorAt(sixth / 6.0, QColor::fromHsv(sixth * 60 % 360, 255, 255));
    }
    return hues;
}
