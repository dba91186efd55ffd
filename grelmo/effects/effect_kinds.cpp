/*
 * Makes a new effect from its type, or copies an effect that is known just by its base class. Both
 * go through one constant table with a row for each kind of effect, where two functions stand
 * beside the type. A linear search by type finds the row, and the chosen function then works with
 * the concrete class. The two entry points differ when no row is found: making gives null, copying
 * gives a plain CEffect.
 */
#include <algorithm>
#include <iterator>

#include "grelmo/effects/basic/black_out_effect.h"
#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/effects/broadcast/chroma_broadcast_effect.h"
#include "grelmo/effects/effect.h"
#include "grelmo/effects/objects/3d_object_effect.h"
#include "grelmo/effects/objects/particles_effect.h"
#include "grelmo/effects/patterns/2d_matrix_effect.h"
#include "grelmo/effects/patterns/3d_matrix_effect.h"
#include "grelmo/effects/pictures/gif_effect.h"
#include "grelmo/effects/pictures/gradient_effect.h"
#include "grelmo/effects/pictures/picture_effect.h"
#include "grelmo/effects/pictures/text_effect.h"
#include "grelmo/effects/pictures/video_effect.h"
#include "grelmo/effects/shaders/shader_effect.h"
#include "grelmo/effects/steps/step_effect.h"

namespace {

struct Kind {
    EffectType type;
    std::unique_ptr<CEffect> (*make)();
    std::unique_ptr<CEffect> (*copy)(const CEffect &source);
};

// The lambdas capture nothing, so they turn into plain function pointers and the table can be
// built at compile time.
template <class Effect>
constexpr Kind KindOf(EffectType type) {
    return {type, []() -> std::unique_ptr<CEffect> { return std::make_unique<Effect>(); },
            [](const CEffect &source) -> std::unique_ptr<CEffect> {
                // The cast isn't checked at run time: the type field of the source must name its
                // real class.
                return std::make_unique<Effect>(static_cast<const Effect &>(source));
            }};
}

constexpr Kind kKinds[] = {
    KindOf<CBlackOutEffect>(EffectType::BlackOut),
    KindOf<CColorEffect>(EffectType::Color),
    KindOf<CPictureEffect>(EffectType::Picture),
    KindOf<CGifEffect>(EffectType::Gif),
    KindOf<CVideoEffect>(EffectType::Video),
    KindOf<CTextEffect>(EffectType::Text),
    KindOf<C2DMatrixEffect>(EffectType::Matrix2D),
    KindOf<CShaderEffect>(EffectType::Shader),
    KindOf<CParticlesEffect>(EffectType::Particles),
    KindOf<C3DObjectEffect>(EffectType::Object3D),
    KindOf<C3DMatrixEffect>(EffectType::Matrix3D),
    KindOf<CStepEffect>(EffectType::Steps),
    KindOf<CChromaBroadcastEffect>(EffectType::Broadcast),
    KindOf<CGradientEffect>(EffectType::Gradient),
};
// Without a row for its type, an effect would be made as null and copied as a bare CEffect.
static_assert(HasEachEffectType(kKinds));

const Kind *FindKind(EffectType type) {
    const Kind *found =
        std::find_if(std::begin(kKinds), std::end(kKinds), [type](const Kind &kind) { return kind.type == type; });
    return found == std::end(kKinds) ? nullptr : found;
}

}  // namespace

std::unique_ptr<CEffect> MakeEffect(EffectType type) {
    const Kind *kind = FindKind(type);
    return kind ? kind->make() : nullptr;
}

std::unique_ptr<CEffect> CloneEffect(const CEffect *source) {
    // A null source takes the same way as an unknown type, so the caller gets an object either
    // way.
    const Kind *kind = source ? FindKind(source->type) : nullptr;
    return kind ? kind->copy(*source) : std::make_unique<CEffect>();
}
