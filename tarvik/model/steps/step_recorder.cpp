#include "tarvik/model/steps/step_recorder.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/options_store.h"

namespace {

bool HasEditedChannel(const CFixture &fixture) {
    const Layer &marks = GetShow()->layers.sceneEditMarks;
    if (size_t(fixture.Universe()) >= marks.size()) {
        return false;
    }
    const Levels &row = marks[size_t(fixture.Universe())];
    const int end = std::min(fixture.Address() + fixture.ChannelCount(), kUniverseChannels);
    return std::any_of(row.begin() + fixture.Address(), row.begin() + end, [](quint8 mark) { return mark != 0; });
}

}  // namespace

void CStepRecorder::RecordEditLevels(bool selectedOnly) {
    CShow &show = *GetShow();
    if (selectedOnly) {
        for (CFixture *fixture : show.selection.Fixtures()) {
            step.AddWriter(*fixture).LoadEditLevels(true);
        }
        return;
    }
    for (const auto &fixture : show.Content().fixtures) {
        if (HasEditedChannel(*fixture)) {
            step.AddWriter(*fixture).LoadEditLevels(false);
        }
    }

    const Layer &marks = show.layers.sceneEditMarks;
    const auto &patched = show.Content().addressFixtures;
    for (size_t u = 0; u < marks.size(); ++u) {
        for (size_t a = 0; a < kUniverseChannels; ++a) {
            if (marks[u][a] && !patched[u][a] && !step.scene->active.Test(int(u), int(a))) {
                if (CFixture *channel = show.patch.GetChannelFixture(int(u), int(a))) {
                    step.AddWriter(*channel).LoadEditLevels(false);
                }
            }
        }
    }
}

void CStepRecorder::RecordFromInput(int universe) {
    CShow &show = *GetShow();
    const Layer &input = show.layers.inputLevels;
    if (size_t(universe) >= input.size()) {
        return;
    }
    const auto range = GetOptions()->recordedChannels[size_t(universe)];
    for (int a = std::max(range.first, 0); a <= std::min(range.last, kUniverseChannels - 1); ++a) {
        CFixture *fixture = show.Content().addressFixtures[size_t(universe)][size_t(a)];
        if (fixture) {
            a = fixture->Address() + fixture->ChannelCount() - 1;
        } else if (input[size_t(universe)][size_t(a)]) {
            fixture = show.patch.GetChannelFixture(universe, a);
        }
        if (fixture) {
            step.AddWriter(*fixture).LoadInputLevels();
        }
    }
}

void CStepRecorder::AddFixture(CFixture &fixture, bool checkUse) {
    if (!checkUse && !HasEditedChannel(fixture)) {
        return;
    }
    if (step.AddWriter(fixture).LoadEditLevels(checkUse)) {
        step.scene->AddFixtureToSteps(fixture);
    }
}

void CStepRecorder::ReloadFixture(CFixture &fixture) {
    if (auto writer = step.FindWriter(&fixture)) {
        writer->LoadEditLevels(true);
    } else {
        AddFixture(fixture, true);
    }
}

void CStepRecorder::CopyToFixtures(bool selectedOnly) {
    const auto copy = [this, selectedOnly](CFixture &fixture) {
        if (auto writer = step.FindWriter(&fixture)) {
            writer->LoadEditLevels(selectedOnly);
        } else {
            AddFixture(fixture, selectedOnly);
        }
    };
    if (selectedOnly) {
        for (CFixture *fixture : GetShow()->selection.Fixtures()) {
            copy(*fixture);
        }
    } else {
        for (const auto &fixture : GetShow()->Content().fixtures) {
            copy(*fixture);
        }
    }
}
