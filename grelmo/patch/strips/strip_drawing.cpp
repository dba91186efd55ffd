/*
 * Turns points clicked and dragged in the view into strips at the end of the patch's list.
 * AddPoint and DragPoint change the path, and FitCellsToPath then lays the cells of the last strip
 * along it or refuses. EndStrip settles the layout and the address of a strip. Finish closes the
 * drawing with a single undo point, however many strips it made.
 */
#include "grelmo/patch/strips/strip_drawing.h"

#include <QtCore/QLineF>

void CStripDrawing::BeginStrip(const QPoint &point, int count) {
    patch.strips.emplace_back(patch.NextFreeAddress(count), patch.CellSize()).AddCells(point, count);
    points = {point};
}

bool CStripDrawing::AddPoint(const QPoint &point) {
    holdsPoint = points.empty();
    if (points.empty()) {
        BeginStrip(point, cellCount);
        return true;
    }
    // The first stretch uses the cells that BeginStrip brought: with a cellCount of 20 a growing
    // strip has 20 cells after two points and 40 after three.
    const bool grows = growing && points.size() > 1;
    int added = grows ? cellCount : 0;
    if (patch.strips.back().Count() + added > patch.MostCells()) {
        const int count = 2 * cellCount <= patch.MostCells() ? 2 * cellCount : cellCount;
        // This comes first, as it may move the strip to the next universe, and both the room left
        // and the new strip's address depend on that.
        EndStrip();
        if (!patch.HasRoomFor(count)) {
            return false;
        }
        BeginStrip(QPoint(points.back()), count);
        added = 0;
    }
    CStrip &strip = patch.strips.back();
    strip.AddCells(point, added);
    points.push_back(point);
    holdsPoint = FitCellsToPath();
    if (!holdsPoint) {
        points.pop_back();
        strip.cells.resize(size_t(strip.Count() - added));
    }
    return true;
}

void CStripDrawing::DragPoint(const QPoint &point) {
    if (!holdsPoint) {
        return;
    }
    if (points.size() > 1) {
        const QPoint before = std::exchange(points.back(), point);
        points.back() = FitCellsToPath() ? point : before;
    } else if ((point - points.back()).manhattanLength() > patch.CellSize()) {
        AddPoint(point);
    }
}

void CStripDrawing::Rescale(int oldCellSize) {
    for (QPoint &point : points) {
        point = point * patch.CellSize() / oldCellSize;
    }
}

/// Each point gets the cell that lies as far along the strip as it does along the path. False, and nothing moves, when
/// two would get the same.
bool CStripDrawing::FitCellsToPath() {
    CStrip &strip = patch.strips.back();
    std::vector<qint64> walked{0};
    for (size_t i = 1; i < points.size(); ++i) {
        walked.push_back(walked.back() + int(QLineF(points[i - 1], points[i]).length()));
    }
    std::vector<int> corners;
    // With 10 cells and stretches of 30 and 60 pixels the corners are cells 0, 3 and 9. The
    // divisor is at least 1 for points that all coincide.
    for (const qint64 way : walked) {
        corners.push_back(int((strip.Count() - 1) * way / std::max<qint64>(1, walked.back())));
    }
    if (std::adjacent_find(corners.begin(), corners.end()) != corners.end()) {
        return false;
    }
    for (size_t i = 1; i < points.size(); ++i) {
        strip.SetCentre(corners[i], points[i]);
        strip.LineBetween(corners[i - 1], corners[i]);
    }
    return true;
}

void CStripDrawing::EndStrip() {
    CStrip &strip = patch.strips.back();
    points.size() == 1 ? strip.LayOutSerpentine(patch.Area()) : strip.UpdateCells();
    strip.KeepInside(patch.Area());
    strip.channel = patch.FitAt(strip.channel, strip.Count());
}

void CStripDrawing::Finish(const QPoint &corner) {
    if (points.empty()) {
        patch.AddDefaultStrip(cellCount, corner);
    } else {
        EndStrip();
    }
    patch.AddUndoPoint();
}
