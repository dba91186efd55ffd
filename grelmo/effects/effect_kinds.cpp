#include <algorithm>
#include <iterator>

#include "grelmo/effects/basic/black_out_effect.h"
#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/effects/effect.h"

namespace {

struct Kind {
    EffectType type;
    std::unique_ptr<CEffect> (*make)();
    std::unique_ptr<CEffect> (*copy)(const CEffect &source);
};

template <class Effect>
constexpr Kind KindOf(EffectType type) {
    return {type, []() -> std::unique_ptr<CEffect> { return std::make_unique<Effect>(); },
            [](const CEffect &source) -> std::unique_ptr<CEffect> {
                return std::make_unique<Effect>(static_cast<const Effect &>(source));
            }};
}

constexpr Kind kKinds[] = {
    KindOf<CBlackOutEffect>(EffectType::BlackOut),
    KindOf<CColorEffect>(EffectType::Color),
};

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
    const Kind *kind = source ? FindKind(source->type) : nullptr;
    return kind ? kind->copy(*source) : std::make_unique<CEffect>();
}
