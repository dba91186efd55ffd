#pragma once

#include "common/base/owned_list.h"
#include "grelmo/project/playing/scene_renderer.h"

/// The items that play on one selection, the lowest first.
class CPlaySlot {
public:
    /// That of its first item; null while it is empty.
    const CMatrixSelection *Selection() const;

    // These leave out the items that are queued to go, and still pictures.
    std::vector<CSceneRenderer *> Playing() const;
    CSceneRenderer *Top() const;

    OwnedList<CSceneRenderer> items;
};

/// All that plays, slot above slot. A selection has several slots while others play between them. Slots change their
/// numbers when one moves or goes; items keep their address until they are removed, and who keeps one beyond a tick
/// keeps its id. CPlayback starts and stops them.
class CPlaySlots {
public:
    int Count() const { return list.Count(); }
    /// Null for a number that is no slot.
    CPlaySlot *At(int slot) const { return list.At(slot); }
    /// The highest one of the selection, or -1.
    int FindPlaySelection(const CMatrixSelection &selection) const;
    int SlotOf(const CSceneRenderer &item) const;

    // These leave out the items that are queued to go, and still pictures.
    /// Of all slots of the selection, the lowest first.
    std::vector<CSceneRenderer *> PlayingOn(const CMatrixSelection &selection) const;
    /// The highest one whose button is lit while that selection is chosen; some play on all, wherever they were
    /// started.
    CSceneRenderer *TopFor(const CMatrixSelection &selection) const;
    CSceneRenderer *FindPlayItem(PlayItemId id) const;
    /// No other of its selection lies above it.
    bool IsOnTop(const CSceneRenderer &item) const;
    /// The one that the scene's button means while that selection is chosen.
    CSceneRenderer *FindItem(const CMatrixScene &scene, const CMatrixSelection &selection) const;

    /// In any slot, queued items included.
    bool UsesScene(const CMatrixScene &scene) const;
    bool HasItems() const;

    /// Adds an empty slot on top and returns it.
    int Add();
    void MoveToTop(int slot);
    /// Also makes one of two that have the same selection once nothing is left between them.
    void RemoveEmptySlots();

    /// From the lowest to the highest, queued ones included.
    template <class Act>
    void ForEachItem(Act act) const {
        for (const auto &slot : list) {
            for (const auto &item : slot->items) {
                act(*item);
            }
        }
    }
    /// Whether one of those above it matches.
    template <class Match>
    bool IsAnyAbove(const CSceneRenderer &item, Match match) const {
        bool isAbove = false, found = false;
        ForEachItem([&](const CSceneRenderer &other) {
            found = found || (isAbove && match(other));
            isAbove |= &other == &item;
        });
        return found;
    }

private:
    template <class Match>
    CSceneRenderer *FindFirst(Match match) const;

    OwnedList<CPlaySlot> list;
};
