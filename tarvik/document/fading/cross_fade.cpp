/*
 * Runs one change from playing scenes to others, by time or by hand. Start stops and starts the
 * checked scenes and keeps the one with the longest fade as reference; the run lasts while that
 * pointer is set. Tick watches the reference and closes the run when its fade is over, while
 * MoveTo writes positions straight into the scenes. Finish clears the state of the run but leaves
 * the lists of scenes, which TakeBack still needs after it.
 */
#include "tarvik/document/fading/cross_fade.h"

#include <algorithm>
#include <functional>

#include "tarvik/document/fading/fade_side.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"

namespace {

/// For scenes without times: finer than a level.
constexpr int kHandMs = 1000;

bool Plays(const CScene &scene) {
    return GetShow()->playback.IsScenePlaying(&scene);
}

// Without customFade a scene fades for a reason of its own, and the calls below leave it alone.
bool Fades(const CScene &scene, const FadeSide &side) {
    return scene.customFade && scene.*side.fading && Plays(scene);
}

CPageScene *EntryOf(const CScene &scene) {
    return GetShow()->pages.PageOf(scene)->FindEntry(&scene);
}

// Splits one time into the delay and the fade behind it. With a delay of 200 and a fade of 1000,
// ms 700 gives 200 and 500; ms 1200 gives 200 and 999.
void MoveFade(CScene &scene, const FadeSide &side, int ms) {
    if (!Fades(scene, side)) {
        return;
    }
    const int delay = scene.*side.delay;
    // Levels are captured only by a move that crosses the end of the delay. Going back into the
    // delay and out again captures them anew.
    if (scene.*side.elapsedDelay < delay && ms >= delay) {
        EntryOf(scene)->CaptureLevels();
    }
    scene.*side.elapsedDelay = std::min(ms, delay);
    // At its end it would be over, and the hand may still go back.
    scene.*side.elapsed = std::clamp(ms - delay, 0, std::max(scene.*side.timeInUse - 1, 0));
    // During its delay an outgoing scene still plays, so its position has to follow the hand as
    // well.
    if (&side == &kFadeOut && ms < delay && !scene.dynamicFadeOut && !scene.wasPaused) {
        scene.SetPosition(ms);
    }
}

}  // namespace

bool CCrossFade::Start() {
    if (IsFading()) {
        return true;
    }
    outgoing.clear();
    incoming.clear();
    startedByOthers.clear();
    StartFadeOuts();
    StartFadeIns();
    // Noted before the length is checked: even when nothing takes time, Tick must later clear
    // customFade on these scenes.
    marked += outgoing + incoming;
    if (reference && held) {
        TakeInHand();
    }
    // Reached with zero when no scene took part, or when none has a time and no hand is on the
    // slider.
    if (Length() <= 0) {
        reference = nullptr;
        return false;
    }
    FreezeScenes(held);
    GetDesk().ViewsOutdated(View::PageButtons);
    return true;
}

/// Scenes without times take part too, since the hand may go back. If none has any, its way is the way of the light.
void CCrossFade::TakeInHand() {
    // Must be read before the loops, while Length still gives the time of the reference. If that
    // is 0, each scene gets 1000 ms; otherwise scenes without times get 0 and only follow along.
    isByHand = Length() <= 0;
    const int ms = isByHand ? kHandMs : 0;
    for (CScene *scene : qAsConst(outgoing)) {
        if (kFadeOut.Length(*scene) <= 0) {
            EntryOf(*scene)->CaptureLevels();
            scene->InitFadeOutTiming(true);
            scene->fadingOut = true;
            scene->fadeOutInUse = ms;
        }
    }
    for (CScene *scene : qAsConst(incoming)) {
        if (kFadeIn.Length(*scene) <= 0) {
            scene->fadingIn = true;
            scene->fadeInInUse = ms;
        }
    }
}

