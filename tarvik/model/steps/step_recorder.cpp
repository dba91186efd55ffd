/*
 * Fills a step from the edit layer or from the DMX input. Both ways first settle which fixtures
 * take part, also for channels that have no patched fixture, then give them writers and let these
 * load the levels. Only recording the edit levels brings the scene's other steps into line
 * afterwards.
 */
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
    // A fixture that reaches past the end of the universe is searched only up to there.
    const int end = std::min(fixture.Address() + fixture.ChannelCount(), kUniverseChannels);
    return std::any_of(row.begin() + fixture.Address(), row.begin() + end, [](quint8 mark) { return mark != 0; });
}

}  // namespace

void CStepRecorder::RecordEditLevels(bool selectedOnly) {
    CShow &show = *GetShow();
    std::vector<CFixture *> fixtures;
    if (selectedOnly) {
        const QVector<CFixture *> &selected = show.selection.Fixtures();
        fixtures.assign(selected.begin(), selected.end());
    } else {
        for (const auto &fixture : show.Content().fixtures) {
            if (HasEditedChannel(*fixture)) {
                fixtures.push_back(fixture.get());
            }
        }
        // Edited channels without a patched fixture would be lost by the loop above, so each gets
        // a fixture from the patch.
        const auto &patched = show.Content().addressFixtures;
        const Layer &marks = show.layers.sceneEditMarks;
        for (size_t u = 0; u < marks.size(); ++u) {
            for (size_t a = 0; marks[u] != Levels{} && a < kUniverseChannels; ++a) {
                if (marks[u][a] && !patched[u][a]) {
                    fixtures.push_back(show.patch.GetChannelFixture(int(u), int(a)));
                }
            }
        }
    }
    // Compared below to see whether fixtures joined; only then do the other steps need to follow.
    const size_t count = step.Writers().size();
    step.AddMissingFixtures(fixtures);
    for (const CFixture *fixture : fixtures) {
        // The writer is there for certain, since the line before the loop added those that were
        // missing.
        step.FindWriter(fixture)->LoadEditLevels(selectedOnly);
    }
    if (step.Writers().size() > count) {
        step.scene->SyncStepFixtures(&step, nullptr);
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
            // Jumps to the fixture's last channel, so that it is taken once: at address 10 with 4
            // channels, a becomes 13 and the loop goes on at 14. A fixture that only partly lies
            // in the range is still taken whole.
            a = fixture->Address() + fixture->ChannelCount() - 1;
        } else if (input[size_t(universe)][size_t(a)]) {
            fixture = show.patch.GetChannelFixture(universe, a);
        }
        if (fixture) {
            // Adds without looking for an existing writer, so the step shouldn't hold these
            // fixtures yet.
            step.AddWriter(*fixture).LoadInputLevels();
        }
    }
}
