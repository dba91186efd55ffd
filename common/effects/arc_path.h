#pragma once

#include <QtCore/QPoint>
#include <QtCore/QVector>

constexpr int kPanTiltSide = 65535;  // both coordinates run from 0 to this

// The closed paths through the control points of a pan/tilt shape. `path` has its final size, a multiple of the number
// of control points.

void MakeStraightPath(const QVector<QPoint> &controls, QVector<QPoint> &path);

/// Circular arcs through the points, with an S where the direction of the turn changes.
void MakeArcPath(const QVector<QPoint> &controls, QVector<QPoint> &path);
