#pragma once

#include <functional>
#include <memory>

#include "tarvik/effects/playing/effect_runtime.h"

/// Turns a computed effect into steps that no scene holds yet. The playing scenes go on meanwhile, since there may be
/// thousands of steps.
class CEffectRenderer {
public:
    using Steps = std::vector<std::unique_ptr<CStepRenderer>>;

    /// `effect` is the copy of the computed effect that the steps shall refer to. `under` is a step whose levels they
    /// have where the effect drives nothing; null for none. `breathe` is called often; it may run a tick.
    CEffectRenderer(const CEffectRuntime &computed, CEffect &effect, CScene &scene, const CStepRenderer *under,
                    std::function<void()> breathe);
    ~CEffectRenderer();
    Q_DISABLE_COPY(CEffectRenderer)

    Steps Render();

    /// Calls use(const CProfileChannel &, quint8 level) for each channel of the fixture that the slider of a preset
    /// effect sets.
    static void ForEachPresetLevel(const CPresetEffect &effect, const CFixture &fixture,
                                   const std::function<void(const CProfileChannel &, quint8)> &use);

private:
    void RenderCurve();
    void RenderPreset();
    void RenderPanTilt();
    void RenderColors();
    void RenderColorFrame(int frame, int fade, int wait, const std::vector<int> &writers);
    CStepRenderer &AddStep(int fade, int wait);
    void Breathe(size_t cells);

    const CEffectRuntime &computed;
    CEffect &effect;
    CScene &scene;
    std::function<void()> breathe;
    ChannelMarks *driven;  // learns from the first step where the effect shows; then null
    std::unique_ptr<CStepRenderer> blank;
    Steps steps;
    size_t cellsSinceBreath = 0;
};
