#pragma once

#include <QtCore/QVector>

#include "tarvik/model/forward.h"

struct FadeSide;

/// A cross-fade between the scenes that are checked in the two lists. The pages blend the levels; this starts, holds
/// and moves their fades. It lasts as long as the longest of them, that of the reference scene.
class CCrossFade {
public:
    /// False when nothing takes time; scenes may have been stopped and started all the same. With a hand on the slider
    /// it needs none: the light goes the way of the hand then, and stays where it is let go.
    bool Start();
    /// After the scenes have moved on.
    void Tick();
    void SceneStarted(CScene &scene);
    void SceneGone(const CScene &scene);

    bool IsFading() const { return reference; }
    bool IsPaused() const { return paused; }
    bool IsDecided() const { return isDecided; }  ///< it was moved to its end, and only takes its time
    int Elapsed() const;                          ///< ms; 0 while nothing fades
    int Percent() const;

    void SetPaused(bool on);
    /// While a hand is on the slider the scenes stand still, as in a pause.
    void SetHeld(bool on);
    /// Puts all fades where they are at that part of the whole; below 100. Returns the time of that place.
    int MoveTo(int percent);
    void MoveToEnd();  ///< the outgoing scenes end, the incoming ones go on by time

    void TakeBack();  ///< all goes on as before it, or the new scenes come in where the old ones are gone
    void End();       ///< jumps to the result
    void Stop();      ///< all its scenes stop
    void Forget();    ///< the scenes go on by themselves

private:
    int Length() const;
    void StartFadeOuts();
    void StartFadeIns();
    void TakeInHand();
    void CompleteFadeOuts();
    void Consider(CScene &scene, const FadeSide &side);
    void FreezeScenes(bool on);
    void Finish();

    QVector<CScene *> outgoing, incoming;
    QVector<CScene *> startedByOthers;  // while a hand held the fade: they are no longer the hand's
    QVector<CScene *> marked;           // those, and what goes on by itself after an earlier fade
    CScene *reference = nullptr;
    const FadeSide *referenceSide = nullptr;
    bool paused = false, held = false;
    bool isByHand = false;  // no scene has a time of its own
    bool isDecided = false;
    bool isOldGone = false;  // all old scenes have faded out by time: there is none to go back to
};
