/*
 * Starts, moves on and stops the scenes of a page. A start first releases other scenes, then
 * renews the scene's running entry or adds one, which the page owns and the show lists as well. A
 * stop begins the fade-out, if there is one, and puts the scene on the ending list; the entry goes
 * when the tick finds the fade-out over. Jumps, beats and command buttons come back to the same
 * start and stop methods, so these have to cope with being called for a scene that is armed,
 * playing, fading out or waiting for its end.
 */
#include <algorithm>
#include <array>
#include <utility>

#include "common/base/erase_if.h"
#include "common/files/media_folder.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/scene_mixer.h"

// How a page starts, moves on and stops its scenes.

namespace {

/// Scenes that stop and start each other in a circle end here.
constexpr int kMostStartsInARow = 8;

// The scene's own fade time counts, since CustomFade is left out, and the scene stays on its page,
// since Remove is.
const StopFlags kUsualStop = StopFlag::EndAction | StopFlag::Fade | StopFlag::Disarm;

/// The scene that the user knows: an effect plays as a copy.
CScene &KnownScene(CScene &scene) {
    if (!scene.IsEffectScene()) {
        return scene;
    }
    CEffectScene *source = static_cast<CEffectScene &>(scene).source;
    return source ? *source : scene;
}

// The edited scene is treated apart: a stop doesn't fade it, the tick ends it without waiting, and
// no beat moves it on.
bool IsEdited(const CScene &scene) {
    return GetShow()->Content().editScene == &scene;
}

}  // namespace

// --- Entries

CPageScene *CPage::FindEntry(const CScene *scene) const {
    const auto found = std::find_if(runningEntries.begin(), runningEntries.end(),
                                    [scene](const auto &entry) { return entry->scene == scene; });
    return found == runningEntries.end() ? nullptr : found->get();
}

CPageScene &CPage::AddEntry(CScene &scene) {
    CShow &show = *GetShow();
    mixer->Prepare(show.layers.sceneLevels.size());
    CPageScene *entry = runningEntries.Append(std::make_unique<CPageScene>(*this, scene));
    show.Content().playingEntries.append(entry);
    // FinishTick reads playing to report just once that the page has fallen silent.
    playing = show.playback.playbackStarted = true;
    return *entry;
}

void CPage::RemoveEntry(CPageScene &entry) {
    // The show's list holds plain pointers, so the entry leaves it before Take gives up the page's
    // ownership.
    GetShow()->Content().playingEntries.removeOne(&entry);
    runningEntries.Take(runningEntries.IndexOf(&entry));
}

void CPage::ReturnEntry(CPageScene &entry, int start) {
    entry.start = start;
    QVector<CPageScene *> &all = GetShow()->Content().playingEntries;
    // Sorts the show's list only; the page's own keeps its order. Among starts 3, 5 and 9, an
    // entry returned with 7 lands between 5 and 9.
    std::stable_sort(all.begin(), all.end(),
                     [](const CPageScene *a, const CPageScene *b) { return a->start < b->start; });
}

std::vector<CPage::Ending>::iterator CPage::FindEnding(const CScene &scene) {
    return std::find_if(endingScenes.begin(), endingScenes.end(),
                        [&scene](const Ending &entry) { return entry.scene == &scene; });
}

bool CPage::IsEnding(const CScene &scene) const {
    return const_cast<CPage *>(this)->FindEnding(scene) != endingScenes.end();
}

bool CPage::IsOn(const CScene &scene) const {
    return scene.beatArmed || (FindEntry(&scene) && !(IsEnding(scene) && scene.IsFadeOutDone()));
}

// During a fade-out after a stop IsOn is still true and this is false. ToggleScene relies on that
// difference.
bool CPage::GoesOn(const CScene &scene) const {
    return scene.beatArmed || (FindEntry(&scene) && !scene.stopping && !IsEnding(scene));
}

QVector<CScene *> CPage::ScenesOn() const {
    QVector<CScene *> on;
    for (const auto &entry : runningEntries) {
        if (!entry->scene->IsEffectScene()) {
            on.append(entry->scene);
        }
    }
    // A scene that flashes on the beat may be armed without an entry while it is dark, so the
    // page's scenes are searched too. One that is lit is listed already.
    for (const auto &scene : scenes) {
        if (scene->beatArmed && !on.contains(scene.get())) {
            on.append(scene.get());
        }
    }
    return on;
}

