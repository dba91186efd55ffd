/*
 * Keeps the clock of a scene: which step is current, how far the pass has come, and where the
 * fade-in or fade-out stands. ComputeDuration has to run before Start, which refuses a loop length
 * of 0. Moves by time set currentTime and let SeekToTime walk forward through EnterNextStep, so
 * going back means entering the first step again. Steps of an effect with a length of its own form
 * a run, which starts over at its first step until that length is filled.
 */
#include "tarvik/model/scenes/scene_playback.h"

#include <QtCore/QTime>
#include <algorithm>
#include <climits>
#include <utility>

#include "common/effects/play_speed.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"

namespace {

// Display times move in this grid, and Hold goes this far beyond the end of the pass.
constexpr int kDisplayMs = 40;
constexpr int kLongestMs = 1 << 30;  // twelve days

}  // namespace

// The first pass leaves out the first step's fade. If that step fades for 500 ms and waits 1000,
// and a second one has a duration of 500, the first pass takes 1500 and each further one 2000. A
// run counts once with its effect's length, however often its steps repeat.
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
    paused = false;
    runEndAction = true;
    InitStepTiming(flags.testFlag(StartFlag::CustomFade));
    return true;
}

// --- Moving through the steps

/// Steps of an effect with a length of its own end with it.
void CScenePlayback::EnterStep(int index, int start, int left) {
    stepIndex = index;
    leftStep = left;
    isStepNew = true;
    currentStep = steps.At(index);
    stepStart = start;
    stepEnd = start + currentStep->Duration();
    // While the same effect goes on, runStart stays, so its repeated steps don't begin its length
    // again.
    if (currentStep->effect != runEffect) {
        runEffect = currentStep->effect;
        runStart = start;
    }
    // In a run of 1000 ms from 0, a step that starts at 900 and lasts 300 ends at 1000, not at
    // 1200.
    if (const int run = RunLength(*currentStep)) {
        // Steps without any duration must not be repeated for ever.
        stepEnd = std::min(std::max(stepEnd, start + 1), runStart + run);
    }
}

// Sets the run before EnterStep, which would else begin it at passStart or keep the one of the
// last pass. With a negative passStart the effect would end too early.
void CScenePlayback::EnterFirstStep(int left) {
    runEffect = steps.At(0)->effect;
    runStart = 0;
    EnterStep(0, passStart, left);
}

int CScenePlayback::FirstOfRun(int index) const {
    const CEffect *effect = steps.At(index)->effect;
    while (effect && index > 0 && steps.At(index - 1)->effect == effect) {
        --index;
    }
    return index;
}

int CScenePlayback::StepStart(int index) const {
    int time = 0;
    for (int i = 0; i < index;) {
        const int run = RunLength(*steps.At(i)), end = NextVisibleStep(i);
        // A run that is over before the wanted step counts with the effect's length. If the step
        // lies inside the run, the steps before it count one by one.
        if (run && end <= index) {
            time += run;
            i = end;
            continue;
        }
        for (; i < std::min(end, index); ++i) {
            time += steps.At(i)->Duration();
        }
    }
    return time;
}

void CScenePlayback::GoToStep(int index, int position) {
    if (steps.IsEmpty()) {
        return;
    }
    const bool isStart = !steps.IsValid(index);
    index = isStart ? 0 : index;
    const CStepRenderer &step = *steps.At(index);
    // The scene fades in instead of its first step. That doesn't make the effect which begins there any shorter.
    passStart = isStart && RunLength(step) ? -step.fade : 0;
    if (isStart) {
        EnterFirstStep(steps.Count() - 1);
    } else {
        runEffect = step.effect;
        runStart = StepStart(FirstOfRun(index));
        EnterStep(index, StepStart(index), index > 0 ? index - 1 : steps.Count() - 1);
    }
    const bool within = !isStart && position > 0 && position < step.Duration();
    // A position of 0, or one outside the step, lands at the end of the step's fade.
    timeInStep = within ? position : step.fade;
    displayTime = currentTime = stepStart + timeInStep;
    anchorTime = isStart ? 0 : currentTime;
}

void CScenePlayback::UpdateStepTime() {
    timeInStep = currentTime - stepStart;
    displayTime = currentTime / kDisplayMs * kDisplayMs;
}

void CScenePlayback::SeekToTime() {
    if (!currentStep) {
        return;
    }
    if (steps.At(stepIndex) != currentStep) {
        // Steps were added or removed while the scene plays in its editor.
        stepIndex = std::max(steps.IndexOf(currentStep), 0);
    }
    // At stepEnd the next step has already begun. Behind the end of the pass the last step stays
    // current, which Hold relies on.
    while (currentTime >= stepEnd && EnterNextStep()) {
    }
    timeInStep = currentTime - stepStart;
}

bool CScenePlayback::EnterNextStep() {
    int next = stepIndex + 1;
    if (const int run = RunLength(*currentStep)) {
        // EnterStep has cut stepEnd to the end of the run, so this is met when the effect's length
        // is filled. Before that, the last step of the run leads back to its first.
        if (stepEnd >= runStart + run) {
            next = NextVisibleStep(stepIndex);
        } else if (!steps.IsValid(next) || steps.At(next)->effect != currentStep->effect) {
            next = FirstOfRun(stepIndex);
        }
    }
    if (!steps.IsValid(next)) {
        return false;
    }
    EnterStep(next, stepEnd, StepToLeave());
    return true;
}

