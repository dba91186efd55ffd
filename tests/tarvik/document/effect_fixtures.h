#pragma once

#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/effects/matrix.h"
#include "tests/tarvik/support/show_builder.h"

/// All cells in one colour that stands still.
inline std::unique_ptr<CGradientEffect> MakeStillColor(const Rgbw &color, int length = 1000) {
    auto effect = std::make_unique<CGradientEffect>();
    effect->length = length;
    effect->pegs = {{color, 0}};
    return effect;
}

/// An effect scene of the show that holds the effect.
inline CEffectScene &AddEffectScene(ShowBuilder &desk, std::unique_ptr<CEffect> effect) {
    CEffectScene &scene = desk.show.effectPlayback.NewEffectScene();
    scene.effects.Append(std::move(effect));
    return scene;
}

/// A matrix of patched fixtures, row by row, each `size` cells wide.
inline CMatrix &AddMatrix(ShowBuilder &desk, const std::vector<CFixture *> &fixtures, int columns, int size = 1) {
    CShow &show = desk.show;
    const int rows = int(fixtures.size()) / columns;
    CMatrix &matrix = show.patch.AddMatrix(fixtures[0]->profile, show.patch.NextFreeMatrixId(), columns, rows, {});
    for (size_t i = 0; i < fixtures.size(); ++i) {
        fixtures[i]->matrixId = matrix.id;
        const int width = size * CMatrix::kCellSize;
        matrix.AddFixture(fixtures[i], QRect(int(i) % columns * width, int(i) / columns * CMatrix::kCellSize, width,
                                             CMatrix::kCellSize));
    }
    matrix.UpdateFixtureOrder();
    return matrix;
}
