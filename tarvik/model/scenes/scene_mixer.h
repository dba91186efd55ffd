#pragma once

#include "tarvik/model/forward.h"

class CLiveCommands;

/// Moves the playing scenes of a page on, tick by tick, and merges their levels into the show's: the way in, the steps,
/// the way out. Its buffers stand before a scene starts, so a tick allocates nothing.
class CSceneMixer {
public:
    explicit CSceneMixer(CPage &page) : page(page) {}
    Q_DISABLE_COPY(CSceneMixer)

    void Prepare(size_t universeCount);  // before a scene starts

    // What CPage offers.
    void AdvanceScene(CPageScene &entry, int elapsedMs);
    void ExportScene(CPageScene &entry, int elapsedMs, Layer &out);

private:
    void FadeIn(CPageScene &entry, int elapsedMs);
    void FadeOut(CPageScene &entry, int elapsedMs);
    void PlayDynamic(CPageScene &entry, int elapsedMs, float part, const Layer &from);
    void Play(CPageScene &entry, int elapsedMs, Layer &out, bool ignorePause);
    void PassTime(CPageScene &entry, int elapsedMs, const Layer &shown, bool ignorePause);
    void PlayEdited(CPageScene &entry, int elapsedMs, Layer &out);
    void RepeatSteps(CPageScene &entry, int elapsedMs, const Layer *shown);
    static void KeepCutStep(CPageScene &entry, const Layer *shown);
    void TakeLeftStep(CPageScene &entry);

    int SpeedOf(const CScene &scene) const;
    void MoveOn(CScene &scene, int elapsedMs);
    void RenderStep(const CScene &scene, Layer &out);
    void RenderScene(CPageScene &entry, Layer &out);
    void RenderAndMerge(const CScene &scene, float part, const Layer &from, Layer &out);

    CPage &page;
    const CLiveCommands *live = nullptr;  // act on the scenes that play, not on those that are exported
    Layer target;                         // what the step shows that is being merged
    Layer played;                         // the scene by itself, while its steps go on during a fade
};
