#pragma once

#include <array>

#include "grelmo/effects/gl/3d_object.h"

// The solids and planes that effects and views are made of. All are centred on the origin unless said otherwise.

/// Edges of length 2.
class C3DCube : public C3DObject {
public:
    explicit C3DCube(Surface surface = Surface::Color);
};

/// A square of 2 x 2 at y = -1, and the apex at y = 1.
class C3DPyramid : public C3DObject {
public:
    C3DPyramid();
};

/// Radius 1.25.
class C3DSphere : public C3DObject {
public:
    C3DSphere();
};

/// From the origin to y = 4.
class C3DArrow : public C3DObject {
public:
    C3DArrow();
};

/// A square of 2 x 2 in the plane z = 0, with the picture's first row at y = 1.
class C2DPlan : public C3DObject {
public:
    explicit C2DPlan(Surface surface);
};

/// The two triangles of a quadrilateral.
constexpr int kQuadCorners[] = {0, 1, 2, 0, 2, 3};

/// The 36 vertices of the cube, for whoever builds with boxes.
const std::array<QVector3D, 36> &CubeVertices();

/// Appends two triangles in the plane z = 0 that show a part of the texture. y grows upwards, so the rectangle's top
/// is its greater y, and shows the top of that part.
void AppendTexturedRectangle(std::vector<float> &vertices, const QRectF &place, const QRectF &texture);
