#pragma once

#include "common/base/owned_list.h"
#include "grelmo/project/playing/still_picture.h"

/// The items that play on one selection, the lowest first.
class CPlaySlot {
public:
    /// That of its first item; null while it is empty.
    const CMatrixSelection *Selection() const;

    // These leave out the items that are queued to go.
    std::vector<CSceneRenderer *> Playing() const;
    CSceneRenderer *Top() const;
    /// The lowest of that scene, or of any.
    CSceneRenderer *Closing(const CMatrixScene *scene = nullptr) const;
    /// The lowest item that plays the scene, closing or not.
    CSceneRenderer *Find(const CMatrixScene &scene) const;

    OwnedList<CSceneRenderer> items;
    std::unique_ptr<CStillPicture> still;  // below the items; null while none is needed
};

/// All that plays, slot above slot. Slots change their numbers when one moves or goes; items keep their address until
/// they are removed, and who keeps one beyond a tick keeps its id. CPlayback starts and stops them.
class CPlaySlots {
public:
    int Count() const { return list.Count(); }
    /// Null for a number that is no slot.
    CPlaySlot *At(int slot) const { return list.At(slot); }
    /// The slot that the scene panel shows and that its buttons act on; -1 and null for none.
    int CurrentIndex() const { return list.IndexOf(current); }
    CPlaySlot *Current() const { return current; }
    void SetCurrent(int slot) { current = list.At(slot); }

    /// Makes the slot of the selection the current one and returns it. Without such a slot, `create` adds an empty one
    /// on top; else none is current. Empty slots that were there go.
    int FindPlaySelection(const CMatrixSelection &selection, bool create);
    int SlotOf(const CSceneRenderer &item) const;

    /// Null when it has left its slot or is queued to.
    CSceneRenderer *FindPlayItem(PlayItemId id) const;
    CSceneRenderer *FindItem(const CMatrixScene &scene, const CMatrixSelection &selection) const;
    /// In the current slot.
    bool IsScenePlaying(const CMatrixScene &scene) const { return current && current->Find(scene); }
    /// In any slot, queued items included.
    bool UsesScene(const CMatrixScene &scene) const;
    bool HasItems() const;

    /// Adds an empty slot on top and returns it.
    int Add();
    /// Also makes it the current one.
    void MoveToTop(int slot);
    /// False when there were none.
    bool RemoveEmptySlots();
    /// Makes one of two that have the same selection once nothing is left between them.
    void JoinNeighbours();

    /// From the lowest to the highest, queued ones included.
    template <class Act>
    void ForEachItem(Act act) const {
        for (const auto &slot : list) {
            for (const auto &item : slot->items) {
                act(*item);
            }
        }
    }

private:
    template <class Match>
    CSceneRenderer *FindFirst(Match match) const;

    OwnedList<CPlaySlot> list;
    CPlaySlot *current = nullptr;
};
