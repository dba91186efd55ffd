/*
 * Weak bodies for playing effects, of which ComputeEffect alone does real work and gives the scene
 * steps to play. AddRunningEffect drops what it is given, which agrees with FindPlayingEffectScene
 * finding nothing.
 */
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"

// What playing a show needs of files that are still being written; see unfinished.cpp.

#define UNFINISHED __attribute__((weak))

UNFINISHED void CEffectPlayback::AddRunningEffect(std::unique_ptr<CEffectScene>) {}
UNFINISHED void CEffectPlayback::StopConflictingEffects(CEffectScene &) {}
UNFINISHED void CEffectPlayback::StopSameEffectInstances(CEffectScene &) {}
UNFINISHED void CEffectPlayback::RestoreSplitLevels() {}
UNFINISHED bool CEffectPlayback::SwitchEffectScene(CEffectScene &, bool, bool) {
    return false;
}
UNFINISHED CEffectScene *CEffectPlayback::FindPlayingEffectScene(const CEffectScene &) const {
    return nullptr;
}
UNFINISHED void CEffectSteps::ComputeEffect(std::unique_ptr<CEffect> effect, CScene &scene, int) {
    // The scene takes over the effect; the three steps refer to it through `own`, as `effect` is
    // empty after the move.
    CEffect &own = *scene.effects.Append(std::move(effect));
    for (int i = 0; i < 3; ++i)
        scene.steps.Append(std::make_unique<CStepRenderer>(scene, 0, 100, own));
}
UNFINISHED void CEffectBinding::BindEffect(CEffect &) {}
UNFINISHED bool CEffectBinding::EffectAppliesToFixture(CEffect &, const CFixture &) const {
    return true;
}
