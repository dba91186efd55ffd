#pragma once

#include <QColor>
#include <QLine>
#include <QRect>

class QPainter;

/// An upright slider that a control of the scenes panel paints on itself, with its number above it.
struct CustomSlider {
    static constexpr int kWidth = 34;

    /// From 0 to the maximum.
    QLine Groove() const;
    QPoint Handle() const;
    int ValueAt(double y) const;
    void Paint(QPainter &painter) const;

    QRect rect;
    int value = 0;
    int maximum = 255;
    QColor color;
    bool isHue = false;  // shows all hues, and no number
};
