/*
 * Ties each effect type that can be edited to the way its first effect and its editor are made.
 * All three public functions look the type up in one table. NewEffectToEdit supplies an effect,
 * NewEditorOfEffect wraps it in its editor, and StoreLastEffect puts a copy into the options,
 * where NewEffectToEdit finds it the next time.
 */
#include "tarvik/windows/effects/editors/editor_kinds.h"

#include "tarvik/effects/frames/matrix_generator.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_gif_effect.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/effects/editors/channels/curve_effect_wnd.h"
#include "tarvik/windows/effects/editors/channels/pan_tilt_effect_wnd.h"
#include "tarvik/windows/effects/editors/channels/preset_effect_wnd.h"
#include "tarvik/windows/effects/editors/gradient_effect_wnd.h"
#include "tarvik/windows/effects/editors/matrix/gif_effect_wnd.h"
#include "tarvik/windows/effects/editors/matrix/matrix_effect_wnd.h"
#include "tarvik/windows/effects/editors/matrix/media_effect_wnd.h"
#include "tarvik/windows/effects/editors/matrix/text_effect_wnd.h"
#include "tarvik/windows/effects/editors/matrix/video_effect_wnd.h"
#include "tarvik/windows/effects/editors/trichro_effect_wnd.h"

namespace {

constexpr int kFirstLengthMs = 10000, kFirstFrameMs = 120;

// With no time given the pack is empty and the effect is made by its default constructor; with
// one, the number goes to the constructor.
template <class Effect, int... kTime>
std::unique_ptr<CEffect> Fresh(const CMatrix *) {
    return std::make_unique<Effect>(kTime...);
}

std::unique_ptr<CEffect> FreshText(const CMatrix *matrix) {
    auto effect = std::make_unique<CMatrixTextEffect>(kFirstFrameMs);
    effect->text = Translate(Text::EnterYourTextHere);
    if (matrix) {
        // Comes after the text is set, since the offset is worked out from the effect as it stands
        // and the height of the matrix. Without a matrix the effect's own default stays.
        effect->verticalOffset = CMatrixGenerator::OffsetOfCapitals(*effect, matrix->height);
    }
    return effect;
}

// Brings editors that don't care whether the effect is new to the signature that the table needs.
template <class Editor>
std::unique_ptr<CEffectWnd> Edit(std::unique_ptr<CEffect> effect, bool) {
    return std::make_unique<Editor>(std::move(effect));
}

std::unique_ptr<CEffectWnd> EditPanTilt(std::unique_ptr<CEffect> effect, bool isNew) {
    return std::make_unique<CPanTiltEffectWnd>(std::move(effect), !isNew);
}

struct EditorKind {
    EffectType type;
    // Whether the next new effect of this type starts from the last edited one.
    bool keepsLast;
    std::unique_ptr<CEffect> (*fresh)(const CMatrix *);
    std::unique_ptr<CEffectWnd> (*edit)(std::unique_ptr<CEffect>, bool isNew);
};

// The type, the class made by `fresh` and the editor in a row must belong together:
// CGradientEffectWnd, for one, casts its effect to CGradientEffect without a check. A new kind of
// effect needs a row here to be editable.
constexpr EditorKind kKinds[] = {
    {EffectType::Gradient, true, Fresh<CGradientEffect, kFirstLengthMs>, Edit<CGradientEffectWnd>},
    {EffectType::Rgb, true, Fresh<CTrichroEffect, kFirstFrameMs>, Edit<CTrichroEffectWnd>},
    {EffectType::Curve, false, Fresh<CCurveEffect, kFirstLengthMs>, Edit<CCurveEffectWnd>},
    {EffectType::PanTilt, true, Fresh<CPanTiltEffect>, EditPanTilt},
    {EffectType::Preset, false, Fresh<CPresetEffect>, Edit<CPresetEffectWnd>},
    {EffectType::MatrixAnimation, true, Fresh<CMatrixAnimEffect, kFirstFrameMs>, Edit<CMatrixEffectWnd>},
    {EffectType::MatrixGif, false, Fresh<CMatrixGifEffect, kFirstFrameMs>, Edit<CGifEffectWnd>},
    {EffectType::MatrixMedia, false, Fresh<CMatrixMediaEffect, kFirstFrameMs>, Edit<CMediaEffectWnd>},
    {EffectType::MatrixText, true, FreshText, Edit<CTextEffectWnd>},
    {EffectType::MatrixVideo, false, Fresh<CMatrixVideoEffect>, Edit<CVideoEffectWnd>},
};

const EditorKind *FindKind(EffectType type) {
    const auto found = std::find_if(std::begin(kKinds), std::end(kKinds),
                                    [type](const EditorKind &kind) { return kind.type == type; });
    return found == std::end(kKinds) ? nullptr : found;
}

}  // namespace

std::unique_ptr<CEffect> NewEffectToEdit(EffectType type, const CMatrix *matrix) {
    const EditorKind *kind = FindKind(type);
    if (!kind) {
        return nullptr;
    }
    const CEffect *last = GetOptions()->effectLibrary[size_t(type)].get();
    // The stored effect is cloned, so that editing the new one leaves the stored one as it is.
    return last && kind->keepsLast ? CloneEffect(last) : kind->fresh(matrix);
}

void StoreLastEffect(const CEffect &effect) {
    std::unique_ptr<CEffect> &last = GetOptions()->effectLibrary[size_t(effect.Type())];
    // The type must have a row in the table, as the result of FindKind is used unchecked. For a
    // kind that isn't kept, the slot is emptied.
    last = FindKind(effect.Type())->keepsLast ? CloneEffect(&effect) : nullptr;
    if (last) {
        // The settings outlive the show and its scenes.
        last->ClearFixtures();
        last->ReleaseMatrix();
        last->sceneId = -1;
        last->loopLength = 0;
    }
    // Counted even when the slot was only emptied.
    GetOptions()->effectChanges.Add();
}

std::unique_ptr<CEffectWnd> NewEditorOfEffect(std::unique_ptr<CEffect> effect, bool isNew) {
    // The type is read before the effect is moved away. It must be one that has a row in the
    // table.
    const EditorKind *kind = FindKind(effect->Type());
    return kind->edit(std::move(effect), isNew);
}
