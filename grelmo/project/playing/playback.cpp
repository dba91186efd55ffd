/*
 * Starts, raises, stops and removes the play items and moves them on with every tick. A stop with
 * a transition makes an item Closing, and in the end it is Queued; queued items stay in their
 * slots until RemoveItems takes them, normally at the start of the next UpdatePlayback, so
 * stopping is possible while the items are being walked. An item that leaves its place while it
 * can be seen may leave a still behind, which keeps its light until it is covered or fades.
 * Announce reports scenes to the mapper, and RemoveItems reports those whose end was not announced
 * yet.
 */
#include "grelmo/project/playing/playback.h"

#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"
#include "grelmo/project/trace.h"

namespace {

using State = CSceneRenderer::State;

// With a third item on a selection, LimitSelection queues the lowest.
constexpr size_t kItemsPerSelection = 2;
constexpr size_t kMostStills = 12;
constexpr QPainter::CompositionMode kNoBlending = QPainter::CompositionMode_SourceOver;

bool IsIn(const CSceneRenderer &item) {
    return item.state == State::Playing && item.Share() >= 1;
}

bool IsLeaving(const CSceneRenderer &item) {
    const CTransition &way = item.transition;
    // Leaving means running towards dark: closing and forward, or playing but turned backward.
    // Playing and forward is coming in.
    return item.HasTransition() && !way.stopped && way.forward == (item.state == State::Closing);
}

/// Also while it waits for its pictures.
bool IsComingIn(const CSceneRenderer &item) {
    return item.state == State::Playing && !item.IsStill() && item.Share() < 1;
}

/// The pixels are looked at last.
bool Hides(const CSceneRenderer &upper, const CSceneRenderer &lower) {
    // An item that is still coming in hides nothing, however opaque its picture is.
    return IsIn(upper) && upper.Selection().Covers(lower.Selection()) && upper.HidesAll();
}

void Announce(CSceneRenderer &item, bool on) {
    // RemoveItems looks at this flag later: an item already announced as off is not reported a
    // second time.
    item.isAnnounced = on;
    GetMapper().state.playStateChanged = true;
    GetMapper().SceneState(item.scene, on);
}

}  // namespace

CPlayback::CPlayback(CProject &project) : project(project), playSlots(project.playSlots) {}

// --- Scene buttons

CSceneRenderer *CPlayback::ItemOf(const CMatrixScene &scene) const {
    return playSlots.FindItem(scene, project.choices.Selection());
}

bool CPlayback::PlayScene(int index) {
    CMatrixScene *scene = project.content.scenes.At(index);
    if (!scene) {
        return false;
    }
    // While the scene is on its way out, another start ends it at once instead of adding a second
    // item.
    if (CSceneRenderer *item = ItemOf(*scene); item && item->state == State::Closing) {
        StopAtOnce(*item);
        return false;
    }
    CCurrentChoices &choices = project.choices;
    // The chosen mode is used only where something lies below to blend with; otherwise the item
    // starts plainly.
    const auto mode = choices.IsBlendAllowed(true) ? choices.BlendMode() : kNoBlending;
    CSceneRenderer *item = CreatePlayItem(index, choices.Selection(), choices.Transition(), false, mode);
    if (!item) {
        return false;
    }
    // The item is already in its slot here. Its selection is passed so that items which it covers
    // itself are kept and can come back when it goes.
    DropHiddenItems(item->Selection());
    PlayTransition(*item, 0);
    GetMapper().ViewsOutdated(View::Selections);
    Announce(*item, true);
    return true;
}

bool CPlayback::StopScene(int index) {
    const CMatrixScene *scene = project.content.scenes.At(index);
    CSceneRenderer *item = scene ? ItemOf(*scene) : nullptr;
    if (item) {
        StopWithItsTransition(*item);
    }
    // True when an item was found, also when it was closing already and has now been cut short.
    return item;
}

void CPlayback::StopEverywhere(const CMatrixScene &scene) {
    // Stopping only changes states here and takes nothing out of the lists, so it can be done
    // during the walk.
    playSlots.ForEachItem([&](CSceneRenderer &item) {
        if (&item.scene == &scene && item.state == State::Playing && !item.IsStill()) {
            StopWithItsTransition(item);
        }
    });
}

