// floor: tarvik_support

#include <chrono>

#include "bench/limits.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/matrix.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

using Clock = std::chrono::steady_clock;

// Measures how long the desk is kept from a tick while a large effect is started or written into a
// scene. CLongEffect builds the show and hooks itself into the breathe callback of the effect
// steps, so that long work reports each moment at which a tick could run. Measure puts a breath at
// either end of the work, and the longest gap between two breaths is the figure that the
// benchmarks limit. Preparing and releasing the effects stays outside Measure.
constexpr double kLongestPause = 60;  // two ticks are late, which nobody sees

/// Five hundred heads on a path of so many points, and the longest time for which the desk can't run a tick.
class CLongEffect {
public:
    explicit CLongEffect(GenericProfile profile = GenericProfile::MovingHead, int count = 500)
        : fixtures(desk.AddFixtures(profile, count)) {
        desk.Select(QVector<CFixture *>(fixtures.begin(), fixtures.end()));
        // The callback keeps a pointer to this object, which therefore must stay where it is as
        // long as the show can call it.
        desk.show.effectSteps.breathe = [this] { Breathe(); };
    }
    static std::unique_ptr<CEffect> Make(int points) {
        auto effect = std::make_unique<CPanTiltEffect>();
        // The shape has two controls, so each gets half: 2000 points are 1000 for each.
        effect->shape.pointsPerControl = points / 2;
        effect->shape.controls = {{0, 0}, {60000, 60000}};
        effect->pointTime = 40;
        return effect;
    }
    void Breathe() {
        const Clock::time_point now = Clock::now();
        longest = std::max(longest, std::chrono::duration<double, std::milli>(now - last).count());
        last = now;
    }
    template <class Work>
    void Measure(Work work) {
        // Starts the gap here, so that the time since the last measured work doesn't count.
        last = Clock::now();
        work();
        // Closes the last gap. Work that never breathes would otherwise leave no trace, and here
        // counts in full.
        Breathe();
    }

    // Must stand before the fixtures, which the constructor's initializer takes from it.
    ShowBuilder desk{128};
    const std::vector<CFixture *> fixtures;
    double longest = 0;

private:
    Clock::time_point last;
};

void StartLongEffect(benchmark::State &state) {
    CLongEffect effect;
    CShow &show = effect.desk.show;
    CEffectScene &source = show.effectPlayback.NewEffectScene();
    source.effects.Append(CLongEffect::Make(int(state.range(0))));
    for (auto _ : state) {
        effect.Measure([&] { show.effectPlayback.StartEffectScene(&source); });
        // Measured as well, as work left over for the first tick after the start also holds up the
        // desk.
        effect.Measure([&] { effect.desk.Tick(); });
        show.effectPlayback.ReleaseEffects();
        effect.desk.Tick();
    }
    LimitFigure(state, "ms without a tick", effect.longest, kLongestPause);
}
BENCHMARK(StartLongEffect)->ArgName("points")->Arg(400)->Arg(2000)->Unit(benchmark::kMillisecond);

/// Here it's the frames that take long: so many on a matrix of 128 by 128 fixtures.
void StartLongMatrixEffect(benchmark::State &state) {
    constexpr int kSide = 128;
    CLongEffect effect(GenericProfile::Rgb, kSide * kSide);
    CShow &show = effect.desk.show;
    CMatrix &matrix = effect.desk.AddMatrix(effect.fixtures, kSide);
    show.Content().currentGroup->selectedMatrices = {&matrix};

    auto circles = std::make_unique<CMatrixAnimEffect>(40);
    // Reckons the frames as size times number, so the size is the wanted count divided by the
    // number, rounded down.
    circles->size = int(state.range(0)) / circles->number;
    CEffectScene &source = show.effectPlayback.NewEffectScene();
    source.effects.Append(std::move(circles));
    bool starts = true;
    for (auto _ : state) {
        // A start that fails is quick and would meet the limit with ease, so one failure in any
        // iteration is kept and reported.
        effect.Measure([&] { starts &= show.effectPlayback.StartEffectScene(&source); });
        show.effectPlayback.ReleaseEffects();
        effect.desk.Tick();
    }
    if (!starts) {
        state.SkipWithError("the effect doesn't start");
    }
    LimitFigure(state, "ms without a tick", effect.longest, kLongestPause);
}
BENCHMARK(StartLongMatrixEffect)->ArgName("frames")->Arg(400)->Arg(2000)->Iterations(2)->Unit(benchmark::kMillisecond);

/// The scene has other steps with other fixtures already.
void ApplyLongEffectToScene(benchmark::State &state) {
    CLongEffect effect;
    ShowBuilder &desk = effect.desk;
    std::vector<FixtureLevels> levels;
    for (CFixture *fixture : desk.AddFixtures(GenericProfile::Rgb, 500, 28)) {
        levels.push_back({*fixture, {1, 2, 3}});
    }
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 1000, levels);
    for (auto _ : state) {
        std::unique_ptr<CEffect> edited = CLongEffect::Make(int(state.range(0)));
        // The effect itself doesn't move when its owner does, so this reference still holds after
        // SetEffect has taken the pointer.
        CEffect &bound = *edited;
        desk.show.effectRuntime.SetEffect(std::move(edited));
        desk.show.effectBinding.BindEffect(bound);
        // Only the writing into the scene is timed; making and binding the effect are not.
        effect.Measure(
            [&] { desk.show.effectSteps.ApplyEffectToScene(&scene, true, CEffectSteps::Refresh::None, -1, -1); });
    }
    LimitFigure(state, "ms without a tick", effect.longest, kLongestPause);
}
BENCHMARK(ApplyLongEffectToScene)->ArgName("points")->Arg(400)->Arg(2000)->Unit(benchmark::kMillisecond);

}  // namespace
