#pragma once

#include <QtCore/QRect>
#include <QtCore/QString>
#include <QtGui/QColor>

#include "grelmo/project/layout/cell_geometry.h"

/// The picture behind the matrices.
struct ViewBackground {
    bool shown = false;
    QString file;
    float opacity = 1;
    bool fit = true;
    QRect rect;  // view pixels, when it isn't fitted
};

/// How the matrix view looks, as the project stores it. The shell hands it to the view after a load and takes it back
/// in CMapper::StoreViews. The size of the cells belongs to the CMatrixLayout, since selections depend on it.
struct ViewOptions {
    bool separateCells = true;  // else one closed picture
    float cellAlpha = 0.4f;
    QColor color;  // behind everything; invalid for that of the skin
    ViewBackground background;
    bool hasPosition = false;  // a file gave the next three
    float zoom = 0, x = 0, y = 0;
};