bool CPlayback::PressScene(int index, bool mayStop) {
    const CMatrixScene *scene = project.content.scenes.At(index);
    CSceneRenderer *item = scene ? ItemOf(*scene) : nullptr;
    if (!item) {
        return PlayScene(index);
    }
    // The first that applies wins: an item with others of its selection above it is raised, and
    // the press is used up by that. One that is on top is stopped if this is allowed, else brought
    // back if it is closing.
    return RaiseScene(*item) || (mayStop ? StopScene(index) : BringBack(*item));
}

bool CPlayback::SwitchScene(int index, bool on) {
    const CMatrixScene *scene = project.content.scenes.At(index);
    CSceneRenderer *item = scene ? ItemOf(*scene) : nullptr;
    if (on) {
        // Switching on what already plays does nothing, as BringBack refuses items that are not
        // closing.
        return item ? BringBack(*item) : PlayScene(index);
    }
    // A closing item is left to finish its transition, since a second stop would end it at once.
    return item && item->state == State::Playing && StopScene(index);
}

bool CPlayback::BringBack(CSceneRenderer &item) {
    if (item.state != State::Closing) {
        return false;
    }
    // The share is read before the state turns, so that the light goes on from where it is: an
    // item that had faded to 0.4 comes back from 0.4.
    const float share = item.Share();
    item.state = State::Playing;
    PlayTransition(item, share);
    Announce(item, true);
    return true;
}

void CPlayback::StopAllOnSelection() {
    const CMatrixSelection &selection = project.choices.Selection();
    for (CSceneRenderer *item : playSlots.PlayingOn(selection)) {
        StopAtOnce(*item);
    }
    // PlayingOn leaves out the stills, so they need a walk of their own.
    playSlots.ForEachItem([&](CSceneRenderer &item) {
        if (item.IsStill() && item.Selection().IsSame(selection)) {
            QueueStop(item);  // it would flash up when nothing lies over it any more
        }
    });
}

bool CPlayback::RaiseScene(CSceneRenderer &item) {
    if (item.state == State::Queued || playSlots.IsOnTop(item)) {
        return false;
    }
    // The still has to be made while the item is in its old place, where the light is to remain.
    // The item itself then comes in from 0 on top, even if it was closing.
    KeepLight(item);
    item.state = State::Playing;
    PutOnTop(item);
    LimitSelection(item.Selection());
    PlayTransition(item, 0);
    GetMapper().ViewsOutdated(View::Selections);
    Announce(item, true);
    return true;
}

void CPlayback::PutOnTop(CSceneRenderer &item) {
    // Whether the item is the lowest of its selection can be told only before it moves.
    LeaveBottom(item);
    OwnedList<CSceneRenderer> &from = playSlots.At(playSlots.SlotOf(item))->items;
    // Ownership moves but the object stays where it is, so references to the item hold. The slot
    // it leaves may be empty until RemoveEmptySlots, which therefore comes last.
    std::unique_ptr<CSceneRenderer> raised = from.Take(from.IndexOf(&item));
    SlotOnTop(item.Selection()).items.Append(std::move(raised));
    playSlots.RemoveEmptySlots();
}

/// A new one while others lie over any part of the selection: what plays in its slot would come to light with it.
CPlaySlot &CPlayback::SlotOnTop(const CMatrixSelection &selection) {
    int slot = playSlots.FindPlaySelection(selection);
    // Looks for an overlapping slot above the highest one of this selection. With the selection in
    // slot 0 and an overlapping one in slot 1, slot becomes -1 and a new slot 2 is added. If
    // raisePlayedSlot is off, the slot found is used where it is.
    for (int upper = slot + 1; slot >= 0 && raisePlayedSlot && upper < playSlots.Count(); ++upper) {
        const CMatrixSelection *other = playSlots.At(upper)->Selection();
        if (other && other->Overlaps(selection)) {
            slot = -1;
        }
    }
    if (slot >= 0) {
        MoveSlotToTop(slot);
        // Moving the slot has changed its number.
        slot = playSlots.FindPlaySelection(selection);
    }
    return *playSlots.At(slot < 0 ? playSlots.Add() : slot);
}

void CPlayback::MoveSlotToTop(int slot) {
    if (raisePlayedSlot) {
        playSlots.MoveToTop(slot);
    }
}

