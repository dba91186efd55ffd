// floor: tarvik_core
#include <numeric>

#include "bench/limits.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/options_store.h"

namespace {

/// All universes in use, with levels in every layer, and a scene that is being edited.
struct FullDesk {
    FullDesk() {
        // Comes first, since the loops below run over the universes in the layers.
        show.SetUniverseCount(kMaxUniverses);
        CLevelLayers &layers = show.layers;
        quint8 next = 0;
        for (Layer *layer : {&layers.sceneLevels, &layers.liveLevels, &layers.sceneEditLevels}) {
            for (Levels &universe : *layer) {
                // Each universe starts 7 higher than the one before, and the quint8 wraps at 256:
                // the first runs 7, 8 … 255, 0, 1 and so on, and the 37th starts at 3.
                // Neighbouring universes and layers so hold different levels.
                std::iota(universe.begin(), universe.end(), next += 7);
            }
        }
        for (size_t universe = 0; universe < kMaxUniverses; ++universe) {
            for (size_t address = 0; address < kUniverseChannels; ++address) {
                // Marks at every third and every fifth channel give the merge all four cases:
                // channel 0 has both marks, 3 only the live one, 5 only the edit one, and 1 none.
                layers.liveMarks[universe][address] = address % 3 == 0;
                layers.sceneEditMarks[universe][address] = address % 5 == 0;
            }
        }
        ShowContent &content = show.Content();
        std::fill(content.universeUsed.begin(), content.universeUsed.end(), quint8(1));
        // The page owns the scene; editScene only points to it.
        content.editScene = content.currentPage->scenes.Append(std::make_unique<CScene>("Edited"));
    }

    CShow show;
    COptionsStore options;
    CDesk desk;
    // Declared last because it takes the three members above, which must exist before it and
    // outlive it.
    CPublished published{show, options, desk};
};

void MergeAllLayersOf128Universes(benchmark::State &state) {
    FullDesk desk;
    for (auto _ : state) {
        desk.show.output.ComputeOutput();
    }
    LimitTime(state, 0.2);
}

}  // namespace

BENCHMARK(MergeAllLayersOf128Universes);

namespace {

void MergingAgainstPlainCopy(benchmark::State &state) {
    FullDesk desk;
    Layer copy(kMaxUniverses);
    CompareTimes(
        state, [&desk] { desk.show.output.ComputeOutput(); },
        [&desk, &copy] {
            // The yardstick is copying a single layer, the least that any pass over all universes
            // costs.
            std::copy(desk.show.layers.sceneLevels.begin(), desk.show.layers.sceneLevels.end(), copy.begin());
            // Nobody reads the copy, so without these two calls the compiler could drop it and the
            // comparison would be with nothing.
            benchmark::DoNotOptimize(copy.data());
            benchmark::ClobberMemory();
        },
        60);
}

}  // namespace

BENCHMARK(MergingAgainstPlainCopy);
