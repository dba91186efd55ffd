#pragma once

#include <QtGui/QVector4D>
#include <array>

#include "grelmo/effects/gl/3d_object.h"

/// The painter of shaders: one plane over the whole picture. A shader that doesn't compile, or that twice takes far
/// too long, is reported once and stays black.
class CShaderPlan {
public:
    struct Order {
        int number = 0;  ///< for the report
        QString file;    ///< of the fragment shader
        float time = 0;
        float size = 0;
        QVector3D color1, color2;
        /// The peak level, then the bars.
        std::array<QVector4D, 3> spectra;
        int patienceMs = 2000;
    };

    static QString FileOf(int number);

    CShaderPlan();

    void Draw(CGlCanvas &canvas, const Order &order);

private:
    CGlMesh plane{kTexturedVertex};
};
