#include "grelmo/project/playing/playback.h"

#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"
#include "grelmo/project/trace.h"

namespace {

using State = CSceneRenderer::State;

constexpr size_t kItemsPerSlot = 2;
constexpr QPainter::CompositionMode kNoBlending = QPainter::CompositionMode_SourceOver;

bool IsIn(const CSceneRenderer &item) {
    return item.state == State::Playing && item.Share() >= 1;
}

/// Nothing of what lies below it in its slot is seen any more.
bool Covers(const CSceneRenderer &item) {
    return IsIn(item) && item.blendMode == kNoBlending;
}

/// Also while its scenes are coming in or going.
bool CoversSlot(const CPlaySlot &upper, const CPlaySlot &lower) {
    const std::vector<CSceneRenderer *> playing = upper.Playing();
    return std::any_of(playing.begin(), playing.end(),
                       [](const CSceneRenderer *item) { return item->blendMode == kNoBlending; }) &&
           upper.Selection()->shape == CMatrixSelection::kNoShape && upper.Selection()->Covers(*lower.Selection());
}

bool IsLeaving(const CSceneRenderer &item) {
    const CTransition &way = item.transition;
    return item.HasTransition() && !way.stopped && way.forward == (item.state == State::Closing);
}

/// Only the uppermost scene is held on its way. Once it is in, or leaves, those below it go on: else one of them would
/// be all that is left, half lit or not at all. Scenes of time lines aren't announced, and get their places from there.
void RunOnBelow(const CPlaySlot &slot) {
    bool isFree = false;
    for (int i = slot.items.Count() - 1; i >= 0; i--) {
        CSceneRenderer &item = *slot.items.At(i);
        const CTransition &way = item.transition;
        const bool isHeld = item.HasTransition() && way.Progress() < 1 && (way.stopped || !way.forward);
        if (isFree && isHeld && (item.isAnnounced || item.state == State::Closing)) {
            item.RestartTransition(item.Share(), false);
        }
        isFree |= IsIn(item) || IsLeaving(item);
    }
}

void Announce(CSceneRenderer &item, bool on) {
    item.isAnnounced = on;
    GetMapper().state.playStateChanged = true;
    GetMapper().SceneState(item.scene, on);
}

}  // namespace

CPlayback::CPlayback(CProject &project) : project(project), playSlots(project.playSlots) {}

// --- Scene buttons

bool CPlayback::PlayScene(int index) {
    CMatrixScene *scene = project.content.scenes.At(index);
    if (!scene) {
        return false;
    }
    CCurrentChoices &choices = project.choices;
    const CPlaySlot *slot = playSlots.At(playSlots.FindPlaySelection(choices.Selection(), false));
    if (CSceneRenderer *closing = slot ? slot->Closing(scene) : nullptr) {
        StopAtOnce(*closing);
        return false;
    }
    const auto mode = choices.IsBlendAllowed(true) ? choices.BlendMode() : kNoBlending;
    CSceneRenderer *item = CreatePlayItem(index, choices.Selection(), choices.Transition(), false, mode);
    if (!item) {
        return false;
    }
    DropCoveredSlots();
    PlayTransition(*item, 0);
    GetMapper().ViewsOutdated(View::Selections);
    Announce(*item, true);
    return true;
}

bool CPlayback::StopScene(int index) {
    const CMatrixScene *scene = project.content.scenes.At(index);
    CPlaySlot *slot = playSlots.Current();
    CSceneRenderer *item = scene && slot ? slot->Find(*scene) : nullptr;
    if (!item) {
        return false;
    }
    if (CSceneRenderer *closing = slot->Closing(scene)) {
        StopAtOnce(*closing);
    } else if (item->HasTransition()) {
        const float share = item->Share();
        item->state = State::Closing;
        PlayTransition(*item, share);
        Announce(*item, false);
    } else {
        StopAtOnce(*item);
    }
    return true;
}

bool CPlayback::PressScene(int index, bool mayStop) {
    const CMatrixScene *scene = project.content.scenes.At(index);
    const CPlaySlot *slot = playSlots.Current();
    CSceneRenderer *item = scene && slot ? slot->Find(*scene) : nullptr;
    if (!item) {
        return PlayScene(index);
    }
    if (item != slot->Top()) {
        return RaiseScene(playSlots.CurrentIndex(), *scene);
    }
    return mayStop ? StopScene(index) : BringBack(*item);
}

