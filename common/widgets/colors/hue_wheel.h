#pragma once

#include <QColor>
#include <QPoint>

#include "common/base/color_math.h"

/// A colour and its place on a round hue/saturation picker. Not a widget: whoever shows a wheel holds one. The colour
/// as red, green and blue and the same as hue, saturation and value always agree.
class CHueWheel {
public:
    /// In pixels. The cursor stays by the margin inside the rim.
    void SetLayout(const QPoint &wheelCentre, int wheelRadius, int cursorMargin);

    QPoint Centre() const { return centre; }
    int Radius() const { return radius; }
    bool Contains(const QPoint &point) const;
    /// Where the colour lies.
    QPoint Cursor() const;

    /// Takes hue and saturation from a point; those beyond the rim are saturated. Black becomes bright.
    void PickAt(const QPoint &point);

    void SetRgb(const ColorTriple &color);
    void SetHsv(const ColorTriple &color);
    const ColorTriple &Rgb() const { return rgb; }
    /// Hue in degrees.
    const ColorTriple &Hsv() const { return hsv; }
    QColor Color() const { return QColor(rgb.first, rgb.second, rgb.third); }
    /// The same hue and saturation at full brightness.
    QColor BrightColor() const;

private:
    QPoint centre;
    int radius = 0;
    int margin = 0;
    ColorTriple rgb{255, 255, 255};
    ColorTriple hsv{0, 0, 255};
};
