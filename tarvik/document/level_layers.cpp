/*
 * Clears and fills the level memory that the rest of the program reads and writes directly.
 * Allocate must come first, as the other methods index or fill layers of that size. Clearing
 * between ticks passes over unused universes, so whoever writes to a universe has to mark it in
 * universeUsed.
 */
#include "tarvik/document/level_layers.h"

#include <algorithm>

#include "common/profiles/profile_channel.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/scenes/scene.h"

namespace {

/// The other half of a 16-bit channel; -1 for one that stands alone.
int OtherHalf(const ShowContent &content, size_t universe, size_t address) {
    // The distance in the profile is applied to the address: at address 10, with index 2 and a
    // pair at index 3, the result is 11.
    const CProfileChannel *channel = content.addressChannels[universe][address];
    const int half = channel && channel->pair ? int(address) + channel->pair->index - channel->index : -1;
    return content.IsChannel(int(universe), half) ? half : -1;
}

}  // namespace

void CLevelLayers::Allocate(int universeCount) {
    for (Layer *layer : {&sceneLevels, &liveLevels, &liveMarks, &liveEnable, &sceneEditLevels, &sceneEditMarks,
                         &maskLevels, &maskMarks, &effectMarks, &outputLevels, &inputLevels, &saDimmerMarks}) {
        layer->assign(size_t(universeCount), {});
    }
    // The marks for enabled channels must become 1, since a fresh layer is all 0.
    Reset();
}

void CLevelLayers::Reset() {
    for (Layer *layer : {&sceneLevels, &liveLevels, &liveMarks, &sceneEditLevels, &sceneEditMarks, &maskLevels,
                         &maskMarks, &effectMarks, &outputLevels}) {
        std::fill(layer->begin(), layer->end(), Levels{});
    }
    for (Levels &enabled : liveEnable) {
        enabled.fill(1);
    }
}

void CLevelLayers::ClearUsed(Layer &layer) {
    const std::vector<quint8> &used = show.Content().universeUsed;
    for (size_t universe = 0; universe < used.size(); ++universe) {
        // An unused universe keeps what its layer holds.
        if (used[universe]) {
            layer[universe].fill(0);
        }
    }
}

void CLevelLayers::ClearSceneOutput() {
    ClearUsed(sceneLevels);
}

void CLevelLayers::ClearSceneEditLevels() {
    ClearUsed(sceneEditLevels);
    ClearUsed(sceneEditMarks);
}

void CLevelLayers::ClearMaskLevels() {
    ClearUsed(maskLevels);
    ClearUsed(maskMarks);
}

void CLevelLayers::ClearLiveLevels() {
    // Asked before the wipe, so that clearing nothing does not count as a change to the show.
    if (HasLiveLevels()) {
        GetDesk().state.showChanges.Add();
    }
    std::fill(liveLevels.begin(), liveLevels.end(), Levels{});
    std::fill(liveMarks.begin(), liveMarks.end(), Levels{});
}

void CLevelLayers::ClearEffectMask() {
    ClearUsed(effectMarks);
}

bool CLevelLayers::HasLiveLevels() const {
    const std::vector<quint8> &used = show.Content().universeUsed;
    for (size_t universe = 0; universe < used.size(); ++universe) {
        // The marks decide, not the levels: a channel set by hand to 0 is live too.
        if (used[universe] && liveMarks[universe] != Levels{}) {
            return true;
        }
    }
    return false;
}

void CLevelLayers::CopyLiveToScene(const CScene &scene) {
    ClearSceneEditLevels();
    const std::vector<quint8> &used = show.Content().universeUsed;
    for (size_t universe = 0; universe < used.size(); ++universe) {
        if (!used[universe]) {
            continue;
        }
        for (size_t address = 0; address < kUniverseChannels; ++address) {
            if (!liveMarks[universe][address]) {
                continue;
            }
            sceneEditLevels[universe][address] = liveLevels[universe][address];
            sceneEditMarks[universe][address] = 1;

            // Where only one half is live, the position was seen together with what plays.
            const int half = OtherHalf(show.Content(), universe, address);
            // With one half live at 120 and the other playing at 37, both are copied. If that half
            // is already set in scene.active, it stays out and the scene is left to its own value.
            if (half >= 0 && !liveMarks[universe][size_t(half)] && !scene.active.Test(int(universe), half)) {
                sceneEditLevels[universe][size_t(half)] = sceneLevels[universe][size_t(half)];
                sceneEditMarks[universe][size_t(half)] = 1;
            }
        }
    }
}
