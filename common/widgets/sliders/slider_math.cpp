/*
 * Converts between values and pixels by the distance from the minimum's end, which makes both
 * directions of a track work alike. The two are not exact inverses: with 0 to 3 on 100 pixels,
 * value 1 lies at pixel 33, which reads back as 0.
 */
#include "common/widgets/sliders/slider_math.h"

#include <QtGlobal>

int ValueToPixel(int value, int minimum, int maximum, int atMin, int atMax) {
    if (value <= minimum || maximum <= minimum) {
        return atMin;
    }
    // Values may be milliseconds of a long video: their products need 64 bits.
    const qint64 length = qAbs(atMax - atMin);
    // On pixels 0 to 99, value 5 of 0 to 10 lands on 50; value 10 would land on 100 and is cut to
    // 99.
    const qint64 way = (qint64(value) - minimum) * (length + 1) / (qint64(maximum) - minimum);
    const int distance = int(qMin(way, length));
    return atMax > atMin ? atMin + distance : atMin - distance;
}

int PixelToValue(int pixel, int minimum, int maximum, int atMin, int atMax) {
    const int distance = atMax > atMin ? pixel - atMin : atMin - pixel;
    const int length = qAbs(atMax - atMin);
    if (distance <= 0) {
        return minimum;
    }
    if (distance >= length) {
        return maximum;
    }
    return int(minimum + (qint64(maximum) - minimum) * distance / (length + 1));
}
