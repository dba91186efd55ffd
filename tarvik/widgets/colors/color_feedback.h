#pragma once

#include <QVector>

#include "common/base/color_math.h"

/// A level that goes back to the controllers which drive the colours of the selected fixtures.
struct ColorFeedback {
    int channelType;
    int set;  // 0 for the first colour of a fixture, 1 for the second
    quint8 level;
};

/// A fixture may have a second colour, and white light.
QVector<ColorFeedback> GetColorFeedback(const Rgbw &first, const Rgbw &second, bool hasSecond, bool hasWhite);
/// Component 0 to 3: red, green, blue, white. Nothing for others.
QVector<ColorFeedback> GetComponentFeedback(int component, quint8 first, quint8 second, bool hasSecond);
