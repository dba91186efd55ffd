/*
 * Makes a CCurveEffect for the curve type and returns null for other types.
 */
#include "tarvik/effects/curve_effect.h"

// See unfinished_pages.cpp.

__attribute__((weak)) std::unique_ptr<CEffect> CreateEffect(int type) {
    if (type == int(EffectType::Curve))
        return std::make_unique<CCurveEffect>();
    return nullptr;
}
