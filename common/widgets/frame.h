#pragma once

#include <QBrush>
#include <QPainter>

// Boxes whose lines are as sharp on a high-resolution screen as on any other, and lie within the area.

void DrawFrame(QPainter &painter, const QRect &area, const QColor &color, int thickness = 1);
void DrawBox(QPainter &painter, const QRect &area, const QBrush &fill, const QColor &frame);