bool CPlayback::SwitchScene(int index, bool on) {
    const CMatrixScene *scene = project.content.scenes.At(index);
    const CPlaySlot *slot = playSlots.Current();
    CSceneRenderer *item = scene && slot ? slot->Find(*scene) : nullptr;
    if (on) {
        return item ? BringBack(*item) : PlayScene(index);
    }
    return item && item->state == State::Playing && StopScene(index);
}

bool CPlayback::BringBack(CSceneRenderer &item) {
    if (item.state != State::Closing) {
        return false;
    }
    const float share = item.Share();
    item.state = State::Playing;
    PlayTransition(item, share);
    Announce(item, true);
    return true;
}

void CPlayback::StopAllOnCurrentSlot() {
    const CPlaySlot *slot = playSlots.Current();
    while (CSceneRenderer *item = slot ? slot->Top() : nullptr) {
        StopAtOnce(*item);
    }
}

bool CPlayback::RaiseScene(int index, const CMatrixScene &scene) {
    CPlaySlot *slot = playSlots.At(index);
    CSceneRenderer *item = slot ? slot->Find(scene) : nullptr;
    if (!item || slot->Playing().size() < kItemsPerSlot) {
        return false;
    }
    if (item != slot->Top() && !Covers(*slot->Top())) {
        KeepLight(*slot, *item);
    }
    std::unique_ptr<CSceneRenderer> raised = slot->items.Take(slot->items.IndexOf(item));
    index = SlotToRaise(index);
    slot = playSlots.At(index);
    slot->items.Append(std::move(raised));
    item->state = State::Playing;
    LimitSlot(*slot);
    MoveSlotToTop(index);
    PlayTransition(*item, 0);
    GetMapper().ViewsOutdated(View::Selections);
    Announce(*item, true);
    return true;
}

/// The slot itself, or a new one above when others cover it: what plays in it would flash up if it came with them.
int CPlayback::SlotToRaise(int index) {
    const CPlaySlot &slot = *playSlots.At(index);
    for (int upper = index + 1; raisePlayedSlot && upper < playSlots.Count(); ++upper) {
        if (CoversSlot(*playSlots.At(upper), slot)) {
            playSlots.SetCurrent(playSlots.Add());
            return playSlots.CurrentIndex();
        }
    }
    return index;
}

void CPlayback::MoveSlotToTop(int slot) {
    if (raisePlayedSlot) {
        playSlots.MoveToTop(slot);
    }
}

void CPlayback::PlayTransition(CSceneRenderer &item, float share) {
    if (item.HasTransition()) {
        item.RestartTransition(share, transitionsPaused);
    }
    project.choices.playingTransition = item.HasTransition() ? &item.transition : nullptr;
    GetMapper().ViewsOutdated(View::Transition);
}

// --- Trigger buttons and time lines

bool CPlayback::PlaySceneOn(int scene, const CMatrixSelection &selection, const CTransition *transition) {
    CSceneRenderer *item = CreatePlayItem(scene, selection, transition, false, kNoBlending);
    if (!item) {
        return false;
    }
    DropCoveredSlots();
    item->RestartTransition(0, false);
    Announce(*item, true);
    return true;
}

bool CPlayback::StopItem(CSceneRenderer &item, const CTransition *transition) {
    CPlaySlot *slot = playSlots.At(playSlots.SlotOf(item));
    if (!slot || item.state == State::Queued) {
        return false;
    }
    if (!transition || item.state == State::Closing) {
        StopAtOnce(item);
        return true;
    }
    const float share = item.Share();
    item.SetTransition(transition, false);
    item.state = State::Closing;
    item.RestartTransition(share, false);
    Announce(item, false);
    return true;
}

CSceneRenderer *CPlayback::PlaySceneOnSelection(int index, const CMatrixSelection &selection, bool atFront) {
    const CMatrixScene *scene = project.content.scenes.At(index);
    const CPlaySlot *slot = playSlots.At(playSlots.FindPlaySelection(selection, false));
    CSceneRenderer *item = scene && slot ? slot->Find(*scene) : nullptr;
    if (!item && (item = CreatePlayItem(index, selection, nullptr, atFront, kNoBlending))) {
        GetMapper().ViewsOutdated(View::Scenes);
    }
    playSlots.FindPlaySelection(project.choices.Selection(), false);
    return item;
}

