#pragma once

#include <functional>
#include <memory>

#include "tarvik/model/forward.h"

/// Turns effects into steps of scenes. The steps refer to a copy of the effect, which the scene owns.
class CEffectSteps {
public:
    explicit CEffectSteps(CShow &show);
    ~CEffectSteps();
    Q_DISABLE_COPY(CEffectSteps)

    /// The main window's: runs a tick when one is due and none runs. A long effect calls it while its frames and
    /// steps are made, so that the desk plays on. Never called while a show is read.
    std::function<void()> breathe;

    /// Computes a bound effect and puts its steps before the one at `position`. Where it drives nothing they have the
    /// levels of `under`, if that is given.
    void ComputeEffect(std::unique_ptr<CEffect> effect, CScene &scene, int position,
                       const CStepRenderer *under = nullptr);
    /// Whether the steps of the effect's run are still those that it made. Else only they know the light.
    static bool AreAsMade(const CScene &scene, int firstStep, const std::function<void()> &breathe = nullptr);
    /// The steps of an effect scene that plays are those of a scene now.
    static void NoteMade(CScene &scene);
    static void ClearLevels(CStepRenderer &step, const ChannelMarks &channels);
    /// What only a former effect drove isn't the scene's business any more, unless a step lights it. All steps must
    /// have the same fixtures.
    static void ReleaseUnlit(CScene &scene, const ChannelMarks &former);

    /// The levels over which an effect of a scene is edited: those that the current step has by itself, without its
    /// effect. The preview leaves them alone, and levels set by hand meanwhile go there.
    void BeginBackdrop(const CScene &scene);
    /// For an effect that is added, whenever it has other lamps: they keep there what the one beside it gives them, or
    /// their dimmers would open over black. All others leave that behind.
    void KeepFrameOfLamps(const CScene &scene);
    void EndBackdrop();
    CScene *Backdrop() const { return backdrop.get(); }  // with one step, which is selected; null for none

    enum class Refresh { None, Start, Restart };
    /// Puts the effect that is being edited into a scene, in the place of the one at its current step or beside it. An
    /// effect scene is then started for the selection, or its instances go on with the new effect.
    void ApplyEffectToScene(CScene *scene, bool replace, Refresh refresh, int step, int ms);

    void RenderPresetEffect(CEffectScene &scene, bool selectionOnly);  // after its slider moved

private:
    struct Rendered {
        std::unique_ptr<CEffect> effect;  // that the steps refer to
        std::vector<std::unique_ptr<CStepRenderer>> steps;
    };
    Rendered Render(const CEffectRuntime &computed, CScene &scene, const CStepRenderer *under,
                    const std::function<void()> &breathes) const;
    static std::unique_ptr<CScene> NewBackdrop(const CScene &scene);
    void Insert(Rendered rendered, CScene &scene, int position);
    void ApplyToPlainScene(CScene &scene, bool replace);
    void WriteEffectSceneLevels(CEffectScene &scene, CEffect &effect);

    CShow &show;
    std::unique_ptr<CScene> backdrop;
};
