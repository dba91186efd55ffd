#pragma once

#include <QColor>

/// The wanted colour for a text on this ground; white or black where it would have less contrast than about 4.5 to 1.
/// Users give scenes and buttons any colour.
QColor ReadableOn(const QColor &ground, const QColor &wanted);
