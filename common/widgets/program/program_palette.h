#pragma once

#include <QPalette>

/// For text fields, lists, buttons and all else that a skin doesn't draw itself. `field` is the ground of fields and
/// lists.
QPalette MakeProgramPalette(const QColor &ground, const QColor &text, const QColor &field, const QColor &highlight);

QColor ColorBetween(const QColor &a, const QColor &b);
