/*
 * Places the buttons of all effect scenes on a grid of a given width, grouped by the kind of their
 * first effect. ArrangeEffects goes through the list once per kind and fills rows from left to
 * right.
 */
#include "tarvik/windows/pages/effect_order.h"

#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"

namespace {

constexpr int kKinds = 5;

// The result is also the order of the groups: presets, gradients and RGB, matrix effects,
// pan/tilt, then the rest, including scenes without an effect.
int KindOf(const CEffectScene &scene) {
    const CEffect *effect = scene.FirstEffect();
    if (!effect) {
        return kKinds - 1;
    }
    switch (effect->Type()) {
        case EffectType::Preset:
            return 0;
        case EffectType::Gradient:
        case EffectType::Rgb:
            return 1;
        case EffectType::PanTilt:
            return 3;
        case EffectType::MatrixAnimation:
        case EffectType::MatrixGif:
        case EffectType::MatrixMedia:
        case EffectType::MatrixText:
        case EffectType::MatrixVideo:
            return 2;
        case EffectType::Curve:
        case EffectType::None:
            break;
    }
    return kKinds - 1;
}

}  // namespace

void ArrangeEffects(int columns) {
    const OwnedList<CEffectScene> &scenes = GetShow()->Content().effectScenes;
    int row = 0;
    for (int kind = 0; kind < kKinds; ++kind) {
        int column = 0, height = 0;
        for (int i = 0; i < scenes.Count(); ++i) {
            // The others follow each other backwards.
            CEffectScene *scene = scenes.At(kind == kKinds - 1 ? scenes.Count() - 1 - i : i);
            if (KindOf(*scene) != kind) {
                continue;
            }
            const QSize cells = ButtonCells(scene->button.size);
            // With 10 columns and buttons 4 wide, the third would end at 12 and so starts a new
            // row. Testing `column > 0` keeps a button wider than the grid from leaving an empty
            // row before it.
            if (column > 0 && column + cells.width() > columns) {
                row += height;
                column = height = 0;
            }
            scene->button.column = column;
            scene->button.row = row;
            column += cells.width();
            // The tallest button sets how far down the next row starts, so rows don't overlap.
            height = std::max(height, cells.height());
        }
        // The next kind starts on a fresh row; a kind without scenes adds nothing.
        row += height;
    }
}