void CPlayback::PlayTransition(CSceneRenderer &item, float share) {
    if (item.HasTransition()) {
        item.RestartTransition(share, transitionsPaused && !timeLinePlays);
    }
    // The transition dock follows the item started or stopped last; without a transition there it
    // has nothing to drive.
    project.choices.playingTransition = item.HasTransition() ? &item.transition : nullptr;
    GetMapper().ViewsOutdated(View::Transition);
}

// --- Trigger buttons and time lines

bool CPlayback::PlaySceneOn(int scene, const CMatrixSelection &selection, const CTransition *transition) {
    CSceneRenderer *item = CreatePlayItem(scene, selection, transition, false, kNoBlending);
    if (!item) {
        return false;
    }
    DropHiddenItems(item->Selection());
    // Going round PlayTransition leaves the playing transition of the choices alone, and a pause
    // of the transitions doesn't hold this one.
    item->RestartTransition(0, false);
    Announce(*item, true);
    return true;
}

bool CPlayback::StopItem(CSceneRenderer &item, const CTransition *transition) {
    // An item that is queued, or not in any slot, cannot be stopped again.
    if (item.state == State::Queued || playSlots.SlotOf(item) < 0) {
        return false;
    }
    // Without a transition there is nothing to fade with, and a second stop during the fade ends
    // it at once.
    if (!transition || item.state == State::Closing) {
        StopAtOnce(item);
        return true;
    }
    // Read before the new transition replaces the old one. An item that was only 0.6 in leaves
    // from 0.6 and doesn't flash up first.
    const float share = item.Share();
    item.SetTransition(transition);
    item.state = State::Closing;
    item.RestartTransition(share, false);
    Announce(item, false);
    return true;
}

CSceneRenderer *CPlayback::PlaySceneOnSelection(int index, const CMatrixSelection &selection, bool atFront) {
    const CMatrixScene *scene = project.content.scenes.At(index);
    CSceneRenderer *item = scene ? playSlots.FindItem(*scene, selection) : nullptr;
    // A closing item is not reused; a new one starts beside it. One that plays already is returned
    // as it is or put on top, without restarting its transition. The result is null if nothing
    // could be started.
    if (!item || item->state == State::Closing) {
        item = CreatePlayItem(index, selection, nullptr, atFront, kNoBlending);
        GetMapper().ViewsOutdated(View::Scenes);
    } else if (!atFront && !playSlots.IsOnTop(*item)) {
        PutOnTop(*item);
    }
    return item;
}

bool CPlayback::RemoveItem(PlayItemId id) {
    CSceneRenderer *item = playSlots.FindPlayItem(id);
    if (item) {
        // No announcement here: if the item had been announced as on, RemoveItems reports the end
        // when it takes it out.
        QueueStop(*item);
    }
    return item;
}

// --- Starting

std::unique_ptr<CSceneRenderer> CPlayback::StartItem(CMatrixScene &scene, const CMatrixSelection &selection,
                                                     const CTransition *transition, QPainter::CompositionMode mode) {
    auto item = std::make_unique<CSceneRenderer>(project, scene, selection, transition, mode);
    double pixels = item->PixelCost();
    playSlots.ForEachItem([&pixels](const CSceneRenderer &other) { pixels += other.PixelCost(); });
    // The cost is weighed before anything starts, and counts whatever is still in the slots,
    // queued items and stills too. With 3 and 4 there, a new item of 2 is weighed as 9. On failure
    // no slot has been touched.
    if (pixels > kMostPlayingPixels || !item->Start()) {
        return nullptr;
    }
    GetMapper().state.playStateChanged = true;
    return item;
}

CSceneRenderer *CPlayback::CreatePlayItem(int index, const CMatrixSelection &selection, const CTransition *transition,
                                          bool atFront, QPainter::CompositionMode mode) {
    CMatrixScene *scene = project.content.scenes.At(index);
    std::unique_ptr<CSceneRenderer> started = scene ? StartItem(*scene, selection, transition, mode) : nullptr;
    if (!started) {
        return nullptr;
    }
    // At the front means below the others of the highest slot of that selection, which keeps its
    // place. Without such a slot, or for a normal start, the item goes into the slot on top.
    const int found = atFront ? playSlots.FindPlaySelection(started->Selection()) : -1;
    CPlaySlot &slot = found >= 0 ? *playSlots.At(found) : SlotOnTop(started->Selection());
    CSceneRenderer *item = slot.items.Insert(atFront ? 0 : slot.items.Count(), std::move(started));
    LimitSelection(item->Selection());
    if (item->IsWaiting() && playSlots.PlayingOn(item->Selection()).size() == 1) {
        // Until its first picture is there, what was stopped just now stays.
        std::vector<CSceneRenderer *> stopped;
        // Collected first, because KeepLight inserts stills into the very lists that this walk
        // goes through.
        playSlots.ForEachItem([&](CSceneRenderer &other) {
            if (other.state == State::Queued && !other.IsStill() && other.Selection().IsSame(item->Selection())) {
                stopped.push_back(&other);
            }
        });
        for (CSceneRenderer *other : stopped) {
            KeepLight(*other);
        }
    }
    return item;
}

