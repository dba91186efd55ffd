/*
 * Compares the input with lastLevels once enough time has gathered, and writes a step for each
 * range that changed; time without a change goes to holdMs of the last step. Start takes the
 * levels to compare with and, unless it is to wait for a change, writes the first steps at once.
 * The lock guards plan and steps between Pass, Start and TakeSteps, while recording is atomic and
 * can be cleared without it.
 */
#include "tarvik/engine/dmx_recorder.h"

#include <algorithm>

namespace {

constexpr int kShortestStepMs = 40;

}  // namespace

CDmxRecorder::CDmxRecorder(UniverseBank &inputBank) : input(inputBank) {}

void CDmxRecorder::Start(const RecordPlan &newPlan) {
    const std::lock_guard<std::mutex> guard(lock);
    if (recording) {
        return;
    }
    plan = newPlan;
    steps.clear();
    lastLevels.assign(plan.ranges.size(), {});
    totalMs = gatheredMs = stepCount = 0;
    for (size_t i = 0; i < plan.ranges.size(); ++i) {
        input.Get(plan.ranges[i].universe, lastLevels[i].data());
    }
    stepOpen = false;
    if (!plan.waitForChange) {
        AddFirstSteps();
    }
    recording = true;
}

/// All universes: one that changes later, or never, is lit from the beginning.
void CDmxRecorder::AddFirstSteps() {
    // After a wait, steps holds the change that ended it. lastLevels has it already, so it is
    // dropped here and written again with the other ranges.
    steps.clear();
    stepCount = 0;
    for (size_t i = 0; i < plan.ranges.size(); ++i) {
        AddStep(plan.ranges[i].universe, 0, lastLevels[i]);
    }
    stepOpen = !steps.empty();
    if (stepOpen) {
        steps.back().fadesIn = true;
    }
}

std::vector<RecordedStep> CDmxRecorder::TakeSteps() {
    const std::lock_guard<std::mutex> guard(lock);
    std::vector<RecordedStep> taken;
    // The last step still grows while the input stays as it is.
    const auto end = recording && !steps.empty() ? steps.end() - 1 : steps.end();
    taken.assign(steps.begin(), end);
    steps.erase(steps.begin(), end);
    return taken;
}

void CDmxRecorder::Pass(int elapsedMs) {
    if (!recording) {
        return;
    }
    const std::lock_guard<std::mutex> guard(lock);
    int stepMs = 0;
    // Waiting for the first change doesn't count towards stopAfterMs.
    if (stepOpen) {
        totalMs += elapsedMs;
        gatheredMs += elapsedMs;
        if (gatheredMs < plan.resolutionMs) {
            return;
        }
        // Whole multiples of 40 ms: with a resolution of 100, 130 gathered give 120 and leave 10
        // for the next step.
        stepMs = gatheredMs - gatheredMs % kShortestStepMs;
        gatheredMs -= stepMs;
    }

    bool changed = false;
    for (size_t i = 0; i < plan.ranges.size(); ++i) {
        // Universes that change together share the time: it has only passed once.
        changed |= AddChange(plan.ranges[i], lastLevels[i], changed ? 0 : stepMs);
    }
    if (changed && !stepOpen) {
        AddFirstSteps();
    } else if (!changed && stepOpen && !steps.empty()) {
        steps.back().holdMs += stepMs;
    }

    const bool timeIsOver = plan.stopAfterMs > 0 && totalMs >= plan.stopAfterMs;
    if (timeIsOver || (plan.stopAfterSteps > 0 && stepCount >= plan.stopAfterSteps)) {
        recording = false;
    }
}

bool CDmxRecorder::AddChange(const RecordPlan::Range &range, Levels &last, int stepMs) {
    Levels now{};
    input.Get(range.universe, now.data());
    // The last channel belongs to the range, hence the 1. Channels outside it neither make a step
    // nor get renewed.
    const auto from = now.begin() + range.first, to = now.begin() + range.last + 1;
    if (std::equal(from, to, last.begin() + range.first)) {
        return false;
    }
    std::copy(from, to, last.begin() + range.first);
    AddStep(range.universe, stepMs, last);
    return true;
}

void CDmxRecorder::AddStep(int universe, int stepMs, const Levels &levels) {
    // A second universe of the same pass comes with 0 and still gets 40.
    steps.push_back({universe, std::max(stepMs, kShortestStepMs), 0, levels, false});
    stepCount++;
}
