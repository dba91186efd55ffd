/*
 * Lays out and selects the pixels of one strip, whose cells are kept as pixel positions in the
 * order of the strip. Dragging the current cell redraws the stretch between the lowest and highest
 * selected cell as lines or quarter arcs. Hit tests choose that cell and the selection, so they
 * come before a drag. Zooming keeps exact places beside the rounded ones.
 */
#include "grelmo/patch/strips/strip.h"

#include <QtCore/QLineF>
#include <QtCore/QtMath>

namespace {

/// Keeps a point that belongs on a whole pixel from being cut down to the one before.
constexpr double kHair = 1e-4;

QPoint Truncated(const QPointF &point) {
    return {int(point.x() + kHair), int(point.y() + kHair)};
}

/// The bends of the two arcs from `from` over `over` to `to`.
std::pair<bool, bool> BendsThrough(const QPoint &from, const QPoint &over, const QPoint &to) {
    // Chosen so that the arcs meet smoothly. From (0,0) over (5,4) to (2,10) the span is taller
    // than wide and 4 lies within it, which gives false, true: the first arc arrives upright at
    // (5,4) and the second leaves it upright.
    const auto [left, right] = std::minmax({from.x(), to.x()});
    const auto [top, bottom] = std::minmax({from.y(), to.y()});
    const bool insideAcross = left <= over.x() && over.x() <= right;
    const bool insideAlong = top <= over.y() && over.y() <= bottom;
    if (bottom - top >= right - left) {
        const bool beyondStart = (from.y() >= to.y()) == (over.y() > bottom);
        return insideAlong   ? std::pair(false, true)
               : beyondStart ? std::pair(true, !insideAcross)
                             : std::pair(insideAcross, false);
    }
    const bool beyondStart = (from.x() < to.x()) == (over.x() < left);
    return insideAcross  ? std::pair(true, false)
           : beyondStart ? std::pair(false, !insideAlong)
                         : std::pair(!insideAlong, true);
}

}  // namespace

double LengthOf(const QPolygonF &path) {
    double length = 0;
    for (int i = 1; i < path.size(); ++i) {
        length += QLineF(path[i - 1], path[i]).length();
    }
    return length;
}

// Point n lies n steps from the start, and `begins` is the length of the segments already passed.
// `path` must not be empty.
std::vector<QPointF> PointsAlong(const QPolygonF &path, int count, double step) {
    std::vector<QPointF> points;
    double begins = 0;
    for (int i = 1; i < path.size(); ++i) {
        const QLineF segment(path[i - 1], path[i]);
        const double length = segment.length();
        while (int(points.size()) < count && double(points.size()) * step < begins + length) {
            points.push_back(segment.pointAt(length > 0 ? (double(points.size()) * step - begins) / length : 0));
        }
        begins += length;
    }
    // A segment excludes its end, so the final point is added here: 5 points at 2.5 along a length
    // of 10 find four in the loop. On a path without length all of them come from here.
    points.resize(size_t(count), path.last());
    return points;
}

CStrip::CStrip(int firstChannel, int size, const QPoint &corner, int count)
    : channel(firstChannel), cells(size_t(count), corner), cellSize(size) {}

// The two ends are easier to grab by a margin; Bounds includes it.
QRect CStrip::GripRect(int cell) const {
    const int margin = cell == 0 || cell == Count() - 1 ? kEndMargin : 0;
    return CellRect(cell).adjusted(-margin, -margin, margin, margin);
}

QRect CStrip::Bounds() const {
    QRect bounds;
    for (int cell = 0; cell < Count(); ++cell) {
        bounds |= GripRect(cell);
    }
    return bounds;
}

void CStrip::Translate(const QPoint &by) {
    for (QPoint &cell : cells) {
        cell += by;
    }
}

void CStrip::Rescale(int newCellSize) {
    places.resize(cells.size());
    for (size_t i = 0; i < cells.size(); ++i) {
        auto &[place, shown] = places[i];
        // A cell that hasn't moved since the last zoom keeps its exact place, so rounding doesn't
        // add up. At size 10, pixel 24 is 2.4 cells; at size 3 it shows at 7, and back at 10 it is
        // 24 again, not 23. A moved cell is measured by the old size, which is why cellSize
        // changes last.
        if (cells[i] != shown) {
            place = QPointF(cells[i]) / cellSize;
        }
        cells[i] = shown = (place * newCellSize).toPoint();
    }
    cellSize = newCellSize;
}

void CStrip::KeepInside(const QSize &area) {
    for (QPoint &cell : cells) {
        cell = {qBound(0, cell.x(), area.width() - cellSize), qBound(0, cell.y(), area.height() - cellSize)};
    }
}

