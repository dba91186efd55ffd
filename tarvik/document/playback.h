#pragma once

#include "tarvik/document/reports.h"

/// Advances what plays, and answers what does.
class CPlayback {
public:
    explicit CPlayback(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CPlayback)

    bool playbackStarted = false;  // set by whoever starts a scene; ticks do nothing without it

    TickResult Tick(int elapsedMs);  // the playing scenes write CLevelLayers::sceneLevels
    void OnPageStopped();            // a page calls it when its last scene ended

    bool IsScenePlaying(const CScene *scene) const;  // false for null
    bool IsEditedSceneOutput() const;                // the output shows the scene that is being edited
    bool SelectionUsedByOtherScene(const CScene &scene) const;
    bool SceneUsedByOtherScene(const CScene &scene) const;

private:
    template <class Test>
    bool AnyOtherPlaying(const CScene &scene, Test test) const;

    CShow &show;
    bool stopped = false;  // reported by the tick
};