int CScenePlayback::StepToLeave() const {
    // A step that ended within its own fade never reached its levels, so its index would name
    // levels that weren't shown.
    return stepEnd - stepStart < currentStep->fade ? kShown : stepIndex;
}

void CScenePlayback::SetPosition(int position) {
    if (loopLength == 0 || steps.IsEmpty()) {
        return;
    }
    const int time = position + anchorTime;
    // The early start of the first step belongs to the first pass only.
    passStart = time < loopLength ? passStart : 0;
    // With a loop of 2000 and an anchor of 500, position 1700 gives 2200, which is 200 ms into the
    // next pass.
    currentTime = time % loopLength;
    displayTime = currentTime / kDisplayMs * kDisplayMs;
    EnterFirstStep(steps.Count() - 1);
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
        // What goes beyond the fade-in moves the steps: 800 of 1000 ms elapsed and 500 skipped
        // leave 300 for them.
        ms = fadeInElapsed - fadeInInUse;
    }
    if (beatMode != BeatMode::None) {
        return;
    }
    const int later = currentTime + int(ScaleFinely(ms, playSpeed) / 100);
    // Stays at SHRT_MAX, as a qint16 can't count further.
    loopCounter = qint16(std::min(loopCounter + later / std::max(loopLength, 1), SHRT_MAX));
    SetPosition(later - anchorTime);
    if (CMatrixVideoEffect *video = Video()) {
        video->video.Seek(currentTime);
    }
}

void CScenePlayback::Rewind() {
    if (steps.IsEmpty()) {
        return;
    }
    const bool isInStep = currentStep && steps.At(stepIndex) == currentStep;
    passStart = 0;
    EnterFirstStep(isInStep ? StepToLeave() : steps.Count() - 1);
    displayTime = currentTime = timeInStep = 0;
    if (CMatrixVideoEffect *video = Video()) {
        video->video.Seek(0);
    }
}

void CScenePlayback::StartNextPass(int lateMs) {
    Rewind();
    if (lateMs > 0 && loopLength > 0) {
        // Being 2150 ms late in a loop of 2000 means 150 ms into the pass, so lateness doesn't add
        // up.
        currentTime = lateMs % loopLength;
        UpdateStepTime();
        SeekToTime();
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
    SeekToTime();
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
        // Position 0 makes GoToStep land behind the fade, so this beat switches without one.
        // NextStepAfterFade enters at the fade's beginning instead.
        GoToStep((stepIndex + 1) % steps.Count(), 0);
    }
}

bool CScenePlayback::NextStepAfterFade() {
    if (!currentStep || steps.IsEmpty() || timeInStep < currentStep->fade) {
        return false;
    }
    const int next = (stepIndex + 1) % steps.Count();
    EnterStep(next, StepStart(next), stepIndex);
    displayTime = currentTime = anchorTime = stepStart;
    timeInStep = 0;
    return true;
}

// --- Fades of the scene

void CScenePlayback::InitStepTiming(bool custom) {
    customFade = custom;
    stopping = fadingOut = false;
    passesPause = true;
    fadeInElapsed = 0;
    // Only a custom fade waits for the delay; otherwise the counter stands at its end from the
    // start.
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
    wasPaused = std::exchange(paused, false);  // else it would never end
    passesPause = true;
    // From here on SetPosition counts from the place where the fade-out began.
    anchorTime = currentTime;
    // A fade-in that still runs counts as finished.
    fadeInLeft = fadingIn ? fadeInInUse - fadeInElapsed : 0;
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
    customFade = false;  // no hand holds it any more
    fadeOutDelayCounter = fadeOutDelay;
    fadeOutElapsed = fadeOutInUse;
}

void CScenePlayback::CancelFadeOut() {
    stopping = fadingOut = false;
    fadeOutElapsed = -1;
    fadeOutInUse = 0;
    runEndAction = true;
    paused = wasPaused;
    // A fade-in of 1000 ms that was stopped at 400 has 600 left, which now run as a fade-in of
    // their own.
    fadingIn = fadeInLeft > 0;
    fadeInElapsed = 0;
    fadeInInUse = fadeInLeft;
}

bool CScenePlayback::IsFadeOutDone() const {
    // Also true for a scene that isn't stopping, so the result alone doesn't tell that a fade-out
    // has ended.
    if (fadeOutElapsed < 0) {
        return true;
    }
    if (customFade && fadeOutDelayCounter < fadeOutDelay) {
        return false;
    }
    return fadeOutElapsed >= fadeOutInUse;
}

// --- How long one start plays

int CScenePlayback::TotalLength() const {
    // Loops of 3 with a first pass of 1500 and further ones of 2000 give 5500; 0 counts like 1.
    // The sum needs 64 bits, since 32767 loops of 66 seconds exceed an int.
    const qint64 length = firstPassLength + std::max(loops - 1, 0) * qint64(loopLength);
    return int(std::min<qint64>(length, kLongestMs));
}

int CScenePlayback::PlayEndTime() const {
    return loops == 0 ? -1 : fadeIn + TotalLength();
}

QTime CScenePlayback::TotalPlayTime() const {
    return QTime(0, 0).addMSecs(fadeIn + TotalLength());
}
