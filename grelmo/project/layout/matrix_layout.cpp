/*
 * Answers questions about all matrices together: pixels, first channel, cells, the selection of
 * everything and the place in the view. In 3D the matrices are the stages of one body, so flat
 * questions look at the first alone. View offsets depend on the pitch, so cells are changed
 * through SetCells, which moves the matrices along.
 */
#include "grelmo/project/layout/matrix_layout.h"

#include <algorithm>
#include <cmath>

#include "grelmo/effects/matrix_selection.h"
#include "grelmo/project/output/universe_store.h"

namespace {

constexpr int kEditUnitsPerCell = 5;

int FlatMatrixCount(const CMatrixLayout &layout) {
    // Still 0 when a 3D layout has no matrix, so nobody asks for the first.
    return layout.is3D ? std::min(1, layout.matrices.Count()) : layout.matrices.Count();
}

/// In hundredths of a cell: what floats lose would add up while somebody turns the size up and down.
float GrownPlace(float place, float pitch, float newPitch) {
    constexpr double kHundredths = 100;
    // 0.5 at a pitch of 0.25 is 2 cells, and at a new pitch of 0.3 becomes 0.6.
    return float(std::round(double(place) / double(pitch) * kHundredths) / kHundredths * double(newPitch));
}

}  // namespace

qint64 CMatrixLayout::TotalPixelCount() const {
    qint64 count = 0;
    for (const auto &matrix : matrices) {
        // Widened before multiplying, so that a large product can't overflow an int.
        count += qint64(matrix->width) * matrix->height;
    }
    return count;
}

int CMatrixLayout::GetFirstChannel() const {
    // Custom addresses take the place of the matrices' own. With neither, the result is
    // kAllChannels.
    if (!custom3D.addresses.isEmpty()) {
        return *std::min_element(custom3D.addresses.begin(), custom3D.addresses.end());
    }
    int first = kAllChannels;
    for (const auto &matrix : matrices) {
        first = std::min(first, matrix->GetFirstChannel());
    }
    return first;
}

CellCount CMatrixLayout::GetCellCount(const CMatrix &matrix) const {
    if (is3D) {
        return {matrix.width, matrix.height, matrices.Count() / matrix.cellsPerFixture};
    }
    if (matrix.patchKind == PatchKind::Strips) {
        // An edit size that is set wins. Otherwise the offset counts in whole cells: 10 units and
        // a width of 8 make 10 columns.
        return {matrix.editColumns > 0 ? matrix.editColumns : matrix.editOffsetX / kEditUnitsPerCell + matrix.width,
                matrix.editRows > 0 ? matrix.editRows : matrix.editOffsetY / kEditUnitsPerCell + matrix.height};
    }
    return {matrix.width / matrix.cellWidth, matrix.height / matrix.cellHeight};
}

CMatrixSelection CMatrixLayout::WholeSelection() const {
    CMatrixSelection whole;
    AreaParts &parts = whole.areaLists.emplace_back();
    for (int i = 0; i < FlatMatrixCount(*this); ++i) {
        // One area with a part for each flat matrix; their geometry can be worked out only when
        // all are in.
        parts.emplace_back(i, QRect(QPoint(), matrices.At(i)->Size()));
    }
    whole.UpdateGeometry(*this);
    return whole;
}

void CMatrixLayout::SetCells(const CellGeometry &newCells) {
    // Both pitches are needed before `cells` is replaced, since the offsets still follow the old
    // one.
    const QVector3D before = cells.Pitch(), now = newCells.Pitch();
    for (const auto &matrix : matrices) {
        matrix->viewOffsetX = GrownPlace(matrix->viewOffsetX, before.x(), now.x());
        matrix->viewOffsetY = GrownPlace(matrix->viewOffsetY, before.y(), now.y());
    }
    cells = newCells;
}

QPointF CMatrixLayout::Origin() const {
    QPointF origin;
    for (int i = 0; i < FlatMatrixCount(*this); ++i) {
        const QPointF corner(matrices.At(i)->viewOffsetX, -matrices.At(i)->viewOffsetY);
        // The first corner replaces the zero point, which would otherwise win over matrices that
        // all lie right of it or below. Without matrices the zero point is the answer.
        origin = i == 0 ? corner : QPointF(std::min(origin.x(), corner.x()), std::min(origin.y(), corner.y()));
    }
    return origin;
}

QRectF PlaneRectOf(const CMatrix &matrix, const CellGeometry &cells) {
    // Offsets grow upwards but the rectangle's y downwards, so its top is the negated offset.
    return {matrix.viewOffsetX, -matrix.viewOffsetY, matrix.GetViewWidth(cells), matrix.GetViewHeight(cells)};
}
