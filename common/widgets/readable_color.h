#pragma once

#include <QColor>

/// From 1 for the same colour to 21 for black on white.
double Contrast(const QColor &a, const QColor &b);

/// The wanted colour for a text on this ground; white or black where it would have less contrast than about 4.5 to 1.
/// Users give scenes and buttons any colour.
QColor ReadableOn(const QColor &ground, const QColor &wanted);