void CPlayback::RestoreSlot(const CMatrixSelection &selection, const std::vector<int> &scenes) {
    for (const int index : scenes) {
        CMatrixScene *scene = project.content.scenes.At(index);
        if (auto item = scene ? StartItem(*scene, selection, nullptr, kNoBlending) : nullptr) {
            item->isAnnounced = true;  // whoever opens the project does so
            // Every scene gets a slot of its own at first, in the given order from the lowest up.
            // RemoveEmptySlots then joins neighbours of the same selection, so three scenes end up
            // as three items in one slot. Scenes that don't start are left out.
            playSlots.At(playSlots.Add())->items.Append(std::move(item));
        }
    }
    playSlots.RemoveEmptySlots();
}

// --- Stopping

/// Nothing of its picture can be seen.
bool CPlayback::IsHidden(const CSceneRenderer &item) const {
    // One item above has to hide it alone; two that cover it only together don't count.
    return playSlots.IsAnyAbove(item, [&item](const CSceneRenderer &other) { return Hides(other, item); });
}

/// What is seen of an item that leaves its place stays there, until it is covered or has faded out.
void CPlayback::KeepLight(CSceneRenderer &item) {
    // What is dark or covered leaves no light to keep, so no still is made.
    if (item.Share() <= 0 || IsHidden(item)) {
        return;
    }
    OwnedList<CSceneRenderer> &items = playSlots.At(playSlots.SlotOf(item))->items;
    // Inserted directly below the item, so that the still stays in that place when the item is
    // raised or removed.
    items.Insert(items.IndexOf(&item), item.MakeStill());
    // However fast scenes follow each other, a tick has to draw them all.
    size_t stills = 0;
    CSceneRenderer *faintest = nullptr;
    playSlots.ForEachItem([&](CSceneRenderer &other) {
        if (other.IsStill() && other.state != State::Queued) {
            stills++;
            // Of equally faint stills the lower one is chosen. Each call adds one at most, so
            // queuing a single still is enough to get back to the limit.
            faintest = faintest && faintest->Share() <= other.Share() ? faintest : &other;
        }
    });
    if (stills > kMostStills) {
        QueueStop(*faintest);
    }
}

void CPlayback::LimitSelection(const CMatrixSelection &selection) {
    const std::vector<CSceneRenderer *> playing = playSlots.PlayingOn(selection);
    if (playing.size() > kItemsPerSelection) {
        qCDebug(MapperTrace) << "Stop playing" << playing.size() - kItemsPerSelection << "scenes on selection #"
                             << playSlots.SlotOf(*playing.front()) + 1;
    }
    // The list starts with the lowest, so of three items the one at 0 goes. The limit is added to
    // i rather than taken from the size, which is unsigned and would wrap with fewer than two
    // items.
    for (size_t i = 0; i + kItemsPerSelection < playing.size(); ++i) {
        CSceneRenderer &item = *playing[i];
        KeepLight(item);
        QueueStop(item);
        // Asked after the item was queued, so that it doesn't find itself. If the scene still has
        // another item for this selection, it is not reported as off.
        if (!playSlots.FindItem(item.scene, selection)) {
            Announce(item, false);
        }
    }
}

