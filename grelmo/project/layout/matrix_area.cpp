/*
 * Works out where an area is drawn from its matrix's place and the pitch.
 */
#include "grelmo/project/layout/matrix_area.h"

#include "grelmo/project/layout/matrix_layout.h"

void CMatrixArea::UpdateViewRect(const CMatrixLayout &layout) {
    const CMatrix *owner = layout.matrices.At(matrix);
    if (!owner) {
        return;
    }
    const double pitchX = layout.cells.Pitch().x(), pitchY = layout.cells.Pitch().y();
    // The last cell adds its size but no gap: columns 2 to 4 at pitch 0.25 and size 0.2 are 0.7
    // wide. The matrix's y offset points upwards, hence the minus.
    viewRect = QRectF(owner->viewOffsetX + pitchX * left, pitchY * top - owner->viewOffsetY,
                      pitchX * (right - left) + layout.cells.size.x(), pitchY * (bottom - top) + layout.cells.size.y());
}