void CPage::DropScene(const CScene &scene) {
    if (CPageScene *entry = FindEntry(&scene)) {
        RemoveEntry(*entry);
    }
    EraseIf(endingScenes, [&scene](const Ending &ending) { return ending.scene == &scene; });
    // The queue owns its instances, so this may delete the scene itself; nothing may use the
    // reference afterwards.
    EraseIf(queuedEffects, [&scene](const auto &instance) { return instance.get() == &scene; });
}

// --- Starting

bool CPage::StartScene(CScene *scene, StartFlags flags, int step, int position) {
    if (!scene || !scene->HasContent() || startDepth >= kMostStartsInARow) {
        return false;
    }
    const bool latch = flags.testFlag(StartFlag::Latch);
    // A latched start of an armed scene only switches the flashing off. Starts from OnBeat come
    // without Latch and pass by here.
    if (latch && scene->beatArmed) {
        scene->beatArmed = false;
        GetDesk().SceneEnded(*this, *scene);
        return false;
    }
    const auto ends = FindEnding(*scene);
    // A scene marked for removal can't be brought back.
    if (ends != endingScenes.end() && ends->remove) {
        return false;
    }
    // The fade-out is over, but no tick has collected the scene yet. Ended here, it gets a new
    // entry below instead of the old one. Effects are left out, because EndNow may delete their
    // instance.
    if (ends != endingScenes.end() && scene->IsFadeOutDone() && !scene->IsEffectScene()) {
        // It comes in on top of all others, not where it was.
        endingScenes.erase(ends);
        EndNow(*scene, false);
    }

    if (!(flags & (StartFlag::CustomFade | StartFlag::KeepOthers))) {
        // A scene stopped by the release may jump to another, whose start comes back to this
        // method and releases in turn. The counter grows by one with each such round, and at 8 the
        // start is refused.
        ++startDepth;
        ApplyRelease(*scene);
        --startDepth;
    }
    // Read before Start, because the place among the entries further down depends on the state
    // that the scene was in until now.
    const bool wasFading = scene->fadeOutElapsed > 0 || scene->customFade;
    if (!scene->Start(step, position, flags)) {
        return false;
    }
    if (latch) {  // else a beat starts it again
        scene->followsTimeLine = GetShow()->playback.isTimeLineActing;
        scene->startedByBlock = false;
    }
    if (CPageScene *entry = FindEntry(scene)) {
        entry->CaptureLevels();
        // It plays anew, even if it was about to end.
        const auto ending = FindEnding(*scene);
        if (ending != endingScenes.end()) {
            // Stops and starts take their numbers from one sequence. Take a scene stopped at 12
            // that was not fading: if the last playing entry started at 10, nothing has come since
            // and it keeps its place; if that one started at 14, it gets the newest number and
            // moves over it. One that was fading moves up in either case.
            const bool followsItself = !wasFading && GetShow()->Content().playingEntries.last()->start < ending->since;
            endingScenes.erase(ending);
            if (!followsItself) {
                ReturnEntry(*entry, CPageScene::NextStart());  // over those that came since
            }
        }
    } else {
        AddEntry(*scene);
    }

    if (scene->playSound && !flags.testFlag(StartFlag::ExternalControl) && !scene->IsEffectScene()) {
        GetShow()->sceneSound.Start(*scene);
    }
    if (CMatrixVideoEffect *video = scene->Video()) {
        StartVideoEffect(*video, scene->speed);
    }
    // Only a latched start arms the scene; one from a beat leaves beatArmed as it is.
    if (latch && scene->beatMode == BeatMode::Toggle) {
        scene->beatArmed = true;
    }
    GetDesk().SceneStarted(*this, KnownScene(*scene));
    return true;
}

bool CPage::Releases(const CScene &starting, const CScene &playing) {
    // Effects take no part in releases. StartInstance clears what is in their way.
    if (&playing == &starting || playing.IsEffectScene() || starting.IsEffectScene()) {
        return false;
    }
    switch (starting.release) {
        case Release::Nothing:
            return false;
        case Release::SameChannels:
            return starting.active.Overlaps(playing.active);
        case Release::OthersLikeThis:
            // Both scenes must have this same setting, so those that have it form one group.
            return playing.release == starting.release;
        case Release::All:
            return true;
        case Release::List:
            return starting.releaseScenes.contains(const_cast<CScene *>(&playing));
    }
    return false;
}

