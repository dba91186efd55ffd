// How long a great show takes to open and to save.
// floor: tarvik_core
#include <QFile>
#include <QTemporaryDir>
#include <chrono>

#include "bench/limits.h"
#include "common/profiles/channel_types.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"

namespace {

constexpr int kChannels = 6;
constexpr int kFixturesOfStep = 50;
constexpr int kStepsOfScene = 10;
// The division rounds down: of the 512 channels of a DMX universe, 85 fixtures of 6 channels take
// 510, and no fixture crosses into the next universe.
constexpr int kFixturesOfUniverse = kUniverseChannels / kChannels;

/// 2 fixtures and 10 steps for each scene.
struct GreatShow {
    // The fixtures come first because the scenes write to them. With 500 scenes there are 1,000
    // fixtures, which fill universes 0 to 11 of the 16. Waiting for the saver makes sure that the
    // file is complete before a benchmark reads it.
    explicit GreatShow(int scenes) {
        show.SetUniverseCount(16);
        AddFixtures(2 * scenes);
        for (int i = 0; i < scenes; ++i) {
            AddScene(i);
        }
        show.UpdatePatch(true);
        show.saver.Save(path, {}, {});
        show.saver.Wait();
    }

    // All fixtures share one profile of six channels, whose types follow each other from Red on.
    // The profile is complete and refreshed before the first fixture is patched with it.
    void AddFixtures(int count) {
        ShowContent &content = show.Content();
        CFixtureProfileData &profile = *content.profiles.Append(std::make_unique<CFixtureProfileData>());
        for (int i = 0; i < kChannels; ++i) {
            profile.modes[0].Append(std::make_unique<CProfileChannel>())->type = ChannelType::Red + i;
        }
        profile.Refresh();
        FixtureSetup setup;
        setup.profile = &profile;
        for (int i = 0; i < count; ++i) {
            setup.id = i + 1;
            setup.universe = i / kFixturesOfUniverse;
            // Addresses count from 0 within the universe: fixture 100 is the 16th of universe 1
            // and starts at 15 * 6 = 90.
            setup.address = i % kFixturesOfUniverse * kChannels;
            show.patch.AddFixture(setup, {});
        }
    }

    void AddScene(int number) {
        ShowContent &content = show.Content();
        CScene &scene = *content.pages.At(0)->scenes.Append(std::make_unique<CScene>(QString::number(number)));
        for (int i = 0; i < kStepsOfScene; ++i) {
            CStepRenderer &step = *scene.steps.Append(std::make_unique<CStepRenderer>(scene, 100, 900));
            for (int j = 0; j < kFixturesOfStep; ++j) {
                // Each scene starts one fixture further than the last. Of 50 scenes, the last
                // takes fixtures 49 to 98 out of 100, so the modulo matters only below 49 scenes.
                CFixture *fixture = content.fixtures.At((number + j) % content.fixtures.Count());
                CFixtureLevelWriter writer = step.AddWriter(*fixture);
                for (int channel = 0; channel < kChannels; ++channel) {
                    // The sum is cut to a byte, which varies the levels between scenes, steps,
                    // fixtures and channels. Scene 40, step 2, fixture 3 and channel 4 give 280 +
                    // 62 + 9 + 4 = 355, stored as 99.
                    writer.SetLevel(channel, quint8(number * 7 + i * 31 + j * 3 + channel));
                }
            }
        }
        // The duration follows from the steps, so it is computed once they are all there.
        scene.ComputeDuration();
    }

    CShow show;
    COptionsStore options;
    CDesk desk;
    // This takes the three members above by reference, so they have to be declared before it.
    CPublished published{show, options, desk};
    QTemporaryDir folder;
    const QString path = folder.filePath("great.ol3");
};

void OpenShow(benchmark::State &state) {
    GreatShow great(int(state.range(0)));
    for (auto _ : state) {
        if (!great.show.LoadFromFile(great.path).ok) {
            state.SkipWithError("The show can't be read");
        }
    }
    // The limit grows with the show: 100 for 50 scenes and 1,000 for 500.
    LimitTime(state, 2.0 * double(state.range(0)));
}
BENCHMARK(OpenShow)->ArgName("scenes")->Arg(50)->Arg(500)->Unit(benchmark::kMillisecond);

void SaveShow(benchmark::State &state) {
    GreatShow great(int(state.range(0)));
    for (auto _ : state) {
        great.show.saver.Save(great.path, {}, {});
        // Save hands the work to the saver, and its outcome is known from Wait. Waiting inside the
        // loop makes the writing part of the measured time.
        if (!great.show.saver.Wait().ok) {
            state.SkipWithError("The show can't be written");
        }
    }
    LimitTime(state, 4.0 * double(state.range(0)));
}
BENCHMARK(SaveShow)->ArgName("scenes")->Arg(50)->Arg(500)->Unit(benchmark::kMillisecond);

/// The longest time between two chances for a tick.
void TickWhileSaving(benchmark::State &state) {
    using Clock = std::chrono::steady_clock;
    GreatShow great(500);
    Clock::duration longest{};
    for (auto _ : state) {
        auto last = Clock::now();
        // Each call measures the gap since the one before. The saver gets it as a callback, and
        // the call after Save adds the last stretch up to its return. `last` starts anew in each
        // pass, so time spent in Wait isn't counted, while `longest` is kept over all passes.
        const auto breathe = [&] {
            const auto now = Clock::now();
            longest = std::max(longest, now - last);
            last = now;
        };
        great.show.saver.Save(great.path, breathe, {});
        breathe();
        great.show.saver.Wait();
    }
    LimitFigure(state, "ms", std::chrono::duration<double, std::milli>(longest).count(), 25);
}
BENCHMARK(TickWhileSaving)->Unit(benchmark::kMillisecond);

}  // namespace
