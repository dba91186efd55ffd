/*
 * Builds the vertex lists of a few solids and a plane in their constructors, as loose triangles
 * without an index list. Quadrilaterals go through kQuadCorners, which turns four corners into six
 * vertices. Cube and pyramid are scaled first and then moved, so the arrow can be put together
 * from both. The solids write three floats a vertex and the plane five, along with the vertex kind
 * that each passes to C3DObject.
 */
#include "grelmo/effects/gl/shapes.h"

#include <cmath>

namespace {

/// Counter-clockwise, seen from outside.
constexpr QVector3D kCubeFaces[6][4] = {
    {{1, -1, -1}, {-1, -1, -1}, {-1, 1, -1}, {1, 1, -1}}, {{1, 1, -1}, {-1, 1, -1}, {-1, 1, 1}, {1, 1, 1}},
    {{1, -1, 1}, {1, -1, -1}, {1, 1, -1}, {1, 1, 1}},     {{-1, -1, -1}, {-1, -1, 1}, {-1, 1, 1}, {-1, 1, -1}},
    {{1, -1, 1}, {-1, -1, 1}, {-1, -1, -1}, {1, -1, -1}}, {{-1, -1, 1}, {1, -1, 1}, {1, 1, 1}, {-1, 1, 1}},
};

constexpr QVector3D kPyramidCorners[] = {{-1, -1, -1}, {-1, -1, 1}, {1, -1, 1}, {1, -1, -1}, {0, 1, 0}};
// The first two triangles are the base, the other four the sides, which share the apex, corner 4.
constexpr int kPyramidOrder[] = {0, 1, 2, 0, 2, 3, 1, 0, 4, 2, 1, 4, 3, 2, 4, 0, 3, 4};

// Serves both ways: 15 rings of 12 degrees from pole to pole and 15 steps of 24 degrees around,
// hence 15 x 15 x 6 = 1350 vertices.
constexpr int kSphereBands = 15;
constexpr float kSphereRadius = 1.25f;

void Append(CGlMesh &mesh, const QVector3D &vertex) {
    std::vector<float> &vertices = mesh.EditVertices();
    vertices.insert(vertices.end(), {vertex.x(), vertex.y(), vertex.z()});
}

void AppendCube(CGlMesh &mesh, const QVector3D &scale, const QVector3D &centre) {
    for (const QVector3D &vertex : CubeVertices()) {
        Append(mesh, vertex * scale + centre);
    }
}

void AppendPyramid(CGlMesh &mesh, const QVector3D &scale, const QVector3D &centre) {
    for (const int corner : kPyramidOrder) {
        Append(mesh, kPyramidCorners[corner] * scale + centre);
    }
}

QVector3D SpherePoint(int ring, int point) {
    const float polar = float(ring * M_PI / kSphereBands);
    const float around = float(point * 2 * M_PI / kSphereBands);
    return kSphereRadius *
           QVector3D(std::sin(polar) * std::cos(around), -std::cos(polar), std::sin(polar) * std::sin(around));
}

}  // namespace

const std::array<QVector3D, 36> &CubeVertices() {
    static const std::array<QVector3D, 36> vertices = [] {
        std::array<QVector3D, 36> all;
        for (size_t i = 0; i < all.size(); ++i) {
            // Six vertices a face: i = 10 is face 1, position 4, so corner 2, which is (-1, 1, 1).
            all[i] = kCubeFaces[i / 6][kQuadCorners[i % 6]];
        }
        return all;
    }();
    return vertices;
}

void AppendTexturedRectangle(std::vector<float> &vertices, const QRectF &place, const QRectF &texture) {
    const QPointF places[] = {place.bottomLeft(), place.bottomRight(), place.topRight(), place.topLeft()};
    const QPointF texels[] = {texture.bottomLeft(), texture.bottomRight(), texture.topRight(), texture.topLeft()};
    for (const int i : kQuadCorners) {
        vertices.insert(vertices.end(),
                        {float(places[i].x()), float(places[i].y()), 0, float(texels[i].x()), float(texels[i].y())});
    }
}

C3DCube::C3DCube(Surface surface) : C3DObject(surface, kPlainVertex) {
    AppendCube(mesh, {1, 1, 1}, {});
}

C3DPyramid::C3DPyramid() : C3DObject(Surface::Color, kPlainVertex) {
    AppendPyramid(mesh, {1, 1, 1}, {});
}

C3DSphere::C3DSphere() : C3DObject(Surface::Color, kPlainVertex) {
    for (int ring = 1; ring <= kSphereBands; ++ring) {
        for (int point = 0; point < kSphereBands; ++point) {
            const QVector3D quad[] = {SpherePoint(ring, point), SpherePoint(ring, point + 1),
                                      SpherePoint(ring - 1, point + 1), SpherePoint(ring - 1, point)};
            for (const int corner : kQuadCorners) {
                Append(mesh, quad[corner]);
            }
        }
    }
}

C3DArrow::C3DArrow() : C3DObject(Surface::Color, kPlainVertex) {
    // A cube scaled by 1.5 around y = 1.5 makes the shaft reach from 0 to 3; the tip goes on from
    // 3 to 4.
    AppendCube(mesh, {0.1f, 1.5f, 0.1f}, {0, 1.5f, 0});
    AppendPyramid(mesh, {0.4f, 0.5f, 0.4f}, {0, 3.5f, 0});
}

C2DPlan::C2DPlan(Surface surface) : C3DObject(surface, kTexturedVertex) {
    // Top left is (-1, 1) and bottom right (1, -1), so the height is -2 and top() is the greater
    // y. A normalized rectangle would show the picture upside down.
    AppendTexturedRectangle(mesh.EditVertices(), {QPointF(-1, 1), QPointF(1, -1)}, {0, 0, 1, 1});
}
