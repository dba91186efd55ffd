#include "grelmo/project/timeline/block_player.h"

#include <limits>

#include "grelmo/project/project.h"

namespace {

/// Of a block whose scene can't play. One without an item is being recorded: the user plays its scene.
constexpr PlayItemId kNeverStarted = std::numeric_limits<PlayItemId>::max();

bool IsSamePicture(const CSceneTimeBlock &a, const CSceneTimeBlock &b) {
    return a.scene == b.scene && a.Selection().IsSame(b.Selection());
}

template <class Block>
bool IsPlayedBy(Block first, Block end, const CSceneRenderer &item) {
    return std::any_of(first, end, [&item](const CSceneTimeBlock *block) { return block->item == item.id; });
}

bool IsUnderWay(const CTransitionTimeBlock *block, const PlayStep &step) {
    return block && !block->IsEmpty() && block->IsActiveAt(step.to, step.limit);
}

}  // namespace

void CBlockPlayer::Play(const TimeLines &lines, const PlayStep &step) {
    last = step;
    FindDue(lines, step);
    // They go first: a slot has room for two items.
    for (CSceneTimeBlock *block : leaving) {
        Leave(*block, step.isSeek);
    }
    if (step.isRestart) {
        TakeOverDue();
    }
    StartDue();
    HandOutTransitions(step);
}

/// In the order in which they come in.
void CBlockPlayer::FindDue(const TimeLines &lines, const PlayStep &step) {
    const auto isEarlier = [](const CSceneTimeBlock *a, const CSceneTimeBlock *b) {
        const CSceneTimeBlock &first = a->First(), &other = b->First();
        return std::pair(first.Entry(), first.start) < std::pair(other.Entry(), other.start);
    };
    const bool isInside = step.limit < 0 || step.to < step.limit;
    due.clear();
    leaving.clear();
    ForEachBlock(lines, [&](CTimeBlock &any) {
        CSceneTimeBlock *const block = CSceneTimeBlock::From(any);
        if (!block || !block->scene) {
            return;
        }
        if (step.Enters(*block) || (isInside && !block->IsOutside(step.to))) {
            due.insert(std::upper_bound(due.begin(), due.end(), block, isEarlier), block);
        } else if (block->playing) {
            leaving.push_back(block);
        }
    });
}

/// The scene isn't started anew for a block that goes on with it, unless others have to start below it after a jump.
void CBlockPlayer::Leave(CSceneTimeBlock &block, bool isSeek) {
    block.playing = false;
    const PlayItemId item = std::exchange(block.item, 0);
    const CSceneRenderer *const played = project.playSlots.FindPlayItem(item);
    if (!played) {
        return;
    }
    bool goesOn = false, mayTakeOver = true;
    for (CSceneTimeBlock *other : due) {
        if (other->playing) {
            goesOn |= other->item == item;
        } else if (mayTakeOver) {
            const bool takesOver = other->scene == block.scene && other->Selection().IsSame(played->Selection());
            if (takesOver && other->start < block.start) {  // in a loop
                other->item = item;
            }
            goesOn |= takesOver;
            mayTakeOver = !isSeek;
        }
    }
    if (!goesOn) {
        Remove(item);
    }
}

void CBlockPlayer::Remove(PlayItemId item) {
    if (!isHeldElsewhere || !isHeldElsewhere(item)) {
        project.playback.RemoveItem(item);
    }
}

/// After a jump back a block may start below those that came after it and are playing still.
void CBlockPlayer::StartDue() {
    CPlaySlots &playSlots = project.playSlots;
    bool hasStarted = false;
    for (auto at = due.begin(); at != due.end(); ++at) {
        CSceneTimeBlock &block = **at;
        CSceneRenderer *item = nullptr;
        if (block.playing) {
            item = hasStarted ? playSlots.FindPlayItem(block.item) : nullptr;
        } else {
            const bool isBelow = std::any_of(at + 1, due.end(), [&block](const CSceneTimeBlock *later) {
                return later->playing && later->Selection().IsSame(block.Selection());
            });
            const int scene = project.content.scenes.IndexOf(block.scene);
            item = project.playback.PlaySceneOnSelection(scene, block.Selection(), isBelow);
            // In a loop it goes on with its own, over what the blocks before it have started anew.
            const bool goesOn = item && item->id == block.item;
            // A hand may have started it, and then others over it.
            if (item && !goesOn && !block.before && !isBelow && !last.isSeek && project.playback.raisePlayedSlot) {
                project.playback.PutOnTop(*item);
            }
            block.item = item ? item->id : kNeverStarted;
            block.playing = true;
            hasStarted |= last.isSeek || !block.before;
            item = last.isSeek || goesOn ? item : nullptr;  // it may have played for another block
        }
        const auto isEarlier = [&](const CSceneRenderer &other) {
            return other.Selection().Overlaps(item->Selection()) && IsPlayedBy(due.begin(), at, other);
        };
        if (item && project.playback.raisePlayedSlot && playSlots.IsAnyAbove(*item, isEarlier)) {
            Raise(*item);
        }
    }
}

