#pragma once

#include <QPainterPath>
#include <QRect>
#include <vector>

/// Profiles store the numbers; any other means a rectangle.
enum SymbolShape { kRectangleShape, kEllipseShape, kOctagonShape, kTriangleShape };

/// The edge of one cell of a symbol, before any zoom.
constexpr int kSymbolCell = 20;

/// One cell, with its corner at the origin.
QPainterPath GetCellPath(int shape, qreal edge);

/// Where the cells of a fixture's symbol lie, one for each beam.
class CSymbolOutline {
public:
    /// Beams are counted in cells. The symbol turns to the left around the cell at the origin, by 90, 180 or 270
    /// degrees.
    CSymbolOutline(const std::vector<QPointF> &beams, int rotation);

    int CellCount() const { return int(corners.size()); }
    QRect CellRect(int cell) const { return {corners[size_t(cell)], QSize(kSymbolCell, kSymbolCell)}; }
    /// Of all cells; that of a turned symbol begins left of the origin or above it.
    QRect Bounds() const { return bounds; }

private:
    std::vector<QPoint> corners;
    QRect bounds;
};
