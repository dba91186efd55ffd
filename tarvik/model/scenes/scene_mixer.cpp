#include "tarvik/model/scenes/scene_mixer.h"

#include <algorithm>

#include "common/effects/play_speed.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/scene_merge.h"
#include "tarvik/model/settings/options_store.h"

namespace {

/// A frame shows the light of its own moment. Whatever ran ahead or late would stand still or jump where a fade follows
/// another.
float FadePart(int elapsed, int duration) {
    return duration <= 0 ? 1 : float(std::min(double(elapsed) / duration, 1.0));
}

/// Calls use(universe) for those that the scene can write to; twice for some.
template <class Use>
void ForEachUniverse(const CScene &scene, const Layer &layer, Use use) {
    for (const ChannelMarks *marks : {&scene.active, &scene.forced}) {
        for (const int universe : marks->Universes()) {
            if (size_t(universe) < layer.size()) {
                use(size_t(universe));
            }
        }
    }
}

void ClearFor(const CScene &scene, Layer &layer) {
    ForEachUniverse(scene, layer, [&layer](size_t universe) { layer[universe].fill(0); });
}

}  // namespace

void CSceneMixer::Prepare(size_t universeCount) {
    target.resize(universeCount);
    played.resize(universeCount);
}

void CSceneMixer::AdvanceScene(CPageScene &entry, int elapsedMs) {
    CScene &scene = *entry.scene;
    if (!scene.currentStep) {
        page.StopScene(scene, StopFlag::EndAction | StopFlag::Fade | StopFlag::Disarm);
        return;
    }
    CShow &show = *GetShow();
    live = &show.live;
    entry.seen = 1;
    entry.fadesIn = false;
    Layer &out = show.layers.sceneLevels;
    if (show.Content().editScene == &scene) {
        PlayEdited(entry, elapsedMs, out);
    } else if (show.Content().recordScene.get() == &scene || !scene.IsFadingInOrOut()) {
        Play(entry, elapsedMs, out, false);
    } else if (scene.fadingIn) {
        FadeIn(entry, elapsedMs);
    } else {
        FadeOut(entry, elapsedMs);
    }
}

// --- The way in and out

void CSceneMixer::FadeIn(CPageScene &entry, int elapsedMs) {
    CScene &scene = *entry.scene;
    if (scene.customFade && scene.fadeInDelayCounter < scene.fadeInDelay) {
        entry.seen = 0;
        if (live->Holds(scene)) {
            return;
        }
        scene.fadeInDelayCounter += elapsedMs;
        if (scene.fadeInDelayCounter >= scene.fadeInDelay) {
            entry.CaptureLevels();
            scene.fadeInElapsed = scene.fadeInDelayCounter - scene.fadeInDelay;
        }
        return;
    }

    Layer &out = GetShow()->layers.sceneLevels;
    const float part = FadePart(scene.fadeInElapsed, scene.fadeInInUse);
    const bool isDynamic = scene.customFade && scene.dynamicFadeIn;
    entry.seen = part;
    entry.fadesIn = true;
    if (isDynamic) {
        PlayDynamic(entry, elapsedMs, part, entry.from);
    } else {
        RenderAndMerge(scene, part, entry.from, out);
    }
    if (live->Holds(scene)) {
        return;
    }
    scene.fadeInElapsed += elapsedMs;
    if (scene.fadeInElapsed < scene.fadeInInUse) {
        return;
    }
    scene.fadingIn = false;
    scene.loopCounter = scene.currentTime < scene.loopLength ? qint16(0) : scene.loopCounter;
    if (!isDynamic) {
        PassTime(entry, scene.fadeInElapsed - scene.fadeInInUse, out, false);
    }
}

