#include "tarvik/model/scenes/scene_mixer.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/scene_merge.h"
#include "tarvik/model/scenes/scene_speed.h"
#include "tarvik/model/settings/options_store.h"

namespace {

/// Fades run this much ahead, so that they have arrived when their time is up.
constexpr int kLeadMs = 40;

int ScaleTime(int ms, int speed) {
    return int(ScaleFinely(ms, speed) / 100);
}

float FadePart(int elapsed, int lead, int duration) {
    return duration <= 0 ? 1 : float(std::min((double(elapsed) + lead) / duration, 1.0));
}

bool IsStepOver(const CScene &scene) {
    return scene.timeInStep >= scene.currentStep->Duration();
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
        }
        return;
    }

    Layer &out = GetShow()->layers.sceneLevels;
    const float part = FadePart(scene.fadeInElapsed, kLeadMs, scene.fadeInInUse);
    entry.seen = part;
    if (scene.customFade && scene.dynamicFadeIn) {
        PlayDynamic(entry, elapsedMs, part);
    } else {
        RenderAndMerge(scene, part, scene.customFade ? out : entry.from, out);
    }
    if (live->Holds(scene)) {
        return;
    }
    scene.fadeInElapsed += elapsedMs;
    if (scene.fadeInElapsed < scene.fadeInInUse) {
        return;
    }
    entry.CaptureLevels();
    scene.fadingIn = false;
    scene.loopCounter = 0;
}

void CSceneMixer::FadeOut(CPageScene &entry, int elapsedMs) {
    CScene &scene = *entry.scene;
    if (scene.customFade && scene.fadeOutDelayCounter < scene.fadeOutDelay) {
        Play(entry, elapsedMs, GetShow()->layers.sceneLevels, true);
        if (live->Holds(scene)) {
            return;
        }
        scene.fadeOutDelayCounter += elapsedMs;
        if (scene.fadeOutDelayCounter >= scene.fadeOutDelay) {
            entry.CaptureLevels();
        }
        return;
    }

    Layer &out = GetShow()->layers.sceneLevels;
    const float part = FadePart(scene.fadeOutElapsed, kLeadMs, scene.fadeOutInUse);
    entry.seen = 1 - part;
    if (scene.customFade && scene.dynamicFadeOut) {
        PlayDynamic(entry, elapsedMs, std::max(0.0f, 1 - part));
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

/// The steps go on by themselves, and `part` says how much of them is seen.
void CSceneMixer::PlayDynamic(CPageScene &entry, int elapsedMs, float part) {
    const CStepRenderer &step = *entry.scene->currentStep;
    Layer &out = GetShow()->layers.sceneLevels;
    ClearFor(*entry.scene, played);
    Play(entry, elapsedMs, played, true);
    CSceneMerge(*entry.scene, part, out, played, out).Merge(step);
}

// --- The steps

void CSceneMixer::Play(CPageScene &entry, int elapsedMs, Layer &out, bool ignorePause) {
    RenderScene(entry, out);
    CScene &scene = *entry.scene;
    if (!scene.IsTimeRunning() || (!ignorePause && live->Holds(scene))) {
        return;
    }
    MoveOn(scene, elapsedMs);
    // Only the fade took time: the next step comes with the next beat, however short this one is.
    if (scene.beatMode == BeatMode::FadeOnBeat) {
        return;
    }
    if (scene.displayTime < scene.loopLength) {
        if (IsStepOver(scene)) {
            entry.SetLevels(out);
            scene.SeekToTime();
        }
        return;
    }

    // The pass is over.
    entry.SetLevels(out);
    if (scene.beatMode == BeatMode::PassOnBeat) {
        scene.paused = !scene.stopping;
        return;
    }
    // A fast scene gains a fixed time in each tick, which may be longer than its pass.
    const int lateMs = SpeedOf(scene) > kNormalSceneSpeed ? 0 : scene.currentTime - scene.loopLength;
    const bool countsPasses = !scene.externalControl && !(scene.stopping && scene.customFade);
    if (scene.loops > 0 && countsPasses) {
        scene.displayTime = scene.currentTime = 0;
        ++scene.loopCounter;
        if (scene.loopCounter >= scene.loops || scene.loopLength == 0) {
            page.RunEndAction(scene, scene.fadeOut > 0 && scene.fadeOutElapsed < 0);
            return;
        }
    }
    scene.StartNextPass(lateMs);
}

/// A scene that is being edited repeats its steps until it is stopped, and is seen only when the user wants it.
void CSceneMixer::PlayEdited(CPageScene &entry, int elapsedMs, Layer &out) {
    const COptionsStore *options = GetOptions();
    const bool seen = !options || options->dmxEditOutput;
    if (seen) {
        RenderScene(entry, out);
    }
    if (!live->Holds(*entry.scene)) {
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

/// Lets time pass, with the first step behind the last one. The next step fades from `shown`, if anything was.
void CSceneMixer::RepeatSteps(CPageScene &entry, int elapsedMs, const Layer *shown) {
    CScene &scene = *entry.scene;
    MoveOn(scene, elapsedMs);
    const bool passOver = scene.displayTime >= scene.loopLength;
    if (!passOver && !IsStepOver(scene)) {
        return;
    }
    if (shown) {
        entry.SetLevels(*shown);
    }
    if (passOver) {
        scene.Rewind();
    } else {
        scene.SeekToTime();
    }
}

void CSceneMixer::RefreshSceneLevels(CPageScene &entry) {
    const CScene &scene = *entry.scene;
    if (!scene.currentStep || scene.timeInStep >= scene.currentStep->fade) {
        return;
    }
    const int index = scene.steps.IndexOf(scene.currentStep);
    ClearFor(scene, target);
    scene.steps.At(index > 0 ? index - 1 : scene.steps.Count() - 1)->Render(target, true, GetShow()->live.phasing);
    entry.SetLevels(target);
}

int CSceneMixer::SpeedOf(const CScene &scene) const {
    return live ? live->SpeedOf(scene.speed) : scene.speed;
}

void CSceneMixer::MoveOn(CScene &scene, int elapsedMs) {
    const qint64 hundredths = scene.spareHundredths + ScaleFinely(elapsedMs, SpeedOf(scene));
    scene.currentTime += int(hundredths / 100);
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
    if (!scene.Video() && std::max(kLeadMs, scene.timeInStep) < scene.currentStep->fade) {
        RenderAndMerge(scene, FadePart(scene.timeInStep, ScaleTime(kLeadMs, SpeedOf(scene)), scene.currentStep->fade),
                       entry.from, out);
    } else {
        RenderStep(scene, out);
    }
}

void CSceneMixer::RenderAndMerge(const CScene &scene, float part, const Layer &from, Layer &out) {
    ClearFor(scene, target);
    RenderStep(scene, target);
    CSceneMerge(scene, part, from, target, out).Merge(*scene.currentStep);
}