/// But for what comes back when an upper one goes: the lower ones of a selection, and all below the newest selection.
/// Those that time lines play end with their blocks.
void CPlayback::DropHiddenItems(const CMatrixSelection &newest) {
    playSlots.ForEachItem([&](CSceneRenderer &item) {
        const bool isHidden = playSlots.IsAnyAbove(item, [&](const CSceneRenderer &other) {
            return !other.Selection().IsSame(item.Selection()) && !other.Selection().IsSame(newest) &&
                   Hides(other, item);
        });
        // The time line check may be unset, in which case nothing is held. The drop itself is
        // silent; RemoveItems reports the scene if it had been announced.
        if (isHidden && item.state != State::Queued && !(isHeldByTimeLine && isHeldByTimeLine(item.id))) {
            QueueStop(item);
        }
    });
}

/// What lay above the lowest item of a selection has nothing to blend with any more.
void CPlayback::LeaveBottom(const CSceneRenderer &item) {
    const CSceneRenderer *lowest = nullptr;
    playSlots.ForEachItem([&](CSceneRenderer &other) {
        if (other.state == State::Queued || !other.Selection().IsSame(item.Selection())) {
            return;
        }
        // The walk goes upwards through x, y, z of the selection. If x leaves, y is met while
        // lowest is x, so y loses its mode and becomes the lowest, and z keeps its own. If y
        // leaves, lowest stays x and nothing changes.
        if (lowest == &item) {
            other.blendMode = kNoBlending;
        }
        lowest = lowest && lowest != &item ? lowest : &other;
    });
}

void CPlayback::QueueStop(CSceneRenderer &item) {
    // This has to come before Queue, because LeaveBottom skips queued items and would not find
    // this one any more.
    LeaveBottom(item);
    item.Queue();
    stopsPending = true;
}

void CPlayback::StopAtOnce(CSceneRenderer &item) {
    QueueStop(item);
    Announce(item, false);
}

void CPlayback::StopWithItsTransition(CSceneRenderer &item) {
    // A second stop during the way out cuts it short.
    if (item.state == State::Closing || !item.HasTransition()) {
        StopAtOnce(item);
        return;
    }
    const float share = item.Share();
    item.state = State::Closing;
    PlayTransition(item, share);
    Announce(item, false);
}

void CPlayback::RemoveItems(bool all) {
    QVector<CMatrixScene *> ended;
    for (int slot = 0; slot < playSlots.Count(); ++slot) {
        OwnedList<CSceneRenderer> &items = playSlots.At(slot)->items;
        // Backwards, so that taking one out doesn't shift those still to be looked at.
        for (int i = items.Count() - 1; i >= 0; i--) {
            if (!all && items.At(i)->state != State::Queued) {
                continue;
            }
            const std::unique_ptr<CSceneRenderer> item = items.Take(i);
            // Collects each scene once whose end the mapper doesn't know yet. An item that was
            // announced as off no longer has the flag and is skipped; with all set, items may also
            // be taken while they still play.
            if (!item->IsStill() && (item->isAnnounced || item->state == State::Playing) &&
                !ended.contains(&item->scene)) {
                ended.append(&item->scene);
            }
            item->Stop();
            // The item is destroyed at the end of this round, so a pointer into it has to go now.
            if (project.choices.playingTransition == &item->transition) {
                project.choices.playingTransition = nullptr;
            }
        }
    }
    playSlots.RemoveEmptySlots();
    releaseAll = stopsPending = false;
    GetMapper().state.playStateChanged = true;
    // A scene that still has a playing item elsewhere is not reported as off.
    playSlots.ForEachItem([&ended](const CSceneRenderer &item) {
        if (item.state == State::Playing && !item.IsStill()) {
            ended.removeOne(&item.scene);  // it was started anew
        }
    });
    for (CMatrixScene *scene : qAsConst(ended)) {
        GetMapper().SceneState(*scene, false);
    }
}

void CPlayback::ProcessPendingStops() {
    RemoveItems(releaseAll);
    GetMapper().ItemsRemoved();
    GetMapper().ViewsOutdated(View::Scenes | View::Selections);
}

void CPlayback::Clear() {
    // Takes out everything now, without waiting for a tick.
    RemoveItems(true);
    project.universes.ClearDmxLevels();
}

// --- Playing