void CSceneMixer::FadeOut(CPageScene &entry, int elapsedMs) {
    CScene &scene = *entry.scene;
    if (scene.customFade && scene.fadeOutDelayCounter < scene.fadeOutDelay) {
        if (scene.wasPaused) {  // it stands until it fades
            RenderScene(entry, GetShow()->layers.sceneLevels);
        } else {
            Play(entry, elapsedMs, GetShow()->layers.sceneLevels, true);
        }
        if (live->Holds(scene)) {
            return;
        }
        scene.fadeOutDelayCounter += elapsedMs;
        if (scene.fadeOutDelayCounter >= scene.fadeOutDelay) {
            entry.CaptureLevels();
            scene.fadeOutElapsed = scene.fadeOutDelayCounter - scene.fadeOutDelay;
        }
        return;
    }

    Layer &out = GetShow()->layers.sceneLevels;
    const float part = FadePart(scene.fadeOutElapsed, scene.fadeOutInUse);
    entry.seen = 1 - part;
    if (scene.customFade && scene.dynamicFadeOut) {
        PlayDynamic(entry, elapsedMs, 1 - part, out);
    } else {
        // Towards what the scenes before it leave there.
        ForEachUniverse(scene, out, [this, &out](size_t universe) { target[universe] = out[universe]; });
        CSceneMerge(scene, part, entry.from, target, out).Merge(*scene.currentStep);
    }
    if (live->Holds(scene)) {
        return;
    }
    scene.fadeOutElapsed += elapsedMs;
    if (scene.fadeOutElapsed >= scene.fadeOutInUse) {
        page.RunEndAction(scene, false);
    }
}

/// The steps go on by themselves, and `part` says how much of them is seen over the levels `from`.
void CSceneMixer::PlayDynamic(CPageScene &entry, int elapsedMs, float part, const Layer &from) {
    const CScene &scene = *entry.scene;
    ClearFor(scene, played);
    RenderScene(entry, played);
    CSceneMerge(scene, part, from, played, GetShow()->layers.sceneLevels).Merge(*scene.currentStep);
    PassTime(entry, elapsedMs, played, true);  // a scene that follows itself has another entry afterwards
}

// --- The steps

void CSceneMixer::Play(CPageScene &entry, int elapsedMs, Layer &out, bool ignorePause) {
    RenderScene(entry, out);
    PassTime(entry, elapsedMs, out, ignorePause);
}

void CSceneMixer::PassTime(CPageScene &entry, int elapsedMs, const Layer &shown, bool ignorePause) {
    CScene &scene = *entry.scene;
    if (!scene.IsTimeRunning() || (!ignorePause && live->Holds(scene))) {
        return;
    }
    MoveOn(scene, elapsedMs);
    // Only the fade took time: the next step comes with the next beat, however short this one is.
    if (scene.beatMode == BeatMode::FadeOnBeat) {
        return;
    }
    scene.SeekToTime();
    KeepCutStep(entry, &shown);
    if (scene.currentTime < scene.loopLength) {
        return;
    }

    // The pass is over.
    if (scene.beatMode == BeatMode::PassOnBeat) {
        scene.paused = !scene.stopping;
        return;
    }
    if (scene.fadingIn && scene.HoldsAtEnd() && scene.loopCounter + 1 >= scene.loops) {
        return;  // it stands there, and holds when it is all in
    }
    const int lateMs = scene.currentTime - scene.loopLength;
    const bool countsPasses = !scene.externalControl && !(scene.stopping && scene.customFade);
    if (scene.loops > 0 && countsPasses) {
        scene.displayTime = scene.currentTime = 0;
        ++scene.loopCounter;
        if (scene.loopCounter >= scene.loops || scene.loopLength == 0) {
            entry.SetLevels(shown);
            page.RunEndAction(scene, scene.fadeOut > 0 && scene.fadeOutElapsed < 0);
            return;
        }
    }
    scene.StartNextPass(lateMs);
    KeepCutStep(entry, &shown);
}

