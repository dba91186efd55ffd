/*
 * Weak bodies for scenes and their levels, in which the level calls change nothing, whatever they
 * are given.
 */
#include "tarvik/model/scene.h"

// See unfinished_pages.cpp.

#define STAND_IN __attribute__((weak))

// Takes over just the name, so the new scene has none of the other's steps.
STAND_IN CScene::CScene(const CScene &other, int) : CScene(other.name) {}
STAND_IN void CSceneLevels::SyncStepFixtures(const CStepRenderer *, const CStepRenderer *) {}
STAND_IN void CSceneLevels::Repatch(const std::vector<ChannelMove> &) {}
STAND_IN void CSceneLevels::AddMask(const Mask *) {}
STAND_IN void CSceneLevels::RemoveMask(const Mask *) {}
STAND_IN void CSceneLevels::ReleaseChannel(int, int) {}
STAND_IN void CSceneLevels::ReleaseFixtureChannel(const CFixture &, int) {}
STAND_IN void CSceneLevels::RemovePresetEffects() {}
STAND_IN void CSceneLevels::ClearSteps() {}
