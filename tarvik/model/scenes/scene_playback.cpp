#include "tarvik/model/scenes/scene_playback.h"

#include <QtCore/QTime>
#include <algorithm>

#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/scenes/scene_speed.h"

namespace {

constexpr int kDisplayMs = 40;
constexpr int kLongestMs = 1 << 30;  // twelve days

}  // namespace

void CScenePlayback::ComputeDuration() {
    firstPassLength = loopLength = 0;
    if (steps.IsEmpty()) {
        return;
    }
    const CStepRenderer &first = *steps.At(0);
    const int firstRun = RunLength(first);
    firstPassLength = firstRun ? firstRun : first.wait;
    if (Video()) {
        loopLength = firstPassLength + first.fade;
        return;
    }
    for (int i = firstRun ? NextVisibleStep(0) : 1; i < steps.Count();) {
        const CStepRenderer &step = *steps.At(i);
        const int run = RunLength(step);
        firstPassLength += run ? run : step.Duration();
        i = run ? NextVisibleStep(i) : i + 1;
    }
    loopLength = firstPassLength + (firstRun ? 0 : first.fade);
}

bool CScenePlayback::Start(int index, int position, StartFlags flags) {
    if (steps.IsEmpty() || loopLength == 0) {
        return false;
    }
    GoToStep(index, position);
    loopCounter = 0;
    spareHundredths = 0;
    fadeOutElapsed = -1;
    fadeOutInUse = 0;
    externalControl = flags.testFlag(StartFlag::ExternalControl);
    paused = passesPause = false;
    runEndAction = true;
    runEffect = nullptr;
    InitStepTiming(flags.testFlag(StartFlag::CustomFade));
    return true;
}

// --- Moving through the steps

void CScenePlayback::EnterStep(int index, int start) {
    stepIndex = index;
    currentStep = steps.At(index);
    stepStart = start;
    stepEnd = start + currentStep->Duration();
}

int CScenePlayback::StepFadeEnd(int index) const {
    int time = steps.At(index)->fade;
    for (int i = 0; i < index;) {
        const CStepRenderer &step = *steps.At(i);
        const int run = RunLength(step);
        time += run ? run : step.Duration();
        i = run ? NextVisibleStep(i) : i + 1;
    }
    return time;
}

void CScenePlayback::GoToStep(int index, int position) {
    if (steps.IsEmpty()) {
        return;
    }
    if (!steps.IsValid(index)) {
        EnterStep(0, 0);
        anchorTime = 0;
        displayTime = currentTime = timeInStep = currentStep->fade;
        return;
    }
    EnterStep(index, StepFadeEnd(index) - steps.At(index)->fade);
    const bool within = position > 0 && position < currentStep->Duration();
    timeInStep = within ? position : currentStep->fade;
    displayTime = currentTime = anchorTime = stepStart + timeInStep;
}

void CScenePlayback::UpdateStepTime() {
    timeInStep = currentTime - stepStart;
    displayTime = currentTime / kDisplayMs * kDisplayMs;
}

void CScenePlayback::SeekToTime() {
    if (!currentStep) {
        return;
    }
    if (RunLength(*currentStep)) {
        SeekInEffectRun();
        return;
    }
    while (stepEnd < currentTime && stepIndex < steps.Count() - 1) {
        EnterStep(stepIndex + 1, stepEnd);
    }
    timeInStep = currentTime - stepStart;
}

void CScenePlayback::SeekInEffectRun() {
    if (steps.At(stepIndex) != currentStep) {
        // Steps were added or removed while the scene plays in its editor.
        stepIndex = std::max(steps.IndexOf(currentStep), 0);
        runEffect = nullptr;
    }
    const CEffect *effect = currentStep->effect;
    if (runEffect != effect) {
        runEffect = effect;
        runStartIndex = stepIndex;
        runStartTime = currentTime;
    }
    if (currentTime - runStartTime >= RunLength(*currentStep)) {
        runEffect = nullptr;
        GoToStep(NextVisibleStep(stepIndex), 0);
        return;
    }
    while (stepEnd < currentTime) {
        const CStepRenderer *next = steps.At(stepIndex + 1);
        EnterStep(next && next->effect == effect ? stepIndex + 1 : runStartIndex, stepEnd);
        // Steps without any duration must not be repeated for ever.
        stepEnd = std::max(stepEnd, stepStart + 1);
    }
    timeInStep = currentTime - stepStart;
}

void CScenePlayback::SetPosition(int position) {
    if (loopLength == 0 || steps.IsEmpty()) {
        return;
    }
    currentTime = (position + anchorTime) % loopLength;
    displayTime = currentTime / kDisplayMs * kDisplayMs;
    runEffect = nullptr;
    EnterStep(0, 0);
    SeekToTime();
}

