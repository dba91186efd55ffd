#pragma once

#include <QtCore/QVector>
#include <tuple>
#include <vector>

#include "common/base/owned_list.h"
#include "grelmo/effects/matrix.h"
#include "grelmo/project/layout/cell_geometry.h"

/// No project has more pixels in all its matrices.
constexpr qint64 kMostPixels = 16'000'000;
/// Nor a wider or higher matrix: QPainter ends here.
constexpr int kLongestSide = 32767;

/// What the custom patch window needs to show a hand-made volume again.
struct Custom3DLayout {
    QVector<int> addresses;  // absolute channels
    QVector<QPoint> positions;
    std::vector<QVector<bool>> stages;  // for each stage, which of the positions hold a fixture
};

/// How many fixtures a matrix, or the volume, has along each axis.
struct CellCount {
    int columns = 0, rows = 0, stages = 1;

    bool operator==(const CellCount &other) const {
        return std::tie(columns, rows, stages) == std::tie(other.columns, other.rows, other.stages);
    }
};

/// Where the matrix lies in the flat view, in view units with y downwards.
QRectF PlaneRectOf(const CMatrix &matrix, const CellGeometry &cells);

/// The matrices of a project and the space in which they lie. Everything else names a matrix by its index in this list.
/// After a change of the project's own layout, call CProject::UpdateMatrices.
class CMatrixLayout {
public:
    qint64 TotalPixelCount() const;
    /// The lowest absolute channel of the patch; kAllChannels without one.
    int GetFirstChannel() const;
    CellCount GetCellCount(const CMatrix &matrix) const;
    /// One area with a part for each matrix; in 3D mode only for the first, as all stages are alike.
    CMatrixSelection WholeSelection() const;
    /// The matrices keep their places, counted in cells.
    void SetCells(const CellGeometry &newCells);
    /// The top left corner of that area, in view units.
    QPointF Origin() const;

    OwnedList<CMatrix> matrices;
    CellGeometry cells;
    bool is3D = false;        // the matrices are the stages of one volume
    int xyWay = 0, zWay = 8;  // the volume's wiring, see wiring.h
    Custom3DLayout custom3D;
};
