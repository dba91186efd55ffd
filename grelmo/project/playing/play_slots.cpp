#include "grelmo/project/playing/play_slots.h"

namespace {

bool IsQueued(const CSceneRenderer &item) {
    return item.state == CSceneRenderer::State::Queued;
}

template <class Match>
CSceneRenderer *FindIn(const CPlaySlot &slot, Match match) {
    const auto found =
        std::find_if(slot.items.begin(), slot.items.end(), [&match](const auto &item) { return match(*item); });
    return found == slot.items.end() ? nullptr : found->get();
}

}  // namespace

const CMatrixSelection *CPlaySlot::Selection() const {
    return items.IsEmpty() ? nullptr : &items.At(0)->Selection();
}

std::vector<CSceneRenderer *> CPlaySlot::Playing() const {
    std::vector<CSceneRenderer *> playing;
    for (const auto &item : items) {
        if (!IsQueued(*item)) {
            playing.push_back(item.get());
        }
    }
    return playing;
}

CSceneRenderer *CPlaySlot::Top() const {
    const std::vector<CSceneRenderer *> playing = Playing();
    return playing.empty() ? nullptr : playing.back();
}

CSceneRenderer *CPlaySlot::Closing(const CMatrixScene *scene) const {
    return FindIn(*this, [scene](const CSceneRenderer &item) {
        return item.state == CSceneRenderer::State::Closing && (!scene || &item.scene == scene);
    });
}

CSceneRenderer *CPlaySlot::Find(const CMatrixScene &scene) const {
    return FindIn(*this, [&scene](const CSceneRenderer &item) { return &item.scene == &scene && !IsQueued(item); });
}

template <class Match>
CSceneRenderer *CPlaySlots::FindFirst(Match match) const {
    for (const auto &slot : list) {
        if (CSceneRenderer *item = FindIn(*slot, match)) {
            return item;
        }
    }
    return nullptr;
}

int CPlaySlots::FindPlaySelection(const CMatrixSelection &selection, bool create) {
    RemoveEmptySlots();
    int slot = Count() - 1;
    while (slot >= 0 && !At(slot)->Selection()->IsSame(selection)) {
        slot--;
    }
    if (slot < 0 && create) {
        slot = Add();
    }
    SetCurrent(slot);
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

CSceneRenderer *CPlaySlots::FindPlayItem(PlayItemId id) const {
    return FindFirst([id](const CSceneRenderer &item) { return item.id == id && !IsQueued(item); });
}

CSceneRenderer *CPlaySlots::FindItem(const CMatrixScene &scene, const CMatrixSelection &selection) const {
    return FindFirst([&](const CSceneRenderer &item) {
        return &item.scene == &scene && !IsQueued(item) && item.Selection().IsSame(selection);
    });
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
        current = list.Append(std::move(moved));
    }
}

bool CPlaySlots::RemoveEmptySlots() {
    const int before = Count();
    for (int slot = before - 1; slot >= 0; slot--) {
        if (At(slot)->items.IsEmpty()) {
            current = current == At(slot) ? nullptr : current;
            list.Take(slot);
        }
    }
    return Count() != before;
}

void CPlaySlots::JoinNeighbours() {
    for (int slot = Count() - 1; slot > 0; slot--) {
        CPlaySlot &lower = *At(slot - 1), &upper = *At(slot);
        if (!upper.still && lower.Selection()->IsSame(*upper.Selection())) {
            while (!upper.items.IsEmpty()) {
                lower.items.Append(upper.items.Take(0));
            }
            RemoveEmptySlots();
        }
    }
}
