/*
 * Turns the settings into a plan for recording DMX input, and what was recorded into steps of a
 * scene. MakeRecordPlan bounds the limits and gives each usable universe one channel range.
 * AddRecordedSteps passes levels through the published show: it puts them into the show's input
 * levels, and the new step reads them from there. So a show must be published, and its input
 * levels hold the last recorded ones afterwards.
 */
#include "tarvik/engine/recorded_steps.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/app_settings.h"
#include "tarvik/model/steps/step_renderer.h"

namespace {

// May name a universe twice, or one that the desk does not run; MakeRecordPlan drops those.
QVector<int> RecordedUniverses(const CAppSettings &settings, const QList<DeviceRef> &interfaces) {
    QVector<int> universes;
    if (settings.artNetIn.enabled) {
        for (int port = 0; port < std::min(settings.artNetIn.portCount, ArtNetInSettings::kPorts); ++port) {
            universes.append(settings.artNetIn.portUniverse[size_t(port)]);
        }
        return universes;
    }
    for (const DeviceRef &record : interfaces) {
        for (const DevicePort &port : record->ports) {
            if (record->IsOpen() && port.mode == kPortInput) {
                universes.append(port.universe);
            }
        }
    }
    return universes;
}

/// A change concerns one universe; the others must not go dark with its step.
void KeepOtherUniverses(const CStepRenderer &before, CStepRenderer &step, int changedUniverse) {
    for (const CFixtureLevelWriter &writer : before.Writers()) {
        if (writer.Fixture().Universe() != changedUniverse) {
            step.AddWriter(writer.Fixture(), writer.Levels(), writer.Count());
        }
    }
}

}  // namespace

RecordPlan MakeRecordPlan(const CAppSettings &settings, const QList<DeviceRef> &interfaces, int universeCount) {
    const auto &wanted = settings.dmxRecording;
    RecordPlan plan;
    plan.resolutionMs = wanted.period;
    plan.waitForChange = wanted.waitFirstChange;
    // 0 stands for no limit here and below, so a wanted limit of 0 is raised to 1 to remain one.
    plan.stopAfterMs = wanted.stopAfterTime ? std::max(wanted.seconds * 1000, 1) : 0;
    plan.stopAfterSteps = wanted.stopAfterCount ? std::max(wanted.count, 1) : 0;

    QVector<int> known;
    for (const int universe : RecordedUniverses(settings, interfaces)) {
        if (universe < 0 || universe >= universeCount || known.contains(universe)) {
            continue;
        }
        known.append(universe);
        const auto range = settings.recordedChannels[size_t(universe)];
        // A stored range of -5 to 20 becomes 0 to 20. One that is empty after this adds nothing to
        // the plan.
        const int first = std::max(range.first, 0), last = std::min(range.last, kUniverseChannels - 1);
        if (first <= last) {
            plan.ranges.push_back({universe, first, last});
        }
    }
    return plan;
}

void AddRecordedSteps(CScene &scene, const std::vector<RecordedStep> &steps, bool timeAsFade) {
    for (const RecordedStep &recorded : steps) {
        GetShow()->layers.inputLevels[size_t(recorded.universe)] = recorded.levels;
        // Fade and wait always add up to time plus hold: 40 and 100 ms give a fade of 40 and a
        // wait of 100, or no fade and a wait of 140.
        const int fade = timeAsFade || recorded.fadesIn ? recorded.timeMs : 0;
        const int wait = recorded.timeMs + recorded.holdMs - fade;
        auto step = std::make_unique<CStepRenderer>(scene, fade, wait);
        step->RecordFromInput(recorded.universe);
        if (!scene.steps.IsEmpty()) {
            KeepOtherUniverses(*scene.steps.At(scene.steps.Count() - 1), *step, recorded.universe);
        }
        scene.steps.Append(std::move(step));
    }
}