void CPage::ApplyRelease(const CScene &starting) {
    // What a stopped scene starts in its place isn't stopped again.
    const QVector<CScene *> on = ScenesOn();
    for (CScene *scene : on) {
        if (Releases(starting, *scene)) {
            // A plain StopScene would count as the second stop for a scene that is fading out
            // already, and cut it short.
            StopUnlessEnding(*scene, kUsualStop);
        }
    }
}

bool CPage::ToggleScene(CScene &scene, bool allowStart, bool allowStop) {
    // A second press ends a fade-out at once. What only switches on or off, as a held key or a fader, lets it run, and
    // gets back what is fading out.
    if (allowStart == allowStop ? IsOn(scene) : GoesOn(scene)) {
        if (allowStop) {
            StopScene(scene, StopFlag::Fade | StopFlag::Disarm);
        }
        return false;
    }
    // The scene is ending and only a stop is allowed, so a fade-out that runs is left alone and
    // one that a hand has halted begins anew.
    if (allowStop && !allowStart && IsEnding(scene)) {
        StopUnlessEnding(scene, StopFlag::Fade | StopFlag::Disarm);
    }
    return allowStart && StartScene(&scene);
}

void CPage::QueueEffect(std::unique_ptr<CEffectScene> instance) {
    queuedEffects.push_back(std::move(instance));
    GetShow()->playback.playbackStarted = true;
}

QVector<CEffectScene *> CPage::QueuedEffects() const {
    QVector<CEffectScene *> queued;
    for (const auto &instance : queuedEffects) {
        queued.append(instance.get());
    }
    return queued;
}

void CPage::StartQueuedEffects() {
    // Each instance leaves the queue before it starts, so the queue is in order whatever the start
    // does to it. Instances queued meanwhile are started as well.
    while (!queuedEffects.empty()) {
        std::unique_ptr<CEffectScene> instance = std::move(queuedEffects.front());
        queuedEffects.erase(queuedEffects.begin());
        StartInstance(std::move(instance));
    }
}

void CPage::StartInstance(std::unique_ptr<CEffectScene> instance) {
    // Taken before the ownership moves on; the object itself stays where it is, so the reference
    // holds after the move.
    CEffectScene &scene = *instance;
    CEffectPlayback &effects = GetShow()->effectPlayback;
    effects.StopConflictingEffects(scene);
    effects.AddRunningEffect(std::move(instance));
    // A split instance is stopped as soon as it runs: it plays for its fade-out only.
    if (!scene.splitInstance) {
        return;
    }
    scene.splitInstance = false;
    StopScene(scene, kUsualStop);
}

// --- Stopping

bool CPage::StopScene(CScene &scene, StopFlags flags) {
    // Without Disarm, as when a beat stops the scene, it stays armed and a later beat starts it
    // again. wasArmed is kept for a dark scene: it has no entry, yet the desk must hear that it
    // has ended.
    const bool disarms = flags.testFlag(StopFlag::Disarm), wasArmed = disarms && std::exchange(scene.beatArmed, false);
    if (disarms) {
        scene.followsTimeLine = GetShow()->playback.isTimeLineActing;
    }
    const auto ends = FindEnding(scene);
    if (ends != endingScenes.end()) {
        // An effect that has to go doesn't go on for the fixtures that were not selected.
        if (flags.testFlag(StopFlag::Remove) && scene.IsEffectScene()) {
            ends->remove = true;
        }
        // The second stop ends the fade-out at once.
        if (scene.fadeOutDelayCounter > 0 || scene.fadeOutElapsed > 0 || GetShow()->live.Holds(scene)) {
            scene.FinishFadeOut();
        }
        return true;
    }
    CPageScene *entry = FindEntry(&scene);
    if (!entry) {
        if (wasArmed) {
            GetDesk().SceneEnded(*this, scene);
        }
        return false;
    }

    // Kept in the scene, because RunEndAction reads it later. Under external control no jump
    // follows.
    scene.runEndAction = flags.testFlag(StopFlag::EndAction) && !scene.externalControl;
    if (scene.stopping && !(flags & (StopFlag::Fade | StopFlag::CustomFade))) {
        scene.FinishFadeOut();
    }
    const bool remove = flags.testFlag(StopFlag::Remove);
    // A negative fadeOutElapsed means that no fade-out has begun, so one that runs isn't started
    // over. Without any fade time the scene just goes on the ending list.
    if (!remove && !scene.stopping && !IsEdited(scene) && scene.fadeOutElapsed < 0) {
        if (flags.testFlag(StopFlag::CustomFade)) {
            if (scene.fadeOutDelay > 0 || scene.customFadeOut > 0) {
                entry->CaptureLevels();
                scene.InitFadeOutTiming(true);
            }
        } else if (flags.testFlag(StopFlag::Fade) && scene.fadeOut > 0) {
            entry->CaptureLevels();
            // Has to come before RunJump, which may call StopScene for this same scene again: only
            // the fade-out that has begun keeps that call from fading and jumping a second time.
            // The inner call then lists the scene as ending, and EndWithTick below leaves it at
            // that.
            scene.InitFadeOutTiming(false);
            if (scene.runEndAction) {
                RunJump(scene);
            }
        }
    }
    EndWithTick(scene, remove, true);
    return true;
}