void CScenePlayback::Skip(int ms, int playSpeed) {
    if (stopping) {
        fadeOutElapsed += ms;
        return;
    }
    if (fadingIn) {
        fadeInElapsed += ms;
        if (fadeInElapsed < fadeInInUse) {
            return;
        }
        fadingIn = false;
        ms = fadeInElapsed - fadeInInUse;
    }
    if (beatMode != BeatMode::None) {
        return;
    }
    SetPosition(currentTime - anchorTime + int(ScaleFinely(ms, playSpeed) / 100));
    if (CMatrixVideoEffect *video = Video()) {
        video->video.Seek(currentTime);
    }
}

void CScenePlayback::Rewind() {
    if (steps.IsEmpty()) {
        return;
    }
    EnterStep(0, 0);
    displayTime = currentTime = timeInStep = 0;
    runEffect = nullptr;
    if (CMatrixVideoEffect *video = Video()) {
        video->video.Seek(0);
    }
}

void CScenePlayback::StartNextPass(int lateMs) {
    Rewind();
    if (lateMs > 0 && loopLength > 0) {
        currentTime = lateMs % loopLength;
        UpdateStepTime();
    }
}

void CScenePlayback::StopVideo() {
    fadingIn = fadingOut = false;
    if (CMatrixVideoEffect *video = Video()) {
        video->video.StopAndClose();
    }
}

void CScenePlayback::Hold() {
    paused = true;
    // Whoever ends all pauses finds it behind its end, where it holds again.
    currentTime = loopLength + kDisplayMs;
    UpdateStepTime();
}

bool CScenePlayback::IsTimeRunning() const {
    if (beatMode == BeatMode::FadeOnBeat) {
        return currentStep && timeInStep < currentStep->fade;
    }
    return beatMode != BeatMode::NextStep;
}

void CScenePlayback::NextStepOnBeat() {
    if (!steps.IsEmpty()) {
        GoToStep((stepIndex + 1) % steps.Count(), 0);
    }
}

bool CScenePlayback::NextStepAfterFade() {
    if (!currentStep || steps.IsEmpty() || timeInStep < currentStep->fade) {
        return false;
    }
    const int next = (stepIndex + 1) % steps.Count();
    EnterStep(next, StepFadeEnd(next) - steps.At(next)->fade);
    displayTime = currentTime = anchorTime = stepStart;
    timeInStep = 0;
    return true;
}

// --- Fades of the scene

void CScenePlayback::InitStepTiming(bool custom) {
    customFade = custom;
    stopping = fadingOut = false;
    fadeInElapsed = 0;
    fadeInDelayCounter = custom ? 0 : fadeInDelay;
    fadeInInUse = custom ? customFadeIn : fadeIn;
    fadingIn = fadeInInUse > 0 || (custom && fadeInDelay > 0);
}

void CScenePlayback::InitFadeOutTiming(bool custom) {
    if (!currentStep) {
        return;
    }
    customFade = custom;
    stopping = true;
    paused = false;  // else it would never end
    passesPause = true;
    anchorTime = currentTime;
    // A fade-in that still runs counts as finished.
    fadingIn = false;
    fadeInElapsed = fadeInInUse;
    fadeOutElapsed = 0;
    fadeOutDelayCounter = custom ? 0 : fadeOutDelay;
    fadeOutInUse = custom ? customFadeOut : fadeOut;
    fadingOut = fadeOutInUse > 0 || (custom && fadeOutDelay > 0);
}

bool CScenePlayback::IsLeaving() const {
    return fadingOut && (!customFade || (!dynamicFadeOut && fadeOutDelayCounter >= fadeOutDelay));
}

void CScenePlayback::FinishFadeOut() {
    fadeOutDelayCounter = fadeOutDelay;
    fadeOutElapsed = fadeOutInUse;
}

bool CScenePlayback::IsFadeOutDone() const {
    if (fadeOutElapsed < 0) {
        return true;
    }
    if (customFade && fadeOutDelayCounter < fadeOutDelay) {
        return false;
    }
    return (customFade ? customFadeOut : fadeOut) <= 0 || fadeOutElapsed >= fadeOutInUse;
}

// --- How long one start plays

int CScenePlayback::TotalLength() const {
    const qint64 length = firstPassLength + std::max(loops - 1, 0) * qint64(loopLength);
    return int(std::min<qint64>(length, kLongestMs));
}

int CScenePlayback::PlayEndTime() const {
    return loops == 0 ? -1 : fadeIn + TotalLength();
}

QTime CScenePlayback::TotalPlayTime() const {
    return QTime(0, 0).addMSecs(fadeIn + TotalLength());
}
