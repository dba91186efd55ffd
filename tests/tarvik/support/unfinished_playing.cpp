#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"

// See unfinished_pages.cpp.

#define STAND_IN __attribute__((weak))

STAND_IN std::unique_ptr<CEffect> CloneEffect(const CEffect *) {
    return nullptr;
}
STAND_IN void CEffectPlayback::AddRunningEffect(std::unique_ptr<CEffectScene>) {}
STAND_IN void CEffectPlayback::StopConflictingEffects(CEffectScene &) {}
STAND_IN void CEffectPlayback::StopSameEffectInstances(CEffectScene &) {}
STAND_IN void CEffectPlayback::RestoreSplitLevels() {}
