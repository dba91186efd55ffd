/*
 * Maps between pixels and the plane, and makes the projections for the flat and the spatial
 * picture. Visible derives from zoom and centre the part of the plane that fills the view; the
 * conversions and FlatProjection rely on it and so agree with each other. In the plane y points
 * downwards, but in the centre and the matrix offsets upwards, hence the changes of sign. Room is
 * the part of the view on which pictures are centred.
 */
#include "grelmo/windows/views/view_camera.h"

#include <QtMath>

#include "grelmo/project/layout/matrix_layout.h"

namespace {

constexpr double kNearest = 1, kFarthest = 200;
constexpr double kAir = 1.1;  // round all matrices, as a factor of their size
constexpr float kFieldOfView = 45, kDepth = 100;

QRectF Bounds(const CMatrixLayout &layout) {
    QRectF all;
    for (const auto &matrix : layout.matrices) {
        // The offset is the upper left corner and the matrix reaches down from it: offset 10 and
        // height 4 cover 6 to 10, which normalized() puts in order.
        all |= QRectF(matrix->viewOffsetX, matrix->viewOffsetY, matrix->GetViewWidth(layout.cells),
                      -matrix->GetViewHeight(layout.cells))
                   .normalized();
    }
    return all;
}

}  // namespace

void ViewCamera::SetZoom(double distance) {
    zoom = qBound(kNearest, distance, kFarthest);
}

void ViewCamera::MakeRoomFor(const CMatrixLayout &layout) {
    const QSizeF all = Bounds(layout).size() * kAir, seen = Visible().size();
    // Only ever moves away: the factor is at least 1. If the matrices with their air need 110 and
    // 55 are seen, the distance doubles. The centre stays, as sizes alone are compared.
    SetZoom(zoom * std::max({1.0, all.width() / seen.width(), all.height() / seen.height()}));
}

void ViewCamera::Fit(const CMatrixLayout &layout, bool fitZoom) {
    const QRectF all = Bounds(layout);
    if (fitZoom && layout.is3D && !layout.matrices.IsEmpty()) {
        // From there all of it is seen, however it is turned.
        const QVector3D extent = layout.cells.Extent(layout.matrices.At(0)->Size(), layout.matrices.Count());
        const double narrowing = std::min(1.0, double(Room().width()) / Room().height());
        // A ball round the volume touches the cone of view at radius / sin(half the angle). A
        // diagonal of 13 gives 6.5 / 0.383, about 17; a room half as wide as high doubles that.
        SetZoom(extent.length() / 2 / (std::sin(qDegreesToRadians(kFieldOfView / 2)) * narrowing));
    } else if (fitZoom) {
        // The shorter side of the room shows twice the zoom, so the matrices' longer side takes up
        // half of that length.
        SetZoom(std::max(all.width(), all.height()));
    }
    angles = {};
    centre = layout.is3D ? QPointF() : all.center();
}

QRectF ViewCamera::Visible() const {
    const QRectF room = Room();
    // Zoom 50 in a room of 800 by 400 gives 100 / 400 = 0.25.
    const double unit = 2 * zoom / std::min(room.width(), room.height());  // of a pixel
    // Puts the centre in the middle of the room, then extends over the whole view, covered part
    // included.
    return {QPointF(centre.x(), -centre.y()) - room.center() * unit, QSizeF(size) * unit};
}

QPointF ViewCamera::ScreenToPlane(const QPointF &point) const {
    return Visible().topLeft() + point * Visible().width() / size.width();
}

QPointF ViewCamera::PlaneToScreen(const QPointF &point) const {
    return (point - Visible().topLeft()) * size.width() / Visible().width();
}

QRectF ViewCamera::ScreenToPlane(const QRect &pixels) const {
    // bottomRight() is the last pixel inside. The way back builds its rectangle from the same two
    // corners, so the size survives the round trip.
    return {ScreenToPlane(QPointF(pixels.topLeft())), ScreenToPlane(QPointF(pixels.bottomRight()))};
}

QRect ViewCamera::PlaneToScreen(const QRectF &place) const {
    return {PlaneToScreen(place.topLeft()).toPoint(), PlaneToScreen(place.bottomRight()).toPoint()};
}

QMatrix4x4 ViewCamera::FlatProjection() const {
    const QRectF seen = Visible();
    QMatrix4x4 projection;
    // Here y points upwards: a visible range from -10 to 30 becomes -30 to 10.
    projection.ortho(float(seen.left()), float(seen.right()), float(-seen.bottom()), float(-seen.top()), -kDepth,
                     kDepth);
    return projection;
}

QMatrix4x4 ViewCamera::SpatialProjection() const {
    const QRectF room = Room();
    const QSizeF all = size;
    QMatrix4x4 projection;
    // The calls act on a point in reverse: it is turned, moved away, projected, and at last shrunk
    // and shifted into the room. A room centred at three quarters of the width shifts by 2 * 0.75
    // - 1 = 0.5.
    projection.translate(float(2 * room.center().x() / all.width() - 1),
                         float(1 - 2 * room.center().y() / all.height()));
    projection.scale(float(room.width() / all.width()), float(room.height() / all.height()));
    projection.perspective(kFieldOfView, float(room.width() / room.height()), 0.1f, float(kFarthest) + kDepth);
    projection.translate(float(-centre.x()), float(-centre.y()), float(-zoom));
    projection.rotate(float(angles.x()), 0, 1, 0);
    projection.rotate(float(angles.y()), 1, 0, 0);
    return projection;
}
