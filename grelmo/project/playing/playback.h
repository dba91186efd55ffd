#pragma once

#include <functional>

#include "grelmo/project/playing/play_slots.h"

/// Starts and stops scenes, and lets all that plays advance. On a selection a new scene comes in over the one before,
/// which plays on below it; a third pushes the lowest out, whose light stays until it is covered. A stopped item is
/// only queued, and removed when the next tick begins, so an item that one of these functions returns is valid until
/// then. Scenes are named by their index; one outside the list does nothing.
class CPlayback {
public:
    explicit CPlayback(CProject &project);
    Q_DISABLE_COPY(CPlayback)

    // --- Scene buttons: the current selection, transition and blend mode

    /// What the scene's button stands for: the item that it would stop. Null when the scene is off.
    CSceneRenderer *ItemOf(const CMatrixScene &scene) const;
    bool IsScenePlaying(const CMatrixScene &scene) const { return ItemOf(scene); }
    /// A scene that is fading out stops at once instead.
    bool PlayScene(int scene);
    bool StopScene(int scene);
    /// What a click on its button does: one that plays below another comes in over it, the upper one stops. Without
    /// mayStop one that is fading out comes back.
    bool PressScene(int scene, bool mayStop = true);
    /// For whatever holds it on or off: a held key, a level, a remote control.
    bool SwitchScene(int scene, bool on);
    /// On whichever selections it plays.
    void StopEverywhere(const CMatrixScene &scene);
    /// Without transitions.
    void StopAllOnSelection();
    /// All goes with the next tick, also what is started until then.
    void QueueReleaseAll() { releaseAll = true; }

    // --- Trigger buttons

    bool PlaySceneOn(int scene, const CMatrixSelection &selection, const CTransition *transition);
    bool StopItem(CSceneRenderer &item, const CTransition *transition);
    /// One that is fading out comes in again from where it is; false for others.
    bool BringBack(CSceneRenderer &item);
    /// Lets a scene that plays below another of its selection come in over it; false when there is none.
    bool RaiseScene(CSceneRenderer &item);
    /// Draws the slot last, if `raisePlayedSlot` says so.
    void MoveSlotToTop(int slot);

    // --- Time lines: the program isn't told

    /// The item that plays the scene there, a new one if need be; null when it can't play. It lies on top of its
    /// selection unless it is to begin below the others.
    CSceneRenderer *PlaySceneOnSelection(int scene, const CMatrixSelection &selection, bool atFront);
    bool RemoveItem(PlayItemId id);
    /// Of its selection and, if `raisePlayedSlot` says so, of all.
    void PutOnTop(CSceneRenderer &item);

    // --- The project

    /// Removes what was stopped. Then every item writes its levels and paints onto the frames.
    void UpdatePlayback(int elapsedMs);
    void OnNewBeat();
    /// After matrices were added or moved or the cells changed: what plays keeps its place on them, and what played on
    /// all of them plays on all that there are now.
    void FollowLayout(const LayoutChange &change);
    /// After the scene's layers or levels were edited. Only items that are newer than that one.
    void RestartScene(const CMatrixScene &scene, PlayItemId newerThan = 0);
    /// Adds slots on top in which the scenes play without a transition; for a project that was just opened.
    void RestoreSlot(const CMatrixSelection &selection, const std::vector<int> &scenes);
    /// Stops and removes everything at once. Not from inside a tick.
    void Clear();

    std::function<bool(PlayItemId)> isHeldByTimeLine;  // asked before a covered item is dropped; may be empty
    bool raisePlayedSlot = true;                       // a slot in which a scene starts goes to the top
    bool transitionsPaused = false;                    // transitions wait for the dock's Play
    bool timeLinePlays = false;                        // the dock rests, so none waits for it

private:
    CSceneRenderer *CreatePlayItem(int scene, const CMatrixSelection &selection, const CTransition *transition,
                                   bool atFront, QPainter::CompositionMode blendMode);
    std::unique_ptr<CSceneRenderer> StartItem(CMatrixScene &scene, const CMatrixSelection &selection,
                                              const CTransition *transition, QPainter::CompositionMode blendMode);
    CPlaySlot &SlotOnTop(const CMatrixSelection &selection);
    /// Runs from that share on, and goes to the transport of the transition dock.
    void PlayTransition(CSceneRenderer &item, float share);

    bool IsHidden(const CSceneRenderer &item) const;
    void KeepLight(CSceneRenderer &item);
    void LimitSelection(const CMatrixSelection &selection);
    void DropHiddenItems(const CMatrixSelection &newest);
    void LeaveBottom(const CSceneRenderer &item);
    void QueueStop(CSceneRenderer &item);
    void StopAtOnce(CSceneRenderer &item);
    void StopWithItsTransition(CSceneRenderer &item);
    void ProcessPendingStops();
    void RemoveItems(bool all);
    void RunOnBelow(CSceneRenderer &item);
    void LetStillGo(CSceneRenderer &still);

    CProject &project;
    CPlaySlots &playSlots;
    bool releaseAll = false;
    bool stopsPending = false;
};
