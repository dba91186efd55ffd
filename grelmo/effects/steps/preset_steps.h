#pragma once

#include <vector>

#include "grelmo/effects/effect_step.h"

class CEffectRuntime;

/// One cycle of what the runtime has generated, as steps that fade into each other and belong to no group yet.
std::vector<CEffectStep> MakePresetSteps(const CEffectRuntime &runtime);
