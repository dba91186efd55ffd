#pragma once

#include <QLineF>
#include <vector>

#include "grelmo/project/layout/matrix_area.h"

class CMatrixSelection;
class QPainter;
struct ViewCamera;

/// Guide lines to which the mouse snaps: through the centre of each matrix, and along the borders of areas.
class CViewMarkers {
public:
    explicit CViewMarkers(const ViewCamera &camera) : camera(camera) {}

    /// They stay where they are when their matrix moves.
    void AddMarkers(const CMatrixSelection &selection);
    /// Those of the areas.
    void ClearMarkers() { borders.clear(); }

    /// To one pixel beside a line that is near, on the side where the point is.
    QPoint SnapToMarkers(QPoint point) const;
    void DrawMarkers(QPainter &painter) const;

private:
    struct Marker {
        QLineF line;  // in the plane
        Qt::Orientation orientation;
        QRgb color;
    };

    std::vector<Marker> All() const;
    QLine OnScreen(const Marker &marker) const;

    const ViewCamera &camera;
    std::vector<Marker> borders;
};
