#pragma once

#include <QtCore/QString>

#include "grelmo/effects/gl/3d_object.h"

/// How a particle looks at one moment; lengths are view units.
struct Sprite {
    QVector3D position;
    QVector3D color;
    float size = 0;
    float angle = 0;  ///< degrees
};

/// The painter of particles: tinted sprites, a later one above an earlier one.
class C2DParticles : private C3DObject {
public:
    struct Order {
        std::vector<Sprite> sprites;
        QString file;  ///< of their picture; they are black when it can't be read
        float zoom = 1;
    };

    C2DParticles() : C3DObject(Surface::TextureColor, kTintedVertex) {}

    void Draw(CGlCanvas &canvas, const Order &order);

private:
    void BuildQuads(const std::vector<Sprite> &sprites);

    QString file;
};
