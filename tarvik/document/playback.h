#pragma once

#include "tarvik/document/reports.h"

/// Advances what plays, and answers what does.
class CPlayback {
public:
    explicit CPlayback(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CPlayback)

    bool playbackStarted = false;  // set by whoever starts a scene; ticks do nothing without it

    TickResult Tick(int elapsedMs);  // the playing scenes write CLevelLayers::sceneLevels

    // --- Scenes that the time line plays. Its jumps take them along, until somebody else starts or stops them.

    bool isTimeLineActing = false;  // what is started or stopped now follows it
    /// Ends them at once.
    void DropFollowers();
    /// They come to where they would stand after that time.
    void SkipTime(int ms);
    /// What plays writes its levels as it stands, so that the next fade can begin with them.
    void Render();
    /// The time line has stopped: no jump takes them along.
    void FreeFollowers();

    void OnPageStopped();  // a page calls it when its last scene ended

    bool IsScenePlaying(const CScene *scene) const;  // false for null
    bool IsEditedSceneOutput() const;                // the output shows the scene that is being edited
    bool SelectionUsedByOtherScene(const CScene &scene) const;
    bool SceneUsedByOtherScene(const CScene &scene) const;

private:
    void Advance(int elapsedMs);
    template <class Act>
    void ForEachFollower(Act act);
    template <class Test>
    bool AnyOtherPlaying(const CScene &scene, Test test) const;

    CShow &show;
    bool ended = false, stopped = false;  // reported by the tick
};