void CPage::StopUnlessEnding(CScene &scene, StopFlags flags) {
    if (!IsEnding(scene)) {
        StopScene(scene, flags);
        return;
    }
    // Even a scene that is ending already would otherwise come on again with a later beat.
    scene.beatArmed = false;
    if (GetShow()->live.Holds(scene)) {
        // The new fade-out begins at the levels where the hand left the scene, so they are
        // captured before the timing is set.
        FindEntry(&scene)->CaptureLevels();
        scene.InitFadeOutTiming(false);
    }
}

void CPage::KeepPlaying(CScene &scene) {
    const auto ending = FindEnding(scene);
    if (ending == endingScenes.end() || ending->remove) {
        return;
    }
    // What StopScene has changed is taken back: the ending record, the fade-out, and the two flags
    // that a disarming stop overwrites. These are worked out anew from startedByBlock and the beat
    // mode.
    endingScenes.erase(ending);
    scene.CancelFadeOut();
    scene.followsTimeLine = scene.startedByBlock;
    scene.beatArmed = scene.beatMode == BeatMode::Toggle;
    GetDesk().SceneStarted(*this, scene);
}

void CPage::EndWithTick(CScene &scene, bool remove, bool notify) {
    // The first record stands; a later call changes neither its number nor whether the scene is
    // removed.
    if (IsEnding(scene)) {
        return;
    }
    endingScenes.push_back({&scene, remove, CPageScene::NextStart()});
    if (notify) {
        GetDesk().SceneEnding(*this, KnownScene(scene));
    }
}

void CPage::RunEndAction(CScene &scene, bool withFade) {
    if (scene.stopping && IsEnding(scene)) {
        return;  // it ends with this tick; one that a beat has switched off stays armed
    }
    // A scene that is stopping already, or that was stopped without its end action, doesn't jump
    // any more. Otherwise it holds, or jumps as its fade-out begins, or jumps without a fade.
    const bool ends = scene.stopping || !scene.runEndAction;
    if (!ends && scene.jumpMode == Jump::Hold) {
        scene.Hold();
    } else if (withFade && !scene.stopping) {
        scene.InitFadeOutTiming(false);
        if (!ends) {
            RunJump(scene);
        }
    } else if (ends || !RunJump(scene)) {
        // A jump that succeeds stops the scene itself, so this is only for a scene that has
        // nowhere to go.
        StopScene(scene, kUsualStop);
    }
}

/// Starts what follows the scene. False when nothing does.
bool CPage::RunJump(CScene &scene) {
    // A scene outside this page's list has no neighbour, and SceneBeside needs its place to count
    // from.
    if (scene.jumpMode == Jump::NextScene && scenes.IndexOf(&scene) >= 0) {
        StartNextScenes({&scene});
    } else if (scene.jumpMode == Jump::Target && scene.jumpTarget) {
        SwitchScene(&scene, scene.jumpTarget);
    } else {
        return false;
    }
    return true;
}

void CPage::SwitchScene(CScene *from, CScene *to) {
    if (!from || !to) {
        return;
    }
    // The stop comes first, so a scene that jumps to itself is taken off the ending list by
    // StartScene and plays anew.
    StopScene(*from, kUsualStop);
    StartScene(to);
}