/// A scene that is being edited repeats its steps until it is stopped, and is seen only when the user wants it.
void CSceneMixer::PlayEdited(CPageScene &entry, int elapsedMs, Layer &out) {
    const COptionsStore *options = GetOptions();
    const bool seen = !options || options->dmxEditOutput;
    if (seen) {
        RenderScene(entry, out);
    }
    if (!live->paused && !entry.scene->paused) {  // it has no fades that a pause would let pass
        RepeatSteps(entry, elapsedMs, seen ? &out : nullptr);
    }
}

void CSceneMixer::ExportScene(CPageScene &entry, int elapsedMs, Layer &out) {
    if (!entry.scene->currentStep) {
        return;
    }
    Prepare(out.size());
    RenderScene(entry, out);
    RepeatSteps(entry, elapsedMs, &out);
}

/// Lets time pass, with the first step behind the last one. `shown`: what was seen of the scene, if anything was.
void CSceneMixer::RepeatSteps(CPageScene &entry, int elapsedMs, const Layer *shown) {
    CScene &scene = *entry.scene;
    MoveOn(scene, elapsedMs);
    scene.SeekToTime();
    if (scene.currentTime >= scene.loopLength) {
        scene.StartNextPass(scene.currentTime - scene.loopLength);
    }
    KeepCutStep(entry, shown);
}

/// A step that was cut short has no levels of its own to leave: the next one fades from the light that it had reached.
void CSceneMixer::KeepCutStep(CPageScene &entry, const Layer *shown) {
    CScene &scene = *entry.scene;
    if (shown && scene.isStepNew && scene.leftStep == CScene::kShown) {
        entry.SetStepLevels(*shown);
        scene.isStepNew = false;
    }
}

/// What the fade of the current step leaves, with the settings that the scene has now.
void CSceneMixer::TakeLeftStep(CPageScene &entry) {
    CScene &scene = *entry.scene;
    scene.isStepNew = false;
    if (scene.leftStep == CScene::kShown) {
        return;
    }
    ClearFor(scene, target);
    if (const CStepRenderer *left = scene.steps.At(scene.leftStep)) {
        left->Render(target, true, live ? live->phasing : 0);
    }
    entry.SetStepLevels(target);
}

int CSceneMixer::SpeedOf(const CScene &scene) const {
    return live ? live->SpeedOf(scene.speed) : scene.speed;
}

void CSceneMixer::MoveOn(CScene &scene, int elapsedMs) {
    const int speed = SpeedOf(scene);
    const qint64 hundredths = scene.spareHundredths + ScaleFinely(elapsedMs, speed);
    const int ms = int(hundredths / 100);
    // A whole pass at once would end where it began each time, and a short scene would stand still.
    const bool isTooFast = speed > kNormalPlaySpeed && ms >= scene.loopLength;
    scene.currentTime += isTooFast ? scene.loopLength / 2 : ms;
    scene.spareHundredths = int(hundredths % 100);
    scene.UpdateStepTime();
}

// --- Levels

/// The current step, or the present picture of a video.
void CSceneMixer::RenderStep(const CScene &scene, Layer &out) {
    const int phasing = live ? live->phasing : 0;
    if (CMatrixVideoEffect *video = scene.Video()) {
        scene.currentStep->RenderMatrix(out, *video, true, phasing);
    } else {
        scene.currentStep->Render(out, true, phasing);
    }
}

void CSceneMixer::RenderScene(CPageScene &entry, Layer &out) {
    const CScene &scene = *entry.scene;
    if (scene.Video() || scene.timeInStep >= scene.currentStep->fade) {
        RenderStep(scene, out);
        return;
    }
    if (scene.isStepNew) {
        TakeLeftStep(entry);
    }
    RenderAndMerge(scene, FadePart(scene.timeInStep, scene.currentStep->fade), entry.stepFrom, out);
}

void CSceneMixer::RenderAndMerge(const CScene &scene, float part, const Layer &from, Layer &out) {
    ClearFor(scene, target);
    RenderStep(scene, target);
    CSceneMerge(scene, part, from, target, out).Merge(*scene.currentStep);
}
