/*
 * Turns each sprite into a rotated, tinted square and draws them all as one mesh with one picture,
 * in the order given.
 */
#include "grelmo/effects/objects/2d_particles.h"

#include <QtCore/QtMath>

#include "grelmo/effects/gl/3d_view_effect.h"
#include "grelmo/effects/gl/shapes.h"

void C2DParticles::BuildQuads(const std::vector<Sprite> &sprites) {
    constexpr float kCorners[4][2] = {{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}};
    std::vector<float> &vertices = mesh.EditVertices();
    vertices.clear();
    for (const Sprite &sprite : sprites) {
        // The size is worked into sine and cosine, so turning a corner scales it as well.
        const float cosine = sprite.size * std::cos(qDegreesToRadians(sprite.angle));
        const float sine = sprite.size * std::sin(qDegreesToRadians(sprite.angle));
        for (const int corner : kQuadCorners) {
            const auto [x, y] = kCorners[corner];
            const QVector3D place = sprite.position + QVector3D(x * cosine - y * sine, x * sine + y * cosine, 0);
            // The second texture coordinate runs against y: corners at y 0.5 get 0.
            vertices.insert(vertices.end(), {place.x(), place.y(), place.z(), 0.5f + x, 0.5f - y, sprite.color.x(),
                                             sprite.color.y(), sprite.color.z()});
        }
    }
}

void C2DParticles::Draw(CGlCanvas &canvas, const Order &order) {
    // The name is stored even if its picture can't be read, so a bad file isn't tried again at
    // every draw.
    if (std::exchange(file, order.file) != order.file && !SetTexture(QImage(file))) {
        RemoveTexture();
    }
    BuildQuads(order.sprites);
    canvas.glEnable(GL_BLEND);
    canvas.glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    C3DObject::Draw(canvas, FlatProjection(canvas.Size(), order.zoom));
    canvas.glDisable(GL_BLEND);
}