void CPage::StartNextScenes(const QVector<CScene *> &ofScenes) {
    // For the first two of three scenes that can play, the followers are the second and the third:
    // the second is stopped and then started again.
    QVector<CScene *> following;
    for (const CScene *scene : ofScenes) {
        following.append(SceneBeside(*scene, 1, true));
    }
    // One of them may follow another, so none starts before all have stopped.
    for (CScene *scene : ofScenes) {
        StopScene(*scene, kUsualStop);
    }
    for (CScene *scene : qAsConst(following)) {
        StartScene(scene);
    }
}

void CPage::ReleaseScenes() {
    const QVector<CScene *> on = ScenesOn();
    for (CScene *scene : on) {
        // Disarm alone: no fade-out begins and no jump follows.
        StopScene(*scene, StopFlag::Disarm);
    }
}

void CPage::ReleaseOtherScenes(const CTriggerButtonData &button) {
    const QVector<CScene *> on = ScenesOn();
    for (CScene *scene : on) {
        const bool starts = std::any_of(button.scenes.begin(), button.scenes.end(),
                                        [scene](const SceneLink &link) { return link.start && link.target == scene; });
        if (!starts) {
            StopScene(*scene, StopFlag::Disarm);
        }
    }
}

// --- Commands

void CPage::RunCommand(CTriggerButtonData &button, bool on, bool skipButtons) {
    CDesk &desk = GetDesk();
    if (button.go || button.timeMarker) {
        if (!on) {
            desk.TimeLineStop();
        } else if (button.go) {
            desk.TimeLineGoTo(button.goTime);
        } else {
            desk.TimeLineGoToMarker(*button.timeMarker);
        }
    }
    for (const SceneLink &link : button.scenes) {
        if (!link.page || !link.target) {
            continue;
        }
        // Only a start link of a button that goes on starts its scene. A stop link stops it in
        // both directions, and a button that goes off stops all its linked scenes.
        if (on && link.start) {
            link.page->StartScene(link.target);
        } else {
            link.page->StopScene(*link.target, kUsualStop);
        }
    }
    if (!skipButtons && desk.state.pagesMode == PagesMode::Buttons) {
        for (const CommandLink &link : button.buttons) {
            if (link.page && link.target) {
                desk.RunButton(*link.page, *link.target, on && link.start);
            }
        }
    }
    if (button.pause) {
        desk.TimeLinePause(on);
    }
    desk.CommandRun(*this, button, on);
    desk.state.showChanges.AddPassing();
}

// --- Videos

void CPage::StartVideoEffect(CMatrixVideoEffect &video, int speed) {
    const QString file = FindMediaFile(video.file);
    if (file.isEmpty()) {
        return;
    }
    video.file = file;
    // Set before PlayFile, so that the end of a very short file isn't missed. The callback keeps
    // the page and a reference to the video, so both must exist for as long as it can be called.
    video.onFinished = [this, &video] { StopVideoEffect(video); };
    video.video.SetSpeed(GetShow()->live.SpeedOf(speed));
    video.video.PlayFile(video.file);
}

void CPage::StopVideoEffect(const CMatrixVideoEffect &video) {
    for (const auto &entry : runningEntries) {
        CScene &scene = *entry->scene;
        if (scene.Video() != &video) {
            continue;
        }
        // Under external control the video starts over instead of ending the scene, until the
        // scene is told to stop.
        if (scene.externalControl && !scene.stopping) {
            scene.Rewind();
            scene.Video()->video.Play();
            return;
        }
        // The instance of an effect scene ends with it.
        StopFlags flags = StopFlag::Disarm;
        StopScene(scene, flags.setFlag(StopFlag::Remove, scene.IsEffectScene()));
        return;
    }
}

// --- The tick

