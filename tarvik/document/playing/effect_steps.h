#pragma once

#include <memory>

#include "tarvik/model/forward.h"

/// Turns effects into steps of scenes. The steps refer to a copy of the effect, which the scene owns.
class CEffectSteps {
public:
    explicit CEffectSteps(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CEffectSteps)

    /// Computes a bound effect and puts its steps before the one at `position`.
    void ComputeEffect(std::unique_ptr<CEffect> effect, CScene &scene, int position);
    /// The same for an effect that a runtime has computed.
    void RenderEffectSteps(const CEffectRuntime &computed, CScene &scene, int position);

    enum class Refresh { None, Start, Restart };
    /// Puts the effect that is being edited into a scene, in the place of the one at its current step or beside it.
    void ApplyEffectToScene(CScene *scene, bool replace, Refresh refresh, int step, int ms);

    void RenderPresetEffect(CEffectScene &scene, bool selectionOnly);  // after its slider moved
    void WritePresetEffectLevels(const CPresetEffect &effect, CEffectScene *scene, CStepRenderer &step);

private:
    using Steps = std::vector<std::unique_ptr<CStepRenderer>>;
    Steps RenderCurve(CCurveEffect &effect, CScene &scene);
    Steps RenderPreset(CPresetEffect &effect, CScene &scene);
    Steps RenderPanTilt(const CEffectRuntime &computed, CPanTiltEffect &effect, CScene &scene);
    Steps RenderColors(const CEffectRuntime &computed, CColorEffect &effect,
                       CScene &scene);  // also gradients, matrices
    void WriteEffectSceneLevels(CEffectScene &scene, const CEffect &effect);

    CShow &show;
};
