// floor: tarvik_shell tarvik_support

#include "bench/allocations.h"
#include "bench/full_show.h"
#include "bench/limits.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/shell/ticker.h"
#include "tarvik/windows/desk_windows.h"

namespace {

class CNoInput : public DmxInputSink {
public:
    void UniverseChanged(int) override {}
    void Buttons(const quint8[3], bool) override {}
    void Text(const QString &) override {}
};

/// The heartbeat of a desk with as much to do as it can have: advancing, merging and handing over. The DMX thread isn't
/// started, so nobody else takes time.
class CBusyDesk {
public:
    // Starting the ticker gives it the thread, and stopping it at once leaves all ticks to the
    // explicit calls. The one tick here takes what only a first tick has to do out of the
    // measurement.
    explicit CBusyDesk(int universes)
        : show(universes),
          devices(DeviceManagerOptions::ForDesk(), TestDeviceKeys(), SystemUsbBus(), nullptr),
          thread(devices, universes, input),
          ticker(windows) {
        show.Start(show.AddScene(int(show.fixtures.size())));
        ticker.Start(thread);
        ticker.Stop();
        ticker.Tick(25);
    }

    CFullShow show;
    CDeviceManager devices;
    // The thread takes this sink by reference, so it has to be declared before the thread.
    CNoInput input;
    CDmxThread thread;
    CDeskWindows windows;
    CTicker ticker;
};

void TickOfAFullDesk(benchmark::State &state) {
    const int universes = int(state.range(0));
    CBusyDesk desk(universes);
    // The counter runs on through the whole program, so the difference belongs to this loop. The
    // limit is 0 for all passes together: a single allocation in any tick breaks it.
    const qint64 before = allocations;
    for (auto _ : state) {
        desk.ticker.Tick(25);
    }
    LimitFigure(state, "allocations", double(allocations - before), 0);
    // The limit follows the number of universes: 1.25 for 128 and 0.625 for 64.
    LimitTime(state, 1.25 * universes / 128);
}
BENCHMARK(TickOfAFullDesk)->ArgName("universes")->Arg(128)->Arg(64)->Unit(benchmark::kMillisecond);

/// The same bytes faded, merged and copied with nothing around.
void TickAgainstABareLoop(benchmark::State &state) {
    CBusyDesk desk(128);
    Layer from(128), to(128), merged(128), sent(128);
    for (Levels &levels : to) {
        levels.fill(200);
    }
    // The compiler has to read a volatile value anew each time, so it can't work out the fade in
    // advance.
    volatile float given = 0.3f;
    CompareTimes(
        state, [&desk] { desk.ticker.Tick(25); },
        [&] {
            const double part = double(given);
            for (size_t u = 0; u < merged.size(); ++u) {
                for (size_t i = 0; i < size_t(kUniverseChannels); ++i) {
                    // Fades between the two layers and keeps the higher level. From 0 to 200, a
                    // part of 0.3 gives 60, which replaces a lower merged level and leaves a
                    // higher one alone.
                    merged[u][i] = std::max(merged[u][i], quint8(from[u][i] + part * (to[u][i] - from[u][i])));
                }
            }
            std::copy(merged.begin(), merged.end(), sent.begin());
            // Without this the compiler could drop the loop, as nobody reads the result.
            benchmark::DoNotOptimize(sent.data());
        },
        8);
}
BENCHMARK(TickAgainstABareLoop)->Unit(benchmark::kMillisecond);

}  // namespace
