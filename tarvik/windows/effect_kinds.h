#pragma once

#include <array>

#include "common/base/texts.h"
#include "tarvik/effects/effect.h"
#include "tarvik/widgets/skin_pictures.h"

/// A kind of effect that steps can be made from, as the user knows it.
struct EffectKind {
    EffectType type;
    Text name;
    Icon24 icon;
};

/// In the order in which they are offered.
extern const std::array<EffectKind, 9> kStepEffectKinds;
/// Null for another one.
const EffectKind *FindEffectKind(EffectType type);

/// Whether a new effect of the type can be made for the selected fixtures.
bool SuitsSelection(EffectType type);
