#pragma once

#include <QtCore/QPoint>
#include <QtCore/QSize>
#include <vector>

#include "grelmo/project/forward.h"

/// Where a copy of an effect plays. It points into a selection and a layout, so nobody keeps it.
struct EffectArea {
    /// A bare rectangle without a patch.
    explicit EffectArea(QSize size, int stages = 1) : size(size), stages(stages) {}
    /// An area of a selection. Where the selection has no such area, the size of the first matrix.
    EffectArea(const CMatrixSelection &selection, int index, const CMatrixLayout &layout);

    /// The patched pixels in the order of their wiring, as points of the picture. Made anew for each call.
    std::vector<QPoint> PixelTable() const;

    QSize size;
    int stages = 1;  // the number of matrices, which 3D effects take as their stages
    int index = 0;   // within the selection; the copies of one start are set up in this order
    const CMatrixSelection *selection = nullptr;
    const CMatrixLayout *layout = nullptr;
};
