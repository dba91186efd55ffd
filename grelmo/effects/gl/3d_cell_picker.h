#pragma once

#include <QtCore/QPoint>
#include <QtCore/QSize>
#include <QtGui/QVector3D>
#include <optional>
#include <vector>

/// Finds the cell under a point of a 3D view, by casting a ray at one sphere for each cell.
class C3DCellPicker {
public:
    struct Sphere {
        QVector3D centre;
        QVector3D cell;  ///< what a hit returns
        float radius = 0;
    };
    struct Ray {
        QVector3D origin;
        QVector3D direction;  ///< of length 1
    };
    struct Hit {
        QVector3D cell;
        float distance = 0;
    };

    QSize viewport;
    float fieldOfView = 45;  ///< degrees from top to bottom
    QVector3D eye, target, up;
    std::vector<Sphere> spheres;

    Ray MakeRay(const QPoint &point) const { return {eye, RayDirection(point)}; }
    /// The top of the view lies against `up`.
    QVector3D RayDirection(const QPoint &point) const;
    /// From inside a sphere it is the distance to its far side.
    static std::optional<float> HitDistance(const Ray &ray, const Sphere &sphere);
    /// The nearest one; of equally near ones the first.
    std::optional<Hit> Pick(const Ray &ray) const;
};
