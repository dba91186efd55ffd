#pragma once

#include <QMatrix4x4>
#include <QPointF>
#include <QSize>

class CMatrixLayout;

/// What a matrix view looks at. The plane's y grows downwards, that of the centre and of OpenGL upwards.
struct ViewCamera {
    /// Keeps it within its limits.
    void SetZoom(double distance);
    void Fit(const CMatrixLayout &layout, bool fitZoom);
    /// Goes as much further away from a plane as it needs to show all of its matrices.
    void MakeRoomFor(const CMatrixLayout &layout);

    /// The part of the view in whose middle it shows the centre.
    QRect Room() const { return uncovered.isNull() ? QRect(QPoint(), size) : uncovered; }

    QPointF ScreenToPlane(const QPointF &point) const;
    QPointF PlaneToScreen(const QPointF &point) const;
    /// By their corner pixels.
    QRectF ScreenToPlane(const QRect &pixels) const;
    QRect PlaneToScreen(const QRectF &place) const;
    /// What is seen of the plane.
    QRectF Visible() const;
    QMatrix4x4 FlatProjection() const;
    /// Projection and view of a volume in one.
    QMatrix4x4 SpatialProjection() const;

    bool operator==(const ViewCamera &other) const {
        return size == other.size && uncovered == other.uncovered && zoom == other.zoom && centre == other.centre &&
               angles == other.angles;
    }

    QSize size{1, 1};  // of the view
    QRect uncovered;   // by the window of an editor; null for all of it
    double zoom = 10;  // half of what the shorter side of its room shows
    QPointF centre;
    QPointF angles;  // degrees about the upright and the lying axis
};
