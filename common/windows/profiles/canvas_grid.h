#pragma once

#include <QColor>
#include <QRect>
#include <QVector>

class QPainter;
class QPixmap;

// What the canvases have in common on which symbols are selected and moved.

constexpr int kGridStep = 10;

/// The lines that cross `area`, both in units of the canvas; `zoom` makes pixels of them.
void PaintGrid(QPainter &painter, const QRect &area, qreal zoom, const QColor &color);
/// Back to the lines before it.
QPoint SnapToGrid(const QPoint &point);
/// How far something has to move to lie on the canvas.
QPoint ShiftInto(const QRect &canvas, const QRect &rect);

/// The rubber band between a press and the pointer; empty when they are in line.
QRect SpanBand(const QPoint &from, const QPoint &to);
/// What a brush meets on its way, `to` at least: the mouse doesn't tell of each place, and of none before it's a drag.
QVector<QPoint> StrokeTo(const QPoint &from, const QPoint &to, int pace = 1);
void PaintBand(QPainter &painter, const QRect &band, const QPixmap &veil, const QColor &frame);
