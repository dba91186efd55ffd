#pragma once

#include <QPainter>

// What all sliders of the mapper are painted with.

constexpr int kSliderThickness = 46;  // and the size of the handle
constexpr int kGrooveThickness = 30;

/// A bar with round ends around the line.
void DrawGroove(QPainter &painter, const QLineF &line, double thickness, const QBrush &fill);
void DrawRoundHandle(QPainter &painter, const QPointF &centre, double size, const QColor &color);
/// All hues, from red to red.
QBrush HueGradient(const QLineF &line);
