// floor: tarvik_support

#include "bench/allocations.h"
#include "bench/full_show.h"
#include "bench/limits.h"

namespace {

/// Every channel of all universes fades on every tick.
void AllChannelsFade(benchmark::State &state) {
    const int universes = int(state.range(0));
    CFullShow show(universes);
    show.Start(show.AddScene(int(show.fixtures.size())));
    const qint64 before = allocations;
    for (auto _ : state) {
        show.Tick();
    }
    LimitFigure(state, "allocations", double(allocations - before), 0);
    LimitTime(state, 1.25 * universes / 128);
}
BENCHMARK(AllChannelsFade)->ArgName("universes")->Arg(128)->Arg(64)->Unit(benchmark::kMillisecond);

/// The live colour and the dimmer of the desk lie over all that plays.
void LiveCommandsOverAllChannels(benchmark::State &state) {
    CFullShow show(128);
    show.Start(show.AddScene(int(show.fixtures.size())));
    show.desk.show.live.SetLiveColor(200, 100, 0);
    show.desk.show.live.SetDimmer(30);
    const qint64 before = allocations;
    for (auto _ : state) {
        show.desk.show.output.ComputeOutput();
    }
    LimitFigure(state, "allocations", double(allocations - before), 0);
    LimitTime(state, 1.25);
}
BENCHMARK(LiveCommandsOverAllChannels)->Unit(benchmark::kMillisecond);

/// What finding the channels, rendering the step and asking for the marks cost beside the fades themselves.
void AllChannelsFadeAgainstABareLoop(benchmark::State &state) {
    CFullShow show(128);
    show.Start(show.AddScene(int(show.fixtures.size())));
    Layer from(128), to(128), out(128);
    for (Levels &levels : to) {
        levels.fill(200);
    }
    volatile float given = 0.3f;
    CompareTimes(
        state, [&show] { show.Tick(); },
        [&] {
            const double part = double(given);
            for (size_t u = 0; u < out.size(); ++u) {
                for (size_t i = 0; i < size_t(kUniverseChannels); ++i) {
                    out[u][i] = std::max(out[u][i], quint8(from[u][i] + part * (to[u][i] - from[u][i])));
                }
            }
            benchmark::DoNotOptimize(out.data());
        },
        8);
}
BENCHMARK(AllChannelsFadeAgainstABareLoop)->Unit(benchmark::kMillisecond);

/// Twice the universes cost at most twice the time, and a little for the machine's mood.
void TwiceTheUniverses(benchmark::State &state) {
    // Only one show is published at a time, so both sizes play in the same one.
    CFullShow show(128);
    CScene &half = show.AddScene(int(show.fixtures.size()) / 2);
    CScene &whole = show.AddScene(int(show.fixtures.size()));
    show.Start(half);
    CPageScene *halfEntry = show.desk.Page().FindEntry(&half);
    show.Start(whole);
    CPageScene *wholeEntry = show.desk.Page().FindEntry(&whole);
    CPage &page = show.desk.Page();
    CompareTimes(
        state, [&] { page.AdvanceScene(*wholeEntry, 25); }, [&] { page.AdvanceScene(*halfEntry, 25); }, 2.2);
}
BENCHMARK(TwiceTheUniverses)->Unit(benchmark::kMillisecond);

/// A thousand scenes that don't play cost nothing.
void OneOfAThousandScenes(benchmark::State &state) {
    using Clock = std::chrono::steady_clock;
    const auto measure = [](int scenes) {
        CFullShow show(16);
        CScene &played = show.AddScene(100);
        for (int i = 1; i < scenes; ++i) {
            show.AddScene(100);
        }
        show.Start(played);
        auto best = Clock::duration::max();
        for (int round = 0; round < 50; ++round) {
            const auto start = Clock::now();
            for (int i = 0; i < 200; ++i) {
                show.Tick();
            }
            best = std::min(best, Clock::duration(Clock::now() - start));
        }
        return double(best.count());
    };
    double ratio = 0;
    for (auto _ : state) {
        ratio = measure(1000) / measure(1);
    }
    LimitFigure(state, "ratio to one scene", ratio, 1.3);
}
BENCHMARK(OneOfAThousandScenes)->Iterations(1);

}  // namespace
