#pragma once

#include "grelmo/project/playing/area_picture.h"
#include "grelmo/project/playing/static_levels.h"
#include "grelmo/project/scenes/transition.h"

/// Names a play item for whoever may outlive it; 0 is none. No two items ever have the same.
using PlayItemId = quint64;

/// A play item: one scene playing on a selection, with copies of the scene's layers for each area. It lives in a play
/// slot, or in the scene editor. Order: Start; each tick Play, between ticks OnNewBeat; at last Stop.
class CSceneRenderer {
public:
    enum class State {
        Playing,
        Closing,  // its transition takes it away
        Queued,   // it leaves its slot before the next tick draws, and counts as stopped until then
    };

    /// Project and scene must outlive it. In 3D, and for a scene with steps, it plays on the whole selection whichever
    /// is given.
    CSceneRenderer(CProject &project, CMatrixScene &scene, const CMatrixSelection &selection,
                   const CTransition *transition = nullptr,
                   QPainter::CompositionMode blendMode = QPainter::CompositionMode_SourceOver);
    Q_DISABLE_COPY(CSceneRenderer)

    /// About as many pixels as its images have, also before they are made.
    double PixelCost() const;
    /// False when there is no layer or no area, or when the pictures would be too large.
    bool Start();
    /// Paints its next picture onto the project's frames. True unless a transition is still on its way. fadesLevels:
    /// also writes its static levels as the transition stands, below those of its steps.
    bool Play(int elapsedMs, bool fadesLevels = false);
    /// Lays the picture of the last Play onto these frames, as the transition stands.
    void Compose(Frames &frames);
    void OnNewBeat();
    void Stop();

    /// The scene's static levels; factor 0 is what TakeSnapshot saw, 1 the scene's.
    void ApplyDmxLevels(float factor);
    void TakeSnapshot();
    void PatchChanged() { staticLevels.ForgetFixtures(); }
    /// See CPlayback. Its effects start anew where that gives their picture another form. False when it can't play on.
    bool FollowLayout(const LayoutChange &change);

    bool HasTransition() const { return hasTransition; }
    bool HasCopyOf(const CTransition &source) const { return transitionSource == &source; }
    /// Takes a copy; one of this very transition only gets its settings. fromEnd: at its end, not where the source is.
    void SetTransition(const CTransition *source, bool fromEnd);
    void ClearTransition();
    /// The source is about to be deleted; the copy runs on.
    void ForgetTransition(const CTransition &source);
    /// How much of it is seen, 0 to 1.
    float Share() const;
    /// Its effects have no pictures yet. It comes in when all of them are there, so that no part flashes up before.
    bool IsWaiting() const { return isWaiting; }
    /// Brings it in or, when it is closing, takes it away, from that share on.
    void RestartTransition(float share, bool paused);

    /// Gives the scene its first area's picture as preview.
    void UpdateScenePreview();

    const CMatrixSelection &Selection() const { return selection; }
    /// The copies of the layers, none of them null: a list for each area, in 3D one for all.
    const std::vector<EffectLayers> &Layers() const { return layers; }

    const PlayItemId id;
    CMatrixScene &scene;
    State state = State::Playing;
    bool isAnnounced = false;  // the program was told that it plays, and not yet that it ends
    CTransition transition;    // its own copy; counts while HasTransition
    QPainter::CompositionMode blendMode;

private:
    void AddLayers(int area);
    template <class Act>
    void ForEachLayer(Act act);
    void PlayLayers(int elapsedMs);
    bool HasPictures();

    CProject &project;
    CMatrixSelection selection;
    bool hasTransition = false;
    const CTransition *transitionSource = nullptr;  // only compared
    std::vector<EffectLayers> layers;
    std::vector<CAreaPicture> pictures;
    CStaticLevels staticLevels;
    bool isWaiting = false;
    int waitedMs = 0;
};

/// All that plays has no more pixels in its images than this, about a gigabyte.
constexpr double kMostPlayingPixels = 256e6;