/// What has come back with the project keeps its place, and what a hand had stopped stays off.
void CBlockPlayer::TakeOverDue() {
    for (CSceneTimeBlock *block : due) {
        const CSceneRenderer *const item = project.playSlots.FindItem(*block->scene, block->Selection());
        block->playing = item || block->isOff;
        block->item = item ? item->id : kNeverStarted;
    }
}

/// With what a hand has put over it.
void CBlockPlayer::Raise(CSceneRenderer &item) {
    const int slot = project.playSlots.SlotOf(item);
    const CSceneRenderer *const top = project.playSlots.At(slot)->Top();
    if (!top || IsPlayedBy(due.begin(), due.end(), *top)) {
        project.playback.PutOnTop(item);
    } else {
        project.playback.MoveSlotToTop(slot);
    }
}

void CBlockPlayer::Stop(const TimeLines &lines, CSceneTimeBlock &block) {
    block.playing = false;
    if (const PlayItemId item = std::exchange(block.item, 0); !Holds(lines, item)) {
        Remove(item);
    }
}

bool CBlockPlayer::Holds(const TimeLines &lines, PlayItemId item) {
    bool holds = false;
    ForEachBlock(lines, [&](const CTimeBlock &block) {
        holds |= block.playing && block.kind == CTimeBlock::Scene && CSceneTimeBlock::From(block)->item == item;
    });
    return holds;
}

// --- Transitions

/// An item that the user has stopped meanwhile leaves by itself.
template <class Act>
void CBlockPlayer::ForEachFade(Act act) {
    for (const Fade &fade : fades) {
        CSceneRenderer *const item = project.playSlots.FindPlayItem(fade.item);
        if (item && item->state == CSceneRenderer::State::Playing) {
            act(*item, fade.start);
        }
    }
}

/// Between two scenes the second comes in over the first; behind a scene that no other follows it runs backwards.
void CBlockPlayer::HandOutTransitions(const PlayStep &step) {
    ForEachFade([](CSceneRenderer &item, int) { item.ClearTransition(); });
    fades.clear();
    for (const CSceneTimeBlock *block : due) {
        if (IsUnderWay(block->incoming, step)) {
            const CSceneTimeBlock *const before = block->incoming->sceneBefore;
            if (!before || !IsSamePicture(*before, *block)) {
                HandOut(*block, *block->incoming, true, step.limit);
            }
        } else if (IsUnderWay(block->outgoing, step)) {
            const CSceneTimeBlock *const after = block->outgoing->sceneAfter;
            if (!after || after->IsEmpty()) {
                HandOut(*block, *block->outgoing, false, step.limit);
            }
        }
    }
    MoveTransitions(step.to);
}

void CBlockPlayer::HandOut(const CSceneTimeBlock &block, const CTransitionTimeBlock &transition, bool comesIn,
                           int limit) {
    CSceneRenderer *const item = project.playSlots.FindPlayItem(block.item);
    if (!item || item->state != CSceneRenderer::State::Playing) {
        return;
    }
    item->ClearTransition();
    item->SetTransition(transition.transition);
    item->transition.duration = std::max(transition.EndOr(limit) - transition.start, 0);
    item->transition.Start(comesIn, true);
    item->isMovedByTimeLine = true;
    fades.push_back({item->id, transition.start});
}

void CBlockPlayer::MoveTransitions(int ms) {
    ForEachFade([ms](CSceneRenderer &item, int start) {
        item.transition.SetPosition(std::clamp(ms - start, 0, item.transition.duration));
    });
}

void CBlockPlayer::Release(const TimeLines &lines) {
    ForEachFade([](CSceneRenderer &item, int) {
        item.transition.Start(item.transition.forward, false);
        item.isMovedByTimeLine = false;
    });
    fades.clear();
    ForEachBlock(lines, [this](CTimeBlock &any) {
        if (CSceneTimeBlock *const block = CSceneTimeBlock::From(any)) {
            CSceneRenderer *const item = project.playSlots.FindPlayItem(std::exchange(block->item, 0));
            if (item && !item->HasTransition() && item->IsOn(project.choices.Selection())) {
                item->SetTransition(project.choices.Transition());
            }
        }
    });
}
