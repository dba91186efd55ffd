#pragma once

#include <QtCore/QRect>

#include "grelmo/project/forward.h"

/// A rectangle of cells on one matrix: one part of an area of a selection.
class CMatrixArea {
public:
    CMatrixArea() = default;
    CMatrixArea(int matrix, int left, int right, int top, int bottom)
        : matrix(matrix), left(left), right(right), top(top), bottom(bottom) {}
    CMatrixArea(int matrix, const QRect &rect) : matrix(matrix) { SetRect(rect); }

    /// Where it lies on its matrix.
    QRect GetRect() const { return {QPoint(left, top), QPoint(right, bottom)}; }
    void SetRect(const QRect &rect) { rect.getCoords(&left, &top, &right, &bottom); }
    /// Where it lies in the picture of an area of several parts.
    QRect GetOffsetRect() const { return {offset, GetRect().size()}; }
    /// Where it lies among all matrices.
    QRect GetGlobalRect() const { return {globalPosition, GetRect().size()}; }
    bool Contains(double x, double y) const { return x >= left && x <= right && y >= top && y <= bottom; }

    /// Does nothing when the layout has no such matrix.
    void UpdateViewRect(const CMatrixLayout &layout);

    int matrix = 0;
    int left = 0, right = 0, top = 0, bottom = 0;  // inclusive

    // Set by CMatrixSelection::UpdateGeometry.
    QPoint offset, globalPosition;  // pixels
    QRectF viewRect;                // view units, y downwards
};
