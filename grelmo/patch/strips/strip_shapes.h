#pragma once

#include "grelmo/patch/strips/strip_patch.h"

/// A figure along which strips are laid.
struct StripShape {
    enum Kind { Circle, Triangle, Rectangle, Grid };

    Kind kind = Circle;
    int across = 30, down = 30;  // percent of the matrix; circle and triangle have only the first
    int columns = 5, rows = 5;   // of a grid
    int way = 0;                 // a WiringWay
};

/// Lays the cells of the selected strips, as one run, along a figure.
class CStripShapes {
public:
    explicit CStripShapes(CStripPatch &patch) : patch(patch) {}

    /// Figures go where the selected strips are now, however often their size changes afterwards.
    void TakePlace();
    /// Without a selection it first adds strips: a full grid, or one of `cellCount` cells. False when there is no room.
    bool Begin(const StripShape &shape, int cellCount);
    void Apply(const StripShape &shape);

private:
    bool AddGridStrips(const StripShape &shape);
    std::vector<QPointF> CentresOf(const StripShape &shape, int count) const;
    std::vector<QPointF> GridCentres(const StripShape &shape) const;

    CStripPatch &patch;
    QRectF place;  // in cells, so that it holds in each zoom
};