void CCrossFade::StartFadeOuts() {
    const StopFlags stop = StopFlag::CustomFade | StopFlag::EndAction | StopFlag::Fade | StopFlag::Disarm;
    for (const auto &[page, scene] : kFadeOut.Checked()) {
        if (scene == GetShow()->Content().editScene) {
            continue;
        }
        // Asked before the stop below, which may change what these conditions read.
        const bool isLit = page->FindEntry(scene) && !scene->stopping && !page->IsEnding(*scene);
        page->StopUnlessEnding(*scene, stop);
        if (isLit) {  // else it goes on fading by itself
            outgoing.append(scene);
            Consider(*scene, kFadeOut);
        }
    }
}

void CCrossFade::StartFadeIns() {
    for (const auto &[page, scene] : kFadeIn.Checked()) {
        if (scene != GetShow()->Content().editScene && !page->GoesOn(*scene) &&
            page->StartScene(scene, StartFlag::CustomFade | StartFlag::Latch)) {
            incoming.append(scene);
            Consider(*scene, kFadeIn);
        }
    }
}

/// Of equal ones the first stays the reference.
void CCrossFade::Consider(CScene &scene, const FadeSide &side) {
    // A fade-out of 3000 ms stays the reference against a fade-in of 3000, but gives way to one of
    // 3001. Fade-outs are considered first, so they win a tie.
    if (!reference || side.Length(scene) > referenceSide->Length(*reference)) {
        reference = &scene;
        referenceSide = &side;
    }
}

void CCrossFade::Tick() {
    if (IsFading() && !paused && !held) {
        // Only updated while time runs freely. The check for an empty list is needed because
        // none_of is true for no scenes, and a fade without old scenes can still be taken back.
        isOldGone = !outgoing.isEmpty() &&
                    std::none_of(outgoing.begin(), outgoing.end(), [](auto *scene) { return Plays(*scene); });
    }
    // The times can become 0 during the fade. Then there is nothing left to wait for, and the
    // result is set at once.
    if (reference && Length() <= 0) {
        End();
    } else if (reference && !Fades(*reference, *referenceSide)) {
        Finish();
    }

    // Buttons show the times of a cross-fade for as long as their scene takes part.
    const auto over = std::partition(marked.begin(), marked.end(), std::mem_fn(&CScene::IsFadingInOrOut));
    // A marked scene keeps customFade until its own fade ends, which may be long after the run
    // itself is over.
    if (over != marked.end()) {
        std::for_each(over, marked.end(), [](CScene *scene) { scene->customFade = false; });
        marked.erase(over, marked.end());
        GetDesk().ViewsOutdated(View::PageButtons);
    }
}

void CCrossFade::SceneStarted(CScene &scene) {
    // Without customFade the start did not come from this fade. It matters only while the scenes
    // are frozen, as FreezeScenes and TakeBack must then pass over the scene.
    const bool takesPart = (outgoing + incoming).contains(&scene) && !scene.customFade && !scene.beatArmed;
    if (takesPart && (paused || held)) {
        startedByOthers.append(&scene);
        // An old scene that plays again is one to go back to.
        isOldGone &= !outgoing.contains(&scene);
    }
}

void CCrossFade::SceneGone(const CScene &scene) {
    for (QVector<CScene *> *scenes : {&outgoing, &incoming, &startedByOthers, &marked}) {
        // The scene leaves every list first, because Finish may go through them to lift the
        // freeze.
        scenes->removeAll(const_cast<CScene *>(&scene));
    }
    if (reference == &scene) {
        Finish();
    }
}

int CCrossFade::Length() const {
    return isByHand ? kHandMs : reference ? referenceSide->Length(*reference) : 0;
}

int CCrossFade::Elapsed() const {
    return reference ? reference->*referenceSide->elapsedDelay + reference->*referenceSide->elapsed : 0;
}

int CCrossFade::Percent() const {
    const int length = Length();
    // Multiplied in 64 bits: from about six hours on, milliseconds times 100 no longer fit an int.
    // 1500 of 6000 ms gives 25.
    return length > 0 ? int(std::clamp<qint64>(Elapsed() * qint64(100) / length, 0, 100)) : 0;
}

void CCrossFade::SetPaused(bool on) {
    if (IsFading()) {
        paused = on;
        FreezeScenes(paused || held);
    }
}

