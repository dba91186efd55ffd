/*
 * Gives each step a writer for a fixture, leaving steps that already have one unchanged.
 */
#include "tarvik/model/scene_levels.h"

#include "tarvik/effects/effect.h"

CSceneLevels::CSceneLevels() = default;

CSceneLevels::~CSceneLevels() = default;

void CSceneLevels::AddFixtureToSteps(CFixture &fixture) {
    for (const auto &step : steps)
        if (!step->FindWriter(&fixture))
            step->AddWriter(fixture);
}
