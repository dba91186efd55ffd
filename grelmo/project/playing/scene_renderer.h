#pragma once

#include <optional>

#include "grelmo/project/playing/area_picture.h"
#include "grelmo/project/playing/static_levels.h"
#include "grelmo/project/scenes/transition.h"

/// Names a play item for whoever may outlive it; 0 is none. No two items ever have the same.
using PlayItemId = quint64;

/// A play item: one scene playing on a selection, with copies of the scene's layers for each area. It lives in a play
/// slot, or in the scene editor. Order: Start; each tick Advance and Play, between ticks OnNewBeat; at last Stop.
class CSceneRenderer {
public:
    enum class State {
        Playing,
        Closing,  // its transition takes it away
        Queued,   // it leaves its slot before the next tick draws, and counts as stopped until then
    };

    /// Project and scene must outlive it. See PlaysOnAll.
    CSceneRenderer(CProject &project, CMatrixScene &scene, const CMatrixSelection &selection,
                   const CTransition *transition = nullptr,
                   QPainter::CompositionMode blendMode = QPainter::CompositionMode_SourceOver);
    Q_DISABLE_COPY(CSceneRenderer)

    /// In 3D, and for a scene with steps, it plays on the whole selection whichever is given; only its shape counts,
    /// and that cuts nothing off steps.
    bool PlaysOnAll() const;
    /// Whether it is what the scene's button means while this selection is chosen.
    bool IsOn(const CMatrixSelection &where) const { return PlaysOnAll() || selection.IsSame(where); }

    /// About as many pixels as its images have, also before they are made.
    double PixelCost() const;
    /// False when there is no layer or no area, or when the pictures would be too large.
    bool Start();
    /// Moves its transition, and lays its static levels over those of the scenes below. Steps write over the levels of
    /// all scenes, so every item advances before the first one plays.
    void Advance(int elapsedMs);
    /// Its static levels alone.
    void LayLevels(float share);
    /// Paints its next picture onto the project's frames. True unless a transition is still on its way.
    bool Play(int elapsedMs);
    void OnNewBeat();
    void Stop();

    /// The patch or the scene's levels have changed.
    void ForgetLevels() { staticLevels.reset(); }
    /// It leaves its slot before the next tick draws.
    void Queue();
    /// It is no longer one of the project's.
    void ForgetShape(int shape);
    /// An item that looks as this one does now, for good. It is no longer told of as playing.
    std::unique_ptr<CSceneRenderer> MakeStill() const;
    bool IsStill() const { return isStill; }
    /// Closes with a transition like that of the other.
    void CloseLike(const CSceneRenderer &other);
    /// Nothing of what lies below it on its selection is seen.
    bool HidesAll() const;

    /// See CPlayback. Its effects start anew where that gives their picture another form. False when it can't play on.
    bool FollowLayout(const LayoutChange &change);

    bool HasTransition() const { return hasTransition; }
    bool HasCopyOf(const CTransition &source) const { return transitionSource == &source; }
    /// Takes a copy, which goes on from where the present one is. Without one the scene is in already.
    void SetTransition(const CTransition *source);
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
    bool isAnnounced = false;        // the program was told that it plays, and not yet that it ends
    bool isMovedByTimeLine = false;  // along its transition
    CTransition transition;          // its own copy; counts while HasTransition
    QPainter::CompositionMode blendMode;

private:
    void AddLayers(int area);
    template <class Act>
    void ForEachLayer(Act act);
    void PlayLayers(int elapsedMs);
    bool HasPictures();
    void SpreadOverAll();
    QImage ShapeMask() const;
    /// Lays its picture onto the project's frames, as the transition stands.
    void Compose();

    CProject &project;
    CMatrixSelection selection;
    bool hasTransition = false;
    const CTransition *transitionSource = nullptr;  // only compared
    std::vector<EffectLayers> layers;
    std::vector<CAreaPicture> pictures;
    std::optional<StaticLevels> staticLevels;  // found when they are first needed
    bool isStill = false;
    float shareLeft = 1;  // while it is queued
    bool isWaiting = false;
    int waitedMs = 0;
};

/// All that plays has no more pixels in its images than this, about a gigabyte.
constexpr double kMostPlayingPixels = 256e6;
