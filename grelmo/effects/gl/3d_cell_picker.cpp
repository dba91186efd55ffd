/*
 * Turns a point of the view into a ray from the eye and finds the nearest sphere it meets. The
 * camera fields and the spheres must be set beforehand to match what is drawn.
 */
#include "grelmo/effects/gl/3d_cell_picker.h"

#include <QtCore/QtMath>

QVector3D C3DCellPicker::RayDirection(const QPoint &point) const {
    const QVector3D back = (eye - target).normalized();
    // Without a height the division below would fail, so the ray goes straight to the target.
    if (viewport.isEmpty()) {
        return -back;
    }
    const QVector3D right = QVector3D::crossProduct(up, back).normalized();
    const QVector3D top = QVector3D::crossProduct(right, back).normalized();
    const float perPixel = std::tan(qDegreesToRadians(fieldOfView / 2)) / (viewport.height() * 0.5f);
    const float across = (point.x() - viewport.width() * 0.5f) * perPixel;
    const float upwards = (viewport.height() * 0.5f - point.y()) * perPixel;
    return (across * right + upwards * top - back).normalized();
}

std::optional<float> C3DCellPicker::HitDistance(const Ray &ray, const Sphere &sphere) {
    const QVector3D toCentre = sphere.centre - ray.origin;
    const float inside = sphere.radius * sphere.radius - toCentre.lengthSquared();
    const float along = QVector3D::dotProduct(toCentre, ray.direction);
    // This is the radius squared less the squared distance of the centre from the ray. A sphere of
    // radius 2 lying 10 straight ahead gives -96 + 100 = 4, so the hit is at 10 - 2 = 8.
    const float halfChordSquared = inside + along * along;
    if (inside > 0) {
        return along + std::sqrt(halfChordSquared);
    }
    // The sphere lies behind the origin, or the ray misses or merely grazes it.
    if (along < 0 || halfChordSquared <= 0) {
        return std::nullopt;
    }
    return along - std::sqrt(halfChordSquared);
}

std::optional<C3DCellPicker::Hit> C3DCellPicker::Pick(const Ray &ray) const {
    std::optional<Hit> nearest;
    for (const Sphere &sphere : spheres) {
        const std::optional<float> distance = HitDistance(ray, sphere);
        if (distance && (!nearest || *distance < nearest->distance)) {
            nearest = Hit{sphere.cell, *distance};
        }
    }
    return nearest;
}
