// floor: grelmo_core
// Patching the largest rig, 43,350 pixels: each edit by itself, and against the same edit of a quarter of the pixels.
#include "bench/limits.h"
#include "grelmo/patch/patch_result.h"

namespace {

constexpr double kEditMs = 200;
/// Four times the pixels; sorting and caches take a little more. A square law would make it 16.
constexpr double kMostGrowth = 8;
constexpr int kChannels = 3;

using Edit = std::function<void(CCustomPatch &)>;

/// With the same pixels, flat or in five stages.
CellCount RigOf(int stages, int divisor) {
    return {255 / stages, 170 / divisor, stages};
}

/// The longest of them is the figure.
void EditAll(CCustomPatch &patch, double &longestMs) {
    const CellCount size = patch.Size();
    const QRect half(0, 0, size.columns / 2, size.rows);
    const Edit edits[] = {
        [&](auto &it) { it.ApplyWay(kByColumns | kSnake); },
        [&](auto &it) { it.Select(half, false); },
        [&](auto &it) { it.ApplyWay(kFromBottom); },
        [&](auto &it) { it.RemoveSelected(true); },
        [&](auto &it) { it.Select(it.Grid(), false); },
        [&](auto &it) {
            it.MoveSelected({-1, 0});
        },
        [&](auto &it) { it.Place(it.Grid(), true); },
        [&](auto &it) {
            it.Remove({3, 3}, false);
        },
        [&](auto &it) { it.SelectByAddress(kAllChannels - 5); },
        [&](auto &it) {
            it.Resize({size.columns / 2, size.rows, size.stages});
        },
        [&](auto &it) { it.Resize(size); },
        [&](auto &it) { it.SetStart(0); },
        [&](auto &it) { it.FillOrClear(); },
        [&](auto &it) { it.FillOrClear(); },
        [&](auto &it) { benchmark::DoNotOptimize(MakeCustomLayout(it, CreateRgbProfile(), size.stages > 1)); }};
    for (const Edit &edit : edits) {
        const auto start = std::chrono::steady_clock::now();
        edit(patch);
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
        longestMs = std::max(longestMs, took.count());
    }
}

void EditsOfACustomShape(benchmark::State &state) {
    const auto stages = int(state.range());
    CCustomPatch whole(RigOf(stages, 1), 0, kChannels), quarter(RigOf(stages, 4), 0, kChannels);
    double longestMs = 0;
    CompareTimes(
        state, [&] { EditAll(whole, longestMs); }, [&] { EditAll(quarter, longestMs); }, kMostGrowth);
    LimitFigure(state, "longest edit, ms", longestMs, kEditMs);
}
BENCHMARK(EditsOfACustomShape)->ArgName("stages")->Arg(1)->Arg(5);

void WiringAGrid(benchmark::State &state) {
    const auto stages = int(state.range());
    const PixelProfile rgb = CreateRgbProfile();
    const auto wire = [&](int divisor) {
        const CellCount size = RigOf(stages, divisor);
        benchmark::DoNotOptimize(
            MakeGridLayout({size.columns, size.rows, stages, 0, 0, 509, kChannels, kSnake}, rgb, stages > 1));
    };
    CompareTimes(
        state, [&] { wire(1); }, [&] { wire(4); }, kMostGrowth);
    LimitTime(state, kEditMs);
}
BENCHMARK(WiringAGrid)->ArgName("stages")->Arg(1)->Arg(5);

}  // namespace
