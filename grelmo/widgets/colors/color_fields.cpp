/*
 * Converts between pixels and colour levels for the picking fields, and paints them. A press
 * becomes levels through FieldLevelsAt, and levels become the ring's place through FieldCursor;
 * both let the second level grow upwards although y grows downwards. Painting a field lays
 * gradients over each other, then the frame, then the ring.
 */
#include "grelmo/widgets/colors/color_fields.h"

#include "common/widgets/frame.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kRing = 4;
constexpr int ColorTriple::*kChannels[] = {&ColorTriple::first, &ColorTriple::second, &ColorTriple::third};

void Shade(QPainter &painter, const QRect &field, const QPoint &from, const QPoint &to, const QColor &first,
           const QColor &last) {
    QLinearGradient fade(from, to);
    fade.setColorAt(0, first);
    fade.setColorAt(1, last);
    painter.fillRect(field, fade);
}

void DrawRing(QPainter &painter, const QPoint &cursor, bool onDark) {
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(onDark ? Qt::white : Qt::black);
    painter.setBrush(Qt::NoBrush);
    painter.drawEllipse(cursor, kRing, kRing);
}

}  // namespace

QPoint FieldLevelsAt(const QRect &field, const QPoint &point) {
    // A point outside counts as the nearest edge, so a drag may leave the field. In one 200 wide
    // and high, a point 50 from the left and the top gives 50 * 255 / 200 = 63 and 255 - 63 = 192.
    const QPoint inside = point - field.topLeft();
    return {qBound(0, inside.x(), field.width() - 1) * 255 / std::max(1, field.width()),
            255 - qBound(0, inside.y(), field.height() - 1) * 255 / std::max(1, field.height())};
}

QPoint FieldCursor(const QRect &field, const QPoint &levels) {
    // Kept far enough inside for the whole ring to fit: in a width of 200, level 255 would be at
    // 200 and is put at 195.
    return field.topLeft() +
           QPoint(qBound(kRing, field.width() * levels.x() / 255, field.width() - 1 - kRing),
                  qBound(kRing, field.height() * (255 - levels.y()) / 255, field.height() - 1 - kRing));
}

void PickInField(CHueWheel &color, const QRect &field, const QPoint &point) {
    const QPoint levels = FieldLevelsAt(field, point);
    color.SetHsv({color.Hsv().first, levels.x(), levels.y()});
}

QPoint FieldCursor(const QRect &field, const CHueWheel &color) {
    return FieldCursor(field, QPoint(color.Hsv().second, color.Hsv().third));
}

void PaintField(QPainter &painter, const QRect &field, const CHueWheel &color) {
    // White to the pure hue, then black fading upwards to transparent over it: saturation grows to
    // the right, value upwards. The modulo is needed because fromHsv takes hues up to 359 only.
    Shade(painter, field, field.topLeft(), field.topRight(), Qt::white,
          QColor::fromHsv(color.Hsv().first % 360, 255, 255));
    Shade(painter, field, field.bottomLeft(), field.topLeft(), Qt::black, Qt::transparent);
    DrawFrame(painter, field, CSkinManager::Color(SkinColor::FieldOutline));
    const QPoint cursor = FieldCursor(field, color);
    DrawRing(painter, cursor, cursor.y() > field.center().y());
}

void PaintWheel(QPainter &painter, const CHueWheel &color) {
    const QPoint reach(color.Radius(), color.Radius());
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(QRect(color.Centre() - reach, QSize(2, 2) * color.Radius()),
                       CSkinManager::Picture(CommonPicture::ColorWheel));
    DrawRing(painter, color.Cursor(), false);
}

void PaintWhiteField(QPainter &painter, const QRect &field, const QPoint &levels, const QColor &cold,
                     const QColor &hot) {
    constexpr int kDark = 255 / 5;
    const QColor clear(255, 255, 255, 0);
    // Cold grows to the right on black, hot is laid over it upwards, and the last pass whitens the
    // corner where both are high.
    Shade(painter, field, field.bottomLeft(), field.bottomRight(), Qt::black, cold);
    Shade(painter, field, field.bottomLeft(), field.topLeft(), clear, hot);
    Shade(painter, field, field.bottomLeft(), field.topRight(), clear, Qt::white);
    DrawFrame(painter, field, CSkinManager::Color(SkinColor::FieldOutline));
    // Only near the black corner is the ring white: levels 51 and 51 get a white one, 60 and 10 a
    // black one.
    DrawRing(painter, FieldCursor(field, levels), levels.x() <= kDark && levels.y() <= kDark);
}

void SetRgbChannel(CHueWheel &color, int channel, int level) {
    ColorTriple rgb = color.Rgb();
    rgb.*kChannels[channel] = level;
    color.SetRgb(rgb);
}

int RgbChannel(const CHueWheel &color, int channel) {
    return color.Rgb().*kChannels[channel];
}
