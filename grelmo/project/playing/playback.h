#pragma once

#include "grelmo/project/playing/play_slots.h"

/// Starts and stops scenes, and lets all that plays advance. In a slot a new scene comes in over the one before, which
/// plays on below it; a third pushes the lowest out, whose light stays until it is covered. A stopped item is only
/// queued, and removed when the next tick begins, so an item that one of these functions returns is valid until then.
/// Scenes are named by their index; one outside the list does nothing.
class CPlayback {
public:
    explicit CPlayback(CProject &project);
    Q_DISABLE_COPY(CPlayback)

    // --- Scene buttons: the current selection, slot, transition and blend mode

    /// A scene that is fading out stops at once instead.
    bool PlayScene(int scene);
    bool StopScene(int scene);
    /// What a click on its button does: one that plays below another comes in over it, the upper one stops. Without
    /// mayStop one that is fading out comes back.
    bool PressScene(int scene, bool mayStop = true);
    /// For whatever holds it on or off: a held key, a level, a remote control.
    bool SwitchScene(int scene, bool on);
    /// Without transitions.
    void StopAllOnCurrentSlot();
    /// Lets a scene that plays below another come in over it.
    bool RaiseScene(int slot, const CMatrixScene &scene);
    /// Draws the slot last, if `raisePlayedSlot` says so.
    void MoveSlotToTop(int slot);
    /// All goes with the next tick, also what is started until then.
    void QueueReleaseAll() { releaseAll = true; }

    // --- Trigger buttons

    bool PlaySceneOn(int scene, const CMatrixSelection &selection, const CTransition *transition);
    bool StopItem(CSceneRenderer &item, const CTransition *transition);
    /// One that is fading out comes in again from where it is; false for others.
    bool BringBack(CSceneRenderer &item);

    // --- Time lines: the program isn't told, and the current slot stays that of the current selection

    /// The item that plays the scene there, a new one if need be; null when it can't play.
    CSceneRenderer *PlaySceneOnSelection(int scene, const CMatrixSelection &selection, bool atFront);
    bool RemoveItem(PlayItemId id);

    // --- The project

    /// Removes what was stopped, then lets every item paint onto the frames.
    void UpdatePlayback(int elapsedMs);
    void OnNewBeat();
    /// After matrices were added or moved or the cells changed: what plays keeps its place on them, and what played on
    /// all of them plays on all that there are now.
    void FollowLayout(const LayoutChange &change);
    /// Writes the static levels of all that plays anew, in DMX-output mode; after a scene's levels were edited.
    void RecomputeStaticLevels();
    /// Adds a slot on top in which the scenes play without a transition; for a project that was just opened.
    void RestoreSlot(const CMatrixSelection &selection, const std::vector<int> &scenes);
    /// Stops and removes everything at once. Not from inside a tick.
    void Clear();

    bool raisePlayedSlot = true;     // a slot in which a scene starts goes to the top
    bool transitionsPaused = false;  // transitions wait for the dock's Play

private:
    CSceneRenderer *CreatePlayItem(int scene, const CMatrixSelection &selection, const CTransition *transition,
                                   bool atFront, QPainter::CompositionMode blendMode);
    std::unique_ptr<CSceneRenderer> StartItem(CMatrixScene &scene, const CMatrixSelection &selection,
                                              const CTransition *transition, QPainter::CompositionMode blendMode);
    int SlotToRaise(int index);
    /// Runs from that share on, and goes to the transport of the transition dock.
    void PlayTransition(CSceneRenderer &item, float share);
    void LimitSlot(CPlaySlot &slot);
    void KeepLight(CPlaySlot &slot, CSceneRenderer &item);
    void PaintKeptLight(CPlaySlot &slot, int elapsedMs);
    void DropCoveredSlots();
    void QueueStop(CSceneRenderer &item);
    void StopAtOnce(CSceneRenderer &item);
    void ProcessPendingStops();
    /// Returns whether one of them lay below another item of its slot.
    bool RemoveItems(bool all);

    CProject &project;
    CPlaySlots &playSlots;
    bool releaseAll = false;
    bool stopsPending = false;
    bool staticLevelsPresent = false;  // a scene that plays has some
};
