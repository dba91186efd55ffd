#pragma once

#include <QColor>

#include "common/base/color_math.h"

/// The colour that a screen shows. White light is mixed in where the colour has a white part.
inline QColor DisplayColor(const Rgbw &color, bool withWhite) {
    const Rgbw shown = withWhite ? RgbwDisplayColor(color) : color;
    return QColor(shown.red, shown.green, shown.blue);
}
