#include "grelmo/effects/effect_area.h"

#include "grelmo/effects/matrix_selection.h"
#include "grelmo/project/layout/matrix_layout.h"

EffectArea::EffectArea(const CMatrixSelection &owner, int area, const CMatrixLayout &matrices)
    : size(0, 0), stages(matrices.matrices.Count()), index(area), layout(&matrices) {
    if (area >= 0 && area < owner.AreaCount()) {
        selection = &owner;
        size = owner.areaSizes[size_t(area)];
    } else if (const CMatrix *first = matrices.matrices.At(0)) {
        size = first->Size();
    }
}

std::vector<QPoint> EffectArea::PixelTable() const {
    std::vector<QPoint> pixels;
    if (!selection) {
        return pixels;
    }
    const AreaParts &parts = selection->areaLists[size_t(index)];
    for (const CMatrixArea &part : parts) {
        const CMatrix *matrix = layout->matrices.At(part.matrix);
        if (!matrix) {
            continue;
        }
        const QPoint shift = (parts.size() > 1 ? part.offset : QPoint()) - QPoint(part.left, part.top);
        for (const PatchEntry &entry : matrix->patch) {
            const int x = int(entry.x), y = int(entry.y);
            if (x >= part.left && x <= part.right && y >= part.top && y <= part.bottom) {
                pixels.push_back(QPoint(x, y) + shift);
            }
        }
    }
    return pixels;
}
