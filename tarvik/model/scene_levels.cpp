#include "tarvik/model/scene_levels.h"

#include "tarvik/effects/effect.h"

CSceneLevels::CSceneLevels() = default;

CSceneLevels::~CSceneLevels() = default;

void CSceneLevels::AddFixtureToSteps(CFixture &fixture) {
    for (const auto &step : steps)
        if (!step->FindWriter(&fixture))
            step->AddWriter(fixture);
}

void CSceneLevels::SyncStepFixtures(const CStepRenderer *a, const CStepRenderer *b) {
    for (const CStepRenderer *step : {a, b}) {
        if (!step)
            continue;
        for (size_t i = 0; i < step->Writers().size(); ++i)
            AddFixtureToSteps(step->Writers()[i].Fixture());
    }
}
