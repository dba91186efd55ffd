#pragma once

#include <QColor>
#include <QPainter>
#include <array>

/// Paints a colour preset. The type is its number of colours, 1 to 4 (-2 stands for 2); others paint nothing. One or
/// two colours can also fill a circle.
void DrawColorPreset(QPainter &painter, const QRect &area, const QColor &frame, int type,
                     const std::array<QColor, 4> &colors, bool round);
