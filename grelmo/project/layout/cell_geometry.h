#pragma once

#include <QtCore/QSize>
#include <QtGui/QVector3D>

/// How large the views draw a pixel, and how far from the next one, in view units. Matrices and selections are placed
/// in the same units.
struct CellGeometry {
    QVector3D size{0.2f, 0.2f, 0.2f};
    QVector3D spacing{0.05f, 0.05f, 0.05f};

    QVector3D Pitch() const { return size + spacing; }
    /// From the first cell's outer face to the last one's.
    QVector3D Extent(const QSize &cells, int stages) const {
        return QVector3D(float(cells.width()), float(cells.height()), float(stages)) * Pitch() - spacing;
    }
    /// The whole cells in a distance. One that floats miss by a hair counts.
    int Columns(double distance) const;
    int Rows(double distance) const;

    /// Opens or closes the gaps along x and y; the pitch stays.
    void SetFlatSpacing(float gap);
};
