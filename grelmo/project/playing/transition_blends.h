#pragma once

#include <QtGui/QPainter>

#include "grelmo/project/scenes/transition.h"

/// One frame of a transition, to be drawn on a transparent image of the pictures' size.
struct BlendFrame {
    QPainter &painter;
    const QImage &from, &to;  // `to` may be transparent in places, where `from` has to stay
    int kind;
    int number;               // at least 1
    float progress;           // 0 to 1
    const QImage &shapeMask;  // may be null
    QImage &scratch;
};

/// A kind that the family doesn't have shows `to` at once.
void DrawBlend(TransitionFamily family, const BlendFrame &frame);
