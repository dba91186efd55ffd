#pragma once

#include <QtCore/QRect>
#include <QtGui/QPolygonF>
#include <set>
#include <vector>

/// `count` points on a path, the first at its beginning, each `step` further along it.
std::vector<QPointF> PointsAlong(const QPolygonF &path, int count, double step);
double LengthOf(const QPolygonF &path);

/// A chain of pixels while it is patched: where its cells lie, in the order of the wire, and which of them are
/// selected. All in pixels of the view, whose size `area` is.
class CStrip {
public:
    /// The first and the last cell reach this much further.
    static constexpr int kEndMargin = 4;
    /// How the cells around a dragged one follow it.
    struct Follow {
        bool curved = false, keepRow = false, keepColumn = false;
    };

    /// All cells lie on one another, with their top left corner there.
    CStrip(int channel, int cellSize, const QPoint &corner = {}, int count = 0);

    int Count() const { return int(cells.size()); }
    QRect CellRect(int cell) const { return {cells[size_t(cell)], QSize(cellSize + 1, cellSize + 1)}; }
    /// The same, but with the margin for the two ends.
    QRect GripRect(int cell) const;
    QPoint Centre(int cell) const { return cells[size_t(cell)] + HalfCell(); }
    QRect Bounds() const;

    void AddCells(const QPoint &centre, int count) { cells.insert(cells.end(), size_t(count), centre - HalfCell()); }
    void SetCentre(int cell, const QPoint &centre) { cells[size_t(cell)] = centre - HalfCell(); }
    void Translate(const QPoint &by);
    void Rescale(int newCellSize);
    void KeepInside(const QSize &area);

    /// From the first cell on in rows there and back, with a free cell between neighbours.
    void LayOutSerpentine(const QSize &area);
    /// Spreads the cells evenly along the path that they draw.
    void UpdateCells();
    // These place the cells between two others.
    void LineBetween(int from, int to);
    /// On a quarter of an ellipse, which leaves `from` upright with `bend`, else level.
    void CurveBetween(int from, int to, bool bend);
    /// The cells between the outermost selected ones follow.
    void MoveCurrentCell(const QPoint &centre, const Follow &follow);

    /// Selects the cell there and makes it current. An end of a strip without a selection stands for all of it.
    bool HitTest(const QPoint &point, bool wholeStrip);
    bool SelectInRect(const QRect &rect, bool wholeStrip);
    void SelectAllCells();
    void ClearSelection();
    bool HasSelection() const { return !selection.empty(); }
    bool IsSelected(int cell) const { return selection.count(cell) > 0; }

    int channel;                // of the first pixel, absolute
    std::vector<QPoint> cells;  // top left corners
    int currentCell = -1;

private:
    QPoint HalfCell() const { return {cellSize / 2, cellSize / 2}; }

    struct Place {
        QPointF exact;  // in cells
        QPoint shown;   // since the last zoom; the cell lies elsewhere when it was moved
    };

    int cellSize;
    std::set<int> selection;
    /// No zoom moves a cell: scenes find the levels of a lamp by its place.
    std::vector<Place> places;
};
