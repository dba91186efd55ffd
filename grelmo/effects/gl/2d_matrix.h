#pragma once

#include <QtCore/QRectF>
#include <optional>

#include "grelmo/effects/gl/3d_object.h"
#include "grelmo/project/forward.h"
#include "grelmo/project/layout/cell_geometry.h"

/// Column and row of each cell of a matrix that has cells only at some places; nothing for a full grid.
using CellList = std::optional<std::vector<QPointF>>;

std::vector<QPointF> PatchedCells(const CMatrix &matrix);

/// Calls visit(cell) in the order of the list, or column by column.
template <class Visit>
void ForEachCell(const QSize &size, const CellList &cells, const Visit &visit) {
    if (cells) {
        std::for_each(cells->begin(), cells->end(), visit);
        return;
    }
    for (int column = 0; column < size.width(); ++column) {
        for (int row = 0; row < size.height(); ++row) {
            visit(QPointF(column, row));
        }
    }
}

/// All that the flat view needs of a matrix, as a value that can go to the views' thread.
struct MatrixOutline {
    MatrixOutline() = default;
    /// Unless `alwaysCells`, a very large grid is shown as one picture without gaps.
    MatrixOutline(const CMatrix &matrix, const CellGeometry &geometry, bool alwaysCells);

    /// In view units, with y downwards as the mouse has it.
    QRectF ViewRect() const;
    bool Contains(const QPointF &point) const { return ViewRect().contains(point); }

    QSize size{0, 0};
    QPointF origin;  ///< of the top left corner, with y upwards
    CellGeometry geometry;
    CellList cells;
    bool isGapless = false;
    QString backgroundFile;  ///< empty for none
};

/// A matrix in the flat view: a square for each pixel, in the colours of the texture, over its background picture.
class C2DMatrix : public C3DObject {
public:
    /// Reads the background picture.
    explicit C2DMatrix(const MatrixOutline &outline);

    /// The background is darkened by its alpha. Leaves depth testing on when there is one.
    void Draw(CGlCanvas &canvas, const QMatrix4x4 &projection, float backgroundAlpha);
    /// Between its cells, in the last draw: they are left away where cells are small.
    bool HasLines() const { return hasLines; }

private:
    void FitCells(const QMatrix4x4 &toPixels);

    MatrixOutline outline;
    QMatrix4x4 fitted;  ///< the cells lie on whole pixels of this picture
    bool hasLines = false;
    std::unique_ptr<C3DObject> background;
};

/// A picture over the whole extent of a matrix, from the origin to the right and downwards.
class C2DBackground : public C3DObject {
public:
    explicit C2DBackground(const MatrixOutline &outline);
};
