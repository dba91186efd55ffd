#include "tarvik/document/level_layers.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"

void CLevelLayers::Allocate(int universeCount) {
    for (Layer *layer :
         {&sceneLevels, &liveLevels, &liveMarks, &liveEnable, &sceneEditLevels, &sceneEditMarks, &maskLevels,
          &maskMarks, &effectMarks, &outputLevels, &inputLevels, &copiedStepLevels, &saDimmerMarks}) {
        layer->assign(size_t(universeCount), {});
    }
    Reset();
}

void CLevelLayers::Reset() {
    for (Layer *layer : {&sceneLevels, &liveLevels, &liveMarks, &sceneEditLevels, &sceneEditMarks, &maskLevels,
                         &maskMarks, &effectMarks, &outputLevels, &copiedStepLevels}) {
        std::fill(layer->begin(), layer->end(), Levels{});
    }
    for (Levels &enabled : liveEnable) {
        enabled.fill(1);
    }
}

void CLevelLayers::ClearUsed(Layer &layer) {
    const std::vector<quint8> &used = show.Content().universeUsed;
    for (size_t universe = 0; universe < used.size(); ++universe) {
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
        if (used[universe] && liveMarks[universe] != Levels{}) {
            return true;
        }
    }
    return false;
}

void CLevelLayers::CopyLiveToScene() {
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
        }
    }
}