void CStrip::LayOutSerpentine(const QSize &area) {
    if (cells.empty()) {
        return;
    }
    const int pitch = 2 * cellSize, left = cells.front().x();
    QPoint place = cells.front();
    int direction = 1;
    for (QPoint &cell : cells) {
        // The place is already one pitch too far when the turn is noticed, and stepping back
        // cancels that. From 0, with cells of 10 and a width of 50, the rows are 0, 20, then 20,
        // 0, then 0, 20.
        if (direction > 0 ? place.x() + pitch > area.width() : place.x() < left) {
            direction = -direction;
            place += QPoint(direction * pitch, pitch);
        }
        cell = place;
        place.rx() += direction * pitch;
    }
    // Rows below the area are pushed onto its lower edge, where cells may overlap.
    KeepInside(area);
}

// Spreads the inner cells evenly along the line through the present ones; the ends stay. With
// fewer than three there is none to move, and a single cell would make the step a division by
// zero.
void CStrip::UpdateCells() {
    if (Count() < 3) {
        return;
    }
    QPolygonF path;
    std::copy(cells.begin(), cells.end(), std::back_inserter(path));
    const std::vector<QPointF> points = PointsAlong(path, Count(), LengthOf(path) / (Count() - 1));
    std::transform(points.begin() + 1, points.end() - 1, cells.begin() + 1, Truncated);
}

void CStrip::LineBetween(int from, int to) {
    // Counted from the upper end, so that a line looks the same in both directions.
    const bool forward = std::pair(Centre(from).y(), Centre(from).x()) < std::pair(Centre(to).y(), Centre(to).x());
    const QPoint upper = Centre(forward ? from : to), lower = Centre(forward ? to : from);
    // Both extents include the end pixel. From (0,0) to (10,4) in 5 steps they are 11 and 5, so
    // the centres between are (2,1), (4,2), (6,3) and (8,4).
    const int steps = to - from, width = std::abs(lower.x() - upper.x()) + 1, height = lower.y() - upper.y() + 1;
    for (int i = 1; i < steps; ++i) {
        const int across = i * width / steps;
        SetCentre(forward ? from + i : to - i,
                  upper + QPoint(upper.x() <= lower.x() ? across : 1 - across, i * height / steps));
    }
}

void CStrip::CurveBetween(int from, int to, bool bend) {
    QPointF start = Centre(from), end = Centre(to);
    (end.x() >= start.x() ? end : start).rx()++;
    (end.y() >= start.y() ? end : start).ry()++;
    // The centre of a quarter ellipse. With `bend` it is level with the start, so the curve leaves
    // upright and arrives level; without it, the other way round. The ends themselves aren't set.
    const QPointF middle = bend ? QPointF(end.x(), start.y()) : QPointF(start.x(), end.y());
    for (int i = 1; i < to - from; ++i) {
        const double angle = i * M_PI_2 / (to - from);
        SetCentre(from + i, Truncated(middle + (start - middle) * std::cos(angle) + (end - middle) * std::sin(angle)));
    }
}

void CStrip::MoveCurrentCell(const QPoint &centre, const Follow &follow) {
    if (currentCell < 0 || selection.empty()) {
        return;
    }
    SetCentre(currentCell, centre);
    // The selection is sorted, so these are its outer cells. Cells between them are laid out anew
    // even if they aren't selected.
    const int first = *selection.begin(), last = *selection.rbegin();
    const bool isEnd = currentCell == first || currentCell == last;
    if (follow.curved && isEnd) {
        CurveBetween(first, last, true);
    } else if (follow.curved) {
        const auto [before, after] = BendsThrough(Centre(first), centre, Centre(last));
        CurveBetween(first, currentCell, before);
        CurveBetween(currentCell, last, after);
    } else if (isEnd) {
        // The last cell adapts to the first, whichever of them is dragged. The row goes before the
        // column if both are asked for.
        if (follow.keepRow) {
            cells[size_t(last)].setY(cells[size_t(first)].y());
        } else if (follow.keepColumn) {
            cells[size_t(last)].setX(cells[size_t(first)].x());
        }
        LineBetween(first, last);
    } else {
        LineBetween(first, currentCell);
        LineBetween(currentCell, last);
    }
}

bool CStrip::HitTest(const QPoint &point, bool wholeStrip) {
    for (int cell = 0; cell < Count(); ++cell) {
        if (GripRect(cell).contains(point)) {
            // Grabbing an end without a selection takes the whole strip. Otherwise the cell joins
            // what is selected; a miss changes nothing.
            if (wholeStrip || (selection.empty() && (cell == 0 || cell == Count() - 1))) {
                SelectAllCells();
            }
            selection.insert(currentCell = cell);
            return true;
        }
    }
    return false;
}

bool CStrip::SelectInRect(const QRect &rect, bool wholeStrip) {
    bool found = false;
    for (int cell = 0; cell < Count(); ++cell) {
        if (CellRect(cell).intersects(rect)) {
            selection.insert(cell);
            // No cell is held after a frame selection, so MoveCurrentCell does nothing until a
            // cell is hit.
            currentCell = -1;
            found = true;
        }
    }
    if (found && wholeStrip) {
        SelectAllCells();
    }
    return found;
}

void CStrip::SelectAllCells() {
    for (int cell = 0; cell < Count(); ++cell) {
        selection.insert(selection.end(), cell);
    }
}

void CStrip::ClearSelection() {
    selection.clear();
    currentCell = -1;
}
