#pragma once

#include "tarvik/model/forward.h"

/// The levels of every universe, layer by layer, and the marks that say which of them count. Allocated once, when the
/// desk starts; every show uses the same memory. A mark is 0 or 1.
class CLevelLayers {
public:
    explicit CLevelLayers(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CLevelLayers)

    Layer sceneLevels;                      // written by the playing scenes on every tick
    Layer liveLevels, liveMarks;            // set by hand
    Layer liveEnable;                       // 0 where the user keeps live levels away from the output
    Layer sceneEditLevels, sceneEditMarks;  // of the edited scene
    Layer maskLevels, maskMarks;            // of the edited mask
    Layer effectMarks;                      // channels that the edited effect drives
    Layer outputLevels;                     // the result of the last COutput::ComputeOutput
    Layer inputLevels;                      // DMX input, copied here by the tick
    Layer saDimmerMarks;  // 1 a dimmer, 2 a colour of a fixture without dimmer; for stand-alone devices

    void Allocate(int universeCount);
    void Reset();  // as a new show finds them; input levels and dimmer marks stay

    void ClearSceneOutput();
    void ClearSceneEditLevels();
    void ClearMaskLevels();
    void ClearLiveLevels();
    void ClearEffectMask();

    bool HasLiveLevels() const;
    void CopyLiveToScene(const CScene &scene);  // the edited levels are the live ones alone, for a scene to take over

private:
    void ClearUsed(Layer &layer);

    CShow &show;
};
