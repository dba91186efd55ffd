#pragma once

#include <QVector>

#include "tools/pictures/drawing/surface.h"

// Parts of sliders, rulers and direction pads.

enum End { kFirst, kBody, kLast };

/// A piece of a groove. `start` is how far the groove keeps from an end that holds an arrow or a number.
void DrawGroove(QPainter &p, const QRectF &piece, Qt::Orientation way, End end, double thickness, double start,
                const Surface &surface);
/// What the hand takes: a raised part with a line that shows the value.
void DrawHandle(QPainter &p, const QRectF &piece, Qt::Orientation way, const Surface &surface);
void DrawMarker(QPainter &p, const QRectF &piece, const QColor &color, bool pause);
/// Nine pieces in a row: three of the thumb, track, cursor, and four markers.
void DrawRulerPieces(QPainter &p, const QRect *pieces, const Surface &surface);

/// An arrow or the dot of the middle, in the area that reacts to the mouse.
struct Arm {
    QRectF area;
    int degrees;  // 0 points up; -1 for the dot
};
void DrawPad(QPainter &p, const QVector<Arm> &arms, int lit, const Surface &surface);
