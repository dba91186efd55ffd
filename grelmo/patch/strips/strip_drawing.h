#pragma once

#include "grelmo/patch/strips/strip_patch.h"

/// A strip that is drawn point by point. From the first point on it is the last of the patch, and nobody else may add
/// or remove strips until Finish.
class CStripDrawing {
public:
    /// growing: each further stretch brings `cellCount` cells, and a full strip goes on in a new one.
    CStripDrawing(CStripPatch &patch, int cellCount, bool growing)
        : growing(growing), patch(patch), cellCount(cellCount) {}

    /// A point so near the last one that its stretch would get no cell isn't taken. False when addresses ran out.
    bool AddPoint(const QPoint &point);
    /// While the button that added it is held.
    void DragPoint(const QPoint &point);
    /// After the patch was zoomed.
    void Rescale(int oldCellSize);
    bool HasPoints() const { return !points.empty(); }
    /// With less than two points the strip becomes a serpentine; without any it begins at `corner`.
    void Finish(const QPoint &corner = {});

    const bool growing;

private:
    void BeginStrip(const QPoint &point, int count);
    void EndStrip();
    bool FitCellsToPath();

    CStripPatch &patch;
    const int cellCount;
    std::vector<QPoint> points;
    bool holdsPoint = false;
};
