/*
 * Finds play items by selection, scene or id, and keeps the slots in order. Slots run from the
 * lowest to the highest and so do the items in each, and ForEachItem and FindFirst walk in that
 * order; whether a search gives the lowest or the highest match depends on it. Queued items and
 * stills stay in the lists but don't count as playing, while UsesScene and HasItems see them too.
 * MoveToTop and RemoveEmptySlots change slot numbers, so a number kept across them has to be
 * looked up again.
 */
#include "grelmo/project/playing/play_slots.h"

namespace {

// A closing item is not among these: it still plays until its transition is over.
bool HasLeft(const CSceneRenderer &item) {
    return item.state == CSceneRenderer::State::Queued || item.IsStill();
}

}  // namespace

const CMatrixSelection *CPlaySlot::Selection() const {
    // The items of a slot share one selection, so the first stands for all, even when it is
    // queued.
    return items.IsEmpty() ? nullptr : &items.At(0)->Selection();
}

std::vector<CSceneRenderer *> CPlaySlot::Playing() const {
    std::vector<CSceneRenderer *> playing;
    for (const auto &item : items) {
        if (!HasLeft(*item)) {
            playing.push_back(item.get());
        }
    }
    return playing;
}

CSceneRenderer *CPlaySlot::Top() const {
    const std::vector<CSceneRenderer *> playing = Playing();
    return playing.empty() ? nullptr : playing.back();
}

template <class Match>
CSceneRenderer *CPlaySlots::FindFirst(Match match) const {
    for (const auto &slot : list) {
        for (const auto &item : slot->items) {
            if (match(*item)) {
                return item.get();
            }
        }
    }
    return nullptr;
}

int CPlaySlots::FindPlaySelection(const CMatrixSelection &selection) const {
    int slot = Count() - 1;
    // The test for an empty slot has to come first, because such a slot has no selection to
    // compare. Running past slot 0 gives the -1 for not found.
    while (slot >= 0 && (At(slot)->items.IsEmpty() || !At(slot)->Selection()->IsSame(selection))) {
        slot--;
    }
    return slot;
}

int CPlaySlots::SlotOf(const CSceneRenderer &item) const {
    for (int slot = 0; slot < Count(); ++slot) {
        if (At(slot)->items.IndexOf(&item) >= 0) {
            return slot;
        }
    }
    return -1;
}

std::vector<CSceneRenderer *> CPlaySlots::PlayingOn(const CMatrixSelection &selection) const {
    std::vector<CSceneRenderer *> playing;
    ForEachItem([&](CSceneRenderer &item) {
        if (!HasLeft(item) && item.Selection().IsSame(selection)) {
            playing.push_back(&item);
        }
    });
    return playing;
}

CSceneRenderer *CPlaySlots::TopFor(const CMatrixSelection &selection) const {
    CSceneRenderer *top = nullptr;
    // Later matches overwrite earlier ones, so the highest is left at the end.
    ForEachItem([&](CSceneRenderer &item) { top = !HasLeft(item) && item.IsOn(selection) ? &item : top; });
    return top;
}

bool CPlaySlots::IsOnTop(const CSceneRenderer &item) const {
    // Items of other selections may lie over it all the same; they don't count here.
    return !IsAnyAbove(item, [&item](const CSceneRenderer &other) {
        return !HasLeft(other) && other.Selection().IsSame(item.Selection());
    });
}

CSceneRenderer *CPlaySlots::FindPlayItem(PlayItemId id) const {
    // A queued item is no longer found, so a kept id stops working as soon as the stop is queued,
    // not only when the item is removed.
    return FindFirst([id](const CSceneRenderer &item) { return item.id == id && !HasLeft(item); });
}

CSceneRenderer *CPlaySlots::FindItem(const CMatrixScene &scene, const CMatrixSelection &selection) const {
    CSceneRenderer *closing = nullptr;
    CSceneRenderer *playing = FindFirst([&](CSceneRenderer &item) {
        const bool isIt = &item.scene == &scene && !HasLeft(item) && item.IsOn(selection);
        // A closing item is remembered but refused, so that the search goes on. With a closing one
        // in slot 0 and a playing one in slot 2, the playing one is returned; the closing one is
        // the answer only if there is no other.
        if (isIt && item.state == CSceneRenderer::State::Closing) {
            closing = &item;
            return false;
        }
        return isIt;
    });
    return playing ? playing : closing;
}

bool CPlaySlots::UsesScene(const CMatrixScene &scene) const {
    return FindFirst([&scene](const CSceneRenderer &item) { return &item.scene == &scene; });
}

bool CPlaySlots::HasItems() const {
    return FindFirst([](const CSceneRenderer &) { return true; });
}

int CPlaySlots::Add() {
    list.Append(std::make_unique<CPlaySlot>());
    return Count() - 1;
}

void CPlaySlots::MoveToTop(int slot) {
    if (list.IsValid(slot) && slot != Count() - 1) {
        std::unique_ptr<CPlaySlot> moved = list.Take(slot);
        list.Append(std::move(moved));
    }
}

void CPlaySlots::RemoveEmptySlots() {
    // From the top down, so that a removal doesn't shift the slots still to be visited.
    for (int slot = Count() - 1; slot >= 0; slot--) {
        if (At(slot)->items.IsEmpty()) {
            list.Take(slot);
        }
    }
    // This pass reads the selection of every slot and needs the empty ones gone. From A, empty, A
    // the first pass leaves A, A, and here the upper items go on top of the lower ones in their
    // old order.
    for (int slot = Count() - 1; slot > 0; slot--) {
        CPlaySlot &lower = *At(slot - 1), &upper = *At(slot);
        if (lower.Selection()->IsSame(*upper.Selection())) {
            while (!upper.items.IsEmpty()) {
                lower.items.Append(upper.items.Take(0));
            }
            list.Take(slot);
        }
    }
}
