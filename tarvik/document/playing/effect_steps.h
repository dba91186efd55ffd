#pragma once

#include <functional>
#include <memory>

#include "tarvik/model/forward.h"

/// Turns effects into steps of scenes. The steps refer to a copy of the effect, which the scene owns.
class CEffectSteps {
public:
    explicit CEffectSteps(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CEffectSteps)

    /// The main window's: runs a tick when one is due and none runs. A long effect calls it while its frames and
    /// steps are made, so that the desk plays on. Never called while a show is read.
    std::function<void()> breathe;

    /// Computes a bound effect and puts its steps before the one at `position`.
    void ComputeEffect(std::unique_ptr<CEffect> effect, CScene &scene, int position);

    enum class Refresh { None, Start, Restart };
    /// Puts the effect that is being edited into a scene, in the place of the one at its current step or beside it. An
    /// effect scene is then started for the selection, or its instances go on with the new effect.
    void ApplyEffectToScene(CScene *scene, bool replace, Refresh refresh, int step, int ms);

    void RenderPresetEffect(CEffectScene &scene, bool selectionOnly);  // after its slider moved
    void WritePresetEffectLevels(const CPresetEffect &effect, CStepRenderer &step);

private:
    struct Rendered {
        std::unique_ptr<CEffect> effect;  // that the steps refer to
        std::vector<std::unique_ptr<CStepRenderer>> steps;
    };
    Rendered Render(const CEffectRuntime &computed, CScene &scene, const CStepRenderer *companion, bool breathes) const;
    void Insert(Rendered rendered, CScene &scene, int position);
    void ApplyToPlainScene(CScene &scene, bool replace);
    void WriteEffectSceneLevels(CEffectScene &scene, const CEffect &effect);

    CShow &show;
};
