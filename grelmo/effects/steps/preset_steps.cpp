#include "grelmo/effects/steps/preset_steps.h"

#include "common/base/erase_if.h"
#include "grelmo/effects/steps/effect_runtime.h"

namespace {

// The fade of the step that each sample becomes; 0 for a sample that is left out.

/// A sample that is too short for a step gives its time to the next.
std::vector<int> CurveFades(int lengthMs) {
    std::vector<int> fades;
    int used = 0;
    for (int sample = 1; sample <= kCurveSamples; ++sample) {
        const int end = int(qint64(lengthMs) * sample / kCurveSamples);
        used += fades.emplace_back((end - used) / kStepGridMs * kStepGridMs);
    }
    return fades;
}

/// When the cycle is too short for all points, those that are kept lie evenly along the whole path.
std::vector<int> PathFades(int lengthMs, int points) {
    const StepDivision division = StepDivision::Of(lengthMs, points);
    std::vector<int> fades(size_t(points), 0);
    for (int step = 0; step < division.count; ++step) {
        fades[size_t(qint64(step) * points / division.count)] = division.TimeOf(step);
    }
    return fades;
}

}  // namespace

std::vector<CEffectStep> MakePresetSteps(const CEffectRuntime &runtime) {
    if (runtime.SampleCount() == 0 || (runtime.Curve() && runtime.Curve()->entries.isEmpty())) {
        return {};
    }
    const int length = runtime.Effect()->length;
    const std::vector<int> fades = runtime.Curve() ? CurveFades(length) : PathFades(length, runtime.SampleCount());
    std::vector<CEffectStep> steps(fades.size());
    for (size_t sample = 0; sample < steps.size(); ++sample) {
        steps[sample].fade = fades[sample];
        steps[sample].wait = 0;
    }
    for (size_t fixture = 0; fixture < runtime.Fixtures().size(); ++fixture) {
        const int universe = runtime.Fixtures()[fixture].universe;
        runtime.ForEachLevel(int(fixture), [&](int sample, int channel, quint8 level, bool isFine) {
            if (fades[size_t(sample)] > 0) {
                steps[size_t(sample)].SetLevel(universe, channel, level,
                                               isFine ? LevelSource::PresetFine : LevelSource::Preset);
            }
        });
    }
    EraseIf(steps, [](const CEffectStep &step) { return step.fade == 0; });
    return steps;
}
