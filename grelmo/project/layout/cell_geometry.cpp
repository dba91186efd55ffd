/*
 * Turns distances into whole cells, and shares out the pitch between cell and gap.
 */
#include "grelmo/project/layout/cell_geometry.h"

#include <algorithm>

namespace {

constexpr double kHair = 0.02;      // cells
constexpr double kMostCells = 1e7;  // keeps sums of a few within an int

int WholeCells(double distance, double pitch) {
    // At a pitch of 0.25, 0.746 is 2.984 cells and counts as 3, while 0.74 gives 2. Without a
    // pitch there are none.
    return pitch > 0 ? int(std::clamp(distance / pitch + kHair, -kMostCells, kMostCells)) : 0;
}

}  // namespace

int CellGeometry::Columns(double distance) const {
    return WholeCells(distance, Pitch().x());
}

int CellGeometry::Rows(double distance) const {
    return WholeCells(distance, Pitch().y());
}

void CellGeometry::SetFlatSpacing(float gap) {
    // Taken before the gap changes: a pitch of 0.25 with a gap of 0.1 leaves cells of 0.15.
    const QVector3D pitch = Pitch();
    spacing = {gap, gap, spacing.z()};
    size = {pitch.x() - gap, pitch.y() - gap, size.z()};
}
