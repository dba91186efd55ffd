#pragma once

#include "grelmo/effects/matrix_selection.h"

/// Draws a selection: each band from a press to its release is one area. The cells that it covers are marked in the
/// project's highlight images. Points lie in the plane.
class CRubberBand {
public:
    /// `adds`: the areas that were drawn before stay.
    void Begin(const QPointF &point, bool adds);
    void MoveTo(const QPointF &point, bool keepsShapeAspect);
    /// What was drawn becomes the current selection; all matrices, if that is nothing.
    void End();

    /// Null while none is drawn.
    QRectF Rect() const { return band; }

private:
    void MarkCells();

    QPointF start;
    QRectF band;
    std::vector<AreaParts> earlier;
    CMatrixSelection drawn;  // not the project's own: a trigger may start a scene on that at any time
};
