/*
 * Paints a frame with the background, so that callers set only the cells that differ.
 */
#include "tarvik/effects/frames/frame_painter.h"

#include <algorithm>

Rgbw *CFramePainter::Background(int frame, int count, bool reversed) {
    Rgbw *colors = Frame(frame, count, reversed);
    std::fill_n(colors, cells, Color(0));
    return colors;
}