void CPage::OnBeat() {
    if (GetShow()->live.paused) {
        return;
    }
    // Keeps the second loop from starting again what this same beat has just stopped.
    std::vector<CScene *> stopped;
    // Fixed beforehand, so an entry added during the loop isn't moved on by this beat.
    const int count = runningEntries.Count();
    for (int i = 0; i < count; ++i) {
        CPageScene &entry = *runningEntries.At(i);
        CScene &scene = *entry.scene;
        const bool isPaused = scene.paused && scene.beatMode != BeatMode::PassOnBeat;  // which waits for the beat so
        // A beat doesn't move on a scene that is leaving, except a flashing one: the stop below
        // cuts short its fade-out if that still runs.
        if (isPaused || IsEdited(scene) || (scene.IsLeaving() && scene.beatMode != BeatMode::Toggle)) {
            continue;
        }
        switch (scene.beatMode) {
            case BeatMode::None:
                break;
            case BeatMode::NextStep:
                scene.NextStepOnBeat();
                break;
            case BeatMode::FadeOnBeat:
                scene.NextStepAfterFade();
                break;
            case BeatMode::PassOnBeat:
                if (scene.paused) {
                    scene.paused = false;
                    scene.Rewind();
                }
                break;
            case BeatMode::RestartOnBeat:
                scene.Rewind();
                scene.leftStep = CScene::kBlack;
                break;
            case BeatMode::Toggle:
                if (scene.beatArmed) {
                    // No Disarm, so the scene stays armed for the beats to come, and no EndAction,
                    // so it doesn't jump each time it goes dark.
                    StopScene(scene, StopFlag::Fade);
                    stopped.push_back(&scene);
                }
                break;
        }
    }
    for (const auto &scene : scenes) {
        // The dark half of the flashing: what is armed and has no entry comes on. The flags lack
        // Latch, or StartScene would take it for the press that disarms the scene.
        if (scene->beatArmed && !FindEntry(scene.get()) &&
            std::find(stopped.begin(), stopped.end(), scene.get()) == stopped.end()) {
            StartScene(scene.get(), scene->externalControl ? StartFlag::ExternalControl : StartFlags());
        }
    }
}

bool CPage::FinishTick() {
    // Waiting effects start before the page is checked for being empty. A split one, stopped at
    // its start, can end in this same tick.
    StartQueuedEffects();
    const bool changed = EndWhatIsOver();
    if (playing && runningEntries.IsEmpty()) {
        playing = false;
        GetShow()->playback.OnPageStopped();
    }
    return changed;
}

bool CPage::EndWhatIsOver() {
    bool changed = false;
    // Runs backwards, and EndNow may drop further records, hence the limit. With five records, i =
    // 5 takes the last one; if two more vanish with it, two are left and the next i is min(4, 2) =
    // 2.
    for (size_t i = endingScenes.size(); i > 0; i = std::min(i - 1, endingScenes.size())) {
        const auto next = endingScenes.begin() + int(i - 1);
        CScene &scene = *next->scene;
        const bool remove = next->remove;
        const bool isHeld = scene.customFade && scene.stopping && scene.paused;  // by a hand that may still go back
        // Removed and edited scenes don't wait for their fade-out. One held by a hand stays
        // listed, even if its fade-out is done.
        if (!remove && (isHeld || !scene.IsFadeOutDone()) && !IsEdited(scene)) {
            continue;
        }
        // The record is copied and erased first, because EndNow may change the list and delete the
        // scene.
        endingScenes.erase(next);
        EndNow(scene, remove);
        changed = true;
    }
    return changed;
}

void CPage::EndNow(CScene &scene, bool remove) {
    CShow &show = *GetShow();
    if (scene.IsEffectScene()) {
        // It may go on with some of its fixtures, or be gone afterwards.
        CEffectScene &effect = static_cast<CEffectScene &>(scene);
        if (remove) {
            show.effectPlayback.StopSameEffectInstances(effect);
        } else {
            show.effectPlayback.StopConflictingEffects(effect);
        }
        return;
    }
    if (CPageScene *entry = FindEntry(&scene)) {
        scene.StopVideo();
        RemoveEntry(*entry);
        show.sceneSound.End(scene);
        GetDesk().SceneEnded(*this, scene);
    }
    // Comes last, since the scene may be deleted here. While the scenes are locked it ends but
    // stays on its page.
    if (remove && !show.AreScenesLocked()) {
        show.pages.ForgetScene(scene, this, false);
    }
}

// The entry should come from AddEntry, which prepares the mixer for the number of scene levels.
void CPage::AdvanceScene(CPageScene &entry, int elapsedMs) {
    mixer->AdvanceScene(entry, elapsedMs);
}

void CPage::ExportScene(CPageScene &entry, int elapsedMs, Layer &out) {
    mixer->ExportScene(entry, elapsedMs, out);
}
