#pragma once

#include <QtGui/QPainter>

#include "grelmo/project/scenes/transition.h"

/// One frame of a transition, to be drawn on a transparent image of the pictures' size.
struct BlendFrame {
    QPainter &painter;
    const QImage &from, &to;
    int kind;
    int number;               // at least 1
    float progress;           // 0 to 1
    bool isCut;               // `to` may be transparent around a shape, where `from` has to stay
    const QImage &shapeMask;  // may be null
    QImage &scratch;
};

/// A kind that the family doesn't have shows `to` at once.
void DrawBlend(TransitionFamily family, const BlendFrame &frame);
