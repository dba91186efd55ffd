/*
 * Translates between points on a round picker and colours. SetRgb and SetHsv each derive the other
 * form at once, so a change must go through one of them.
 */
#include "common/widgets/colors/hue_wheel.h"

#include <QtMath>

void CHueWheel::SetLayout(const QPoint &wheelCentre, int wheelRadius, int cursorMargin) {
    centre = wheelCentre;
    radius = wheelRadius;
    margin = cursorMargin;
}

bool CHueWheel::Contains(const QPoint &point) const {
    return PointDistance(point, centre) <= radius;
}

QPoint CHueWheel::Cursor() const {
    return AngleToPoint(hsv.first, hsv.second, radius, margin, centre);
}

void CHueWheel::PickAt(const QPoint &point) {
    // Angles may be negative: -90 degrees become 270.
    const int degrees = int(qRadiansToDegrees(PointAngle(point, centre)));
    // Halfway out, 40 of 80 pixels, gives 127; a wheel without a layout yet has radius 0 and gives
    // 0.
    const int saturation = radius > 0 ? int(PointDistance(point, centre) * 255.0 / radius) : 0;
    SetHsv({degrees < 0 ? degrees + 360 : degrees, qMin(saturation, 255), hsv.third ? hsv.third : 255});
}

void CHueWheel::SetRgb(const ColorTriple &color) {
    rgb = color;
    hsv = RgbToHsvDegrees(rgb);
}

void CHueWheel::SetHsv(const ColorTriple &color) {
    hsv = color;
    rgb = HsvToRgbDegrees(hsv);
}

QColor CHueWheel::BrightColor() const {
    const ColorTriple bright = HsvToRgbDegrees({hsv.first, hsv.second, 255});
    return QColor(bright.first, bright.second, bright.third);
}