bool CPlayback::RemoveItem(PlayItemId id) {
    CSceneRenderer *item = playSlots.FindPlayItem(id);
    if (item) {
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
    const int found = playSlots.FindPlaySelection(selection, true);
    const int slotIndex = atFront ? found : SlotToRaise(found);
    CPlaySlot &slot = *playSlots.At(slotIndex);
    CSceneRenderer *item = slot.items.Insert(atFront ? 0 : slot.items.Count(), std::move(started));
    LimitSlot(slot);
    if (item->IsWaiting() && slot.Playing().size() == 1) {
        for (const auto &stopped : slot.items) {
            if (stopped->state == State::Queued) {
                KeepLight(slot, *stopped);
            }
        }
    }

    staticLevelsPresent |= project.content.dmxOutput && !scene->staticLevels.empty();
    if (staticLevelsPresent) {
        item->TakeSnapshot();
        item->ApplyDmxLevels(1);
    }
    MoveSlotToTop(slotIndex);
    return item;
}

void CPlayback::RestoreSlot(const CMatrixSelection &selection, const std::vector<int> &scenes) {
    CPlaySlot &slot = *playSlots.At(playSlots.Add());
    for (const int index : scenes) {
        CMatrixScene *scene = project.content.scenes.At(index);
        if (auto item = scene ? StartItem(*scene, selection, nullptr, kNoBlending) : nullptr) {
            item->isAnnounced = true;  // whoever opens the project does so
            slot.items.Append(std::move(item));
        }
    }
    playSlots.RemoveEmptySlots();
}

// --- Stopping

void CPlayback::LimitSlot(CPlaySlot &slot) {
    const std::vector<CSceneRenderer *> playing = slot.Playing();
    if (playing.size() > kItemsPerSlot) {
        qCDebug(MapperTrace) << "Stop playing" << playing.size() - kItemsPerSlot << "scenes on selection #"
                             << playSlots.SlotOf(*playing.front()) + 1;
    }
    for (size_t i = 0; i + kItemsPerSlot < playing.size(); ++i) {
        if (!Covers(*playing[i + 1])) {
            KeepLight(slot, *playing[i]);
        }
        QueueStop(*playing[i]);
        if (!slot.Find(playing[i]->scene)) {
            Announce(*playing[i], false);
        }
    }
}

void CPlayback::KeepLight(CPlaySlot &slot, CSceneRenderer &item) {
    if (!slot.still) {
        slot.still = std::make_unique<CStillPicture>(project.Layout());
    }
    slot.still->Add(item);
}

// The newest slot is still coming in, so it covers nothing yet.
void CPlayback::DropCoveredSlots() {
    const int newest = playSlots.Count() - 1;
    for (int lower = 0; lower < newest - 1; ++lower) {
        const CPlaySlot &slot = *playSlots.At(lower);
        bool covered = false;
        for (int upper = lower + 1; upper < newest && !covered; ++upper) {
            const CPlaySlot &cover = *playSlots.At(upper);
            const std::vector<CSceneRenderer *> playing = cover.Playing();
            covered =
                std::any_of(playing.begin(), playing.end(), [](const CSceneRenderer *item) { return IsIn(*item); }) &&
                cover.Selection()->Covers(*slot.Selection());
        }
        while (CSceneRenderer *item = covered ? slot.Top() : nullptr) {
            QueueStop(*item);
        }
    }
}

void CPlayback::QueueStop(CSceneRenderer &item) {
    // What lay above it has nothing to blend with any more.
    const CPlaySlot &slot = *playSlots.At(playSlots.SlotOf(item));
    const std::vector<CSceneRenderer *> playing = slot.Playing();
    if (playing.size() > 1 && playing.front() == &item && !slot.still) {
        playing[1]->blendMode = kNoBlending;
    }
    item.state = State::Queued;
    stopsPending = true;
}

void CPlayback::StopAtOnce(CSceneRenderer &item) {
    QueueStop(item);
    Announce(item, false);
}

bool CPlayback::RemoveItems(bool all) {
    bool lowerItemWent = false;
    QVector<CMatrixScene *> ended;
    for (int slot = 0; slot < playSlots.Count(); ++slot) {
        OwnedList<CSceneRenderer> &items = playSlots.At(slot)->items;
        for (int i = items.Count() - 1; i >= 0; i--) {
            if (!all && items.At(i)->state != State::Queued) {
                continue;
            }
            lowerItemWent |= i < items.Count() - 1;
            const std::unique_ptr<CSceneRenderer> item = items.Take(i);
            if ((item->isAnnounced || item->state == State::Playing) && !ended.contains(&item->scene)) {
                ended.append(&item->scene);
            }
            item->Stop();
            if (project.choices.playingTransition == &item->transition) {
                project.choices.playingTransition = nullptr;
            }
        }
    }
    if (playSlots.RemoveEmptySlots()) {
        playSlots.JoinNeighbours();
        playSlots.FindPlaySelection(project.choices.Selection(), false);
    }
    releaseAll = stopsPending = false;
    GetMapper().state.playStateChanged = true;
    for (CMatrixScene *scene : qAsConst(ended)) {
        if (!playSlots.UsesScene(*scene)) {  // or it was started anew
            GetMapper().SceneState(*scene, false);
        }
    }
    return lowerItemWent;
}

void CPlayback::ProcessPendingStops() {
    const bool lowerItemWent = RemoveItems(releaseAll);
    RecomputeStaticLevels();
    GetMapper().ItemsRemoved(lowerItemWent);
    GetMapper().ViewsOutdated(View::Scenes | View::Selections);
}

void CPlayback::Clear() {
    RemoveItems(true);
    staticLevelsPresent = false;
}

// --- Playing

void CPlayback::UpdatePlayback(int elapsedMs) {
    if (stopsPending || releaseAll) {
        ProcessPendingStops();
    }
    const bool fadesLevels = staticLevelsPresent && GetMapper().state.staticFades;
    if (fadesLevels) {
        project.universes.ClearDmxLevels();
    }
    Views outdated;
    const auto play = [&](CSceneRenderer &item) {
        const bool wasRunning = item.HasTransition() && !item.transition.stopped;
        const bool finished = item.Play(elapsedMs, fadesLevels);
        if (finished && wasRunning) {
            outdated |= View::Transition;
        }
        if (finished && item.state == State::Closing) {
            QueueStop(item);
            outdated |= View::Scenes;
        }
    };
    for (int i = 0; i < playSlots.Count(); ++i) {
        CPlaySlot &slot = *playSlots.At(i);
        RunOnBelow(slot);
        if (slot.still) {
            PaintKeptLight(slot, elapsedMs);
        }
        for (const auto &item : slot.items) {
            play(*item);
        }
    }
    if (outdated) {
        GetMapper().ViewsOutdated(outdated);
    }
}

/// Until it is covered or the upper scene is in; or, when all of them are going, as long as the last of them.
void CPlayback::PaintKeptLight(CPlaySlot &slot, int elapsedMs) {
    const std::vector<CSceneRenderer *> playing = slot.Playing();
    const auto isAny = [&playing](auto test) {
        return std::any_of(playing.begin(), playing.end(), [test](const CSceneRenderer *item) { return test(*item); });
    };
    if (playing.empty() || isAny(Covers) || IsIn(*playing.back())) {
        slot.still.reset();
        if (!playing.empty()) {
            playing.front()->blendMode = kNoBlending;
        }
        return;
    }
    if (!isAny([](const CSceneRenderer &item) { return item.state == State::Playing; })) {
        const CTransition &closing = playing.back()->transition;
        slot.still->FadeOut(closing.stopped ? 0 : elapsedMs, closing.duration - closing.time);
    }
    slot.still->Paint(project.frames);
}

void CPlayback::OnNewBeat() {
    playSlots.ForEachItem([](CSceneRenderer &item) { item.OnNewBeat(); });
}

void CPlayback::FollowLayout(const LayoutChange &change) {
    for (int i = 0; i < playSlots.Count(); ++i) {
        playSlots.At(i)->still.reset();
    }
    playSlots.ForEachItem([&](CSceneRenderer &item) {
        if (!item.FollowLayout(change)) {
            QueueStop(item);
        }
    });
    RecomputeStaticLevels();
}

void CPlayback::RecomputeStaticLevels() {
    if (!project.content.dmxOutput) {
        return;
    }
    const bool werePresent = std::exchange(staticLevelsPresent, false);
    playSlots.ForEachItem([this](CSceneRenderer &item) {
        if (item.scene.staticLevels.empty()) {
            return;
        }
        if (!std::exchange(staticLevelsPresent, true)) {
            project.universes.ClearDmxLevels();
        }
        item.ApplyDmxLevels(1);
    });
    if (werePresent && !staticLevelsPresent) {
        project.universes.ClearDmxLevels();
    }
}