void CCrossFade::SetHeld(bool on) {
    // Kept even when nothing fades, so that a later Start knows of the hand.
    held = on;
    // Letting go of a fade without times turns the hold into a pause, so the light stays there. A
    // timed fade goes on unless it was paused before.
    SetPaused(paused || (!held && isByHand));
}

void CCrossFade::FreezeScenes(bool on) {
    for (CScene *scene : outgoing + incoming) {
        const bool wasReleased = scene->stopping && !scene->customFade;
        // Assigns both ways, so false also lifts a pause. Left running are scenes that no longer
        // play, those released outside this fade and those started by others.
        scene->paused = on && Plays(*scene) && !wasReleased && !startedByOthers.contains(scene);
    }
}

int CCrossFade::MoveTo(int percent) {
    if (!IsFading()) {
        return 0;
    }
    // 25 percent of 8000 ms is 2000. All scenes get this same time, so shorter fades reach their
    // end earlier.
    const int ms = int(qint64(std::max(percent, 0)) * Length() / 100);
    for (CScene *scene : qAsConst(outgoing)) {
        MoveFade(*scene, kFadeOut, ms);
    }
    for (CScene *scene : qAsConst(incoming)) {
        MoveFade(*scene, kFadeIn, ms);
    }
    return ms;
}

void CCrossFade::MoveToEnd() {
    if (isByHand) {
        return End();
    }
    SetPaused(false);
    CompleteFadeOuts();
    // From here TakeBack does nothing, as the old scenes have been completed.
    isDecided = IsFading();
}

void CCrossFade::TakeBack() {
    if (!IsFading() || isDecided) {
        return;
    }
    if (isOldGone) {
        SetPaused(false);
        return;
    }
    // Lifts the freeze and ends the run before the scenes are turned round; the loops below rely
    // on the lists it leaves in place.
    Finish();
    for (CScene *scene : qAsConst(outgoing)) {
        if (Fades(*scene, kFadeOut)) {
            GetShow()->pages.PageOf(*scene)->KeepPlaying(*scene);
        }
    }
    for (CScene *scene : qAsConst(incoming)) {
        // Scenes led by the time line or started by someone else during the hold are not this
        // fade's to stop.
        const bool isOthers = scene->followsTimeLine || startedByOthers.contains(scene);
        if (!isOthers && GetShow()->pages.PageOf(*scene)->GoesOn(*scene)) {
            GetShow()->pages.PageOf(*scene)->StopScene(*scene, StopFlag::Disarm);
        }
    }
}

void CCrossFade::CompleteFadeOuts() {
    for (CScene *scene : qAsConst(outgoing)) {
        if (Fades(*scene, kFadeOut)) {
            scene->FinishFadeOut();
        }
    }
}

void CCrossFade::End() {
    if (!IsFading()) {
        return;
    }
    CompleteFadeOuts();
    for (CScene *scene : qAsConst(incoming)) {
        if (Fades(*scene, kFadeIn)) {
            scene->fadeInDelayCounter = scene->fadeInDelay;
            // The full length, where MoveFade stops one short of it: this fade is meant to be
            // over.
            scene->fadeInElapsed = scene->fadeInInUse;
        }
    }
    Finish();
}

void CCrossFade::Stop() {
    if (!IsFading()) {
        return;
    }
    CompleteFadeOuts();
    for (CScene *scene : qAsConst(incoming)) {
        GetShow()->pages.PageOf(*scene)->StopScene(*scene, StopFlag::Disarm);
    }
    Finish();
}

void CCrossFade::Forget() {
    // Comes first, since it needs the lists to unfreeze the scenes.
    Finish();
    outgoing.clear();
    incoming.clear();
    startedByOthers.clear();
    marked.clear();
}

void CCrossFade::Finish() {
    if (reference && (paused || held)) {
        FreezeScenes(false);
    }
    paused = false;
    reference = nullptr;
    // The hold is not cleared with these, because the hand may still be on the slider.
    isByHand = isDecided = isOldGone = false;
}