void CPlayback::UpdatePlayback(int elapsedMs) {
    // Items queued since the last tick go before anything is advanced or drawn.
    if (stopsPending || releaseAll) {
        ProcessPendingStops();
    }
    project.universes.ClearDmxLevels();
    Views outdated;
    // All items are advanced before the first one plays, so the second walk works with the shares
    // of this tick throughout.
    playSlots.ForEachItem([&](CSceneRenderer &item) {
        if (item.IsStill()) {
            LetStillGo(item);
        } else {
            RunOnBelow(item);
        }
        const bool wasRunning = item.HasTransition() && !item.transition.stopped;
        item.Advance(elapsedMs);
        if (wasRunning && item.transition.stopped) {
            outdated |= View::Transition;
        }
    });
    playSlots.ForEachItem([&](CSceneRenderer &item) {
        if (!item.Play(elapsedMs) || item.state != State::Closing) {
            return;
        }
        // For a closing item at this point the share decides: below 1 it is queued for removal, at
        // 1 it is fully lit and plays on.
        if (item.Share() < 1) {
            QueueStop(item);
        } else {
            BringBack(item);  // its transition was turned round
        }
        outdated |= View::Scenes;
    });
    if (outdated) {
        GetMapper().ViewsOutdated(outdated);
    }
}

/// Only the uppermost scene is held on its way. Once it is in, or leaves, those below it go on: else one of them would
/// be all that is left, half lit or not at all. What a time line moves gets its place from there.
void CPlayback::RunOnBelow(CSceneRenderer &item) {
    const CTransition &way = item.transition;
    // Held means short of its end and either stopped or running backward.
    const bool isHeld = item.HasTransition() && way.Progress() < 1 && (way.stopped || !way.forward);
    if (isHeld && ((item.isAnnounced && !item.isMovedByTimeLine) || item.state == State::Closing) &&
        playSlots.IsAnyAbove(item, [&item](const CSceneRenderer &other) {
            return !other.IsStill() && other.state != State::Queued && (IsIn(other) || IsLeaving(other)) &&
                   other.Selection().IsSame(item.Selection());
        })) {
        // It goes on from its present share, so an item held at 0.3 moves on from 0.3 without a
        // jump.
        item.RestartTransition(item.Share(), false);
    }
}

/// Where no scene covers it, it fades out once nothing is coming in over it any more.
void CPlayback::LetStillGo(CSceneRenderer &still) {
    if (still.state == State::Queued) {
        return;
    }
    if (IsHidden(still)) {
        // Its transition is stopped as long as the still isn't fading yet, so the fade is started
        // once. While an upper item of the selection is coming in, the still waits, as it may soon
        // be covered.
        QueueStop(still);
    } else if (still.transition.stopped && !playSlots.IsAnyAbove(still, [&still](const CSceneRenderer &other) {
                   return IsComingIn(other) && other.Selection().IsSame(still.Selection());
               })) {
        const std::vector<CSceneRenderer *> playing = playSlots.PlayingOn(still.Selection());
        if (playing.empty()) {
            QueueStop(still);
        } else {
            // It fades in the manner of the topmost item that plays there; with none left it is
            // simply removed.
            still.CloseLike(*playing.back());
        }
    }
}

void CPlayback::OnNewBeat() {
    playSlots.ForEachItem([](CSceneRenderer &item) { item.OnNewBeat(); });
}

void CPlayback::FollowLayout(const LayoutChange &change) {
    for (int i = 0; i < playSlots.Count(); ++i) {
        OwnedList<CSceneRenderer> &items = playSlots.At(i)->items;
        // Backwards, so that a still inserted at n doesn't disturb the items that are yet to come.
        for (int n = items.Count() - 1; n >= 0; n--) {
            CSceneRenderer &item = *items.At(n);
            // The picture has to be taken before the item follows the change, as it may have to
            // wait for new ones afterwards. The still is then moved to the new layout as well and
            // fills the gap from below.
            std::unique_ptr<CSceneRenderer> before = item.IsWaiting() || item.IsStill() ? nullptr : item.MakeStill();
            if (!item.FollowLayout(change)) {
                QueueStop(item);
            } else if (before && item.IsWaiting()) {
                before->FollowLayout(change);
                items.Insert(n, std::move(before));
            }
        }
    }
}

void CPlayback::RestartScene(const CMatrixScene &scene, PlayItemId newerThan) {
    playSlots.ForEachItem([&](CSceneRenderer &item) {
        // Items with an id up to newerThan are left alone. A still cannot be started anew, so it
        // is queued, as is an item whose Start fails.
        if (&item.scene == &scene && item.id > newerThan && (item.IsStill() || !item.Start())) {
            QueueStop(item);
        }
    });
}
