/*
 * Works out how long the steps of a scene last and places playback at one of them. Start relies on
 * the loop length that ComputeDuration stores and refuses to play when it is 0. Otherwise it sets
 * the clock through GoToStep, resets the counters of the last run and prepares the fade in.
 */
#include "tarvik/model/scene_playback.h"

#include "tarvik/effects/effect.h"

// --- Lengths

bool CScenePlayback::IsInTimedRun(int index) const {
    const CStepRenderer *step = steps.At(index);
    return step && step->effect && step->effect->loopLength > 0;
}

// The index must name a step. Only neighbours with the same effect belong to the run.
int CScenePlayback::LastOfRun(int index) const {
    const CEffect *effect = steps.At(index)->effect;
    while (index + 1 < steps.Count() && steps.At(index + 1)->effect == effect)
        ++index;
    return index;
}

/// How long the steps from `first` to before `end` play. A timed run counts as a whole, once.
int CScenePlayback::LengthFrom(int first, int end) const {
    int length = 0;
    for (int i = first; i < end; ++i) {
        if (IsInTimedRun(i)) {
            length += steps.At(i)->effect->loopLength;
            // The loop's own increment then moves past the run. Entering a run in its middle also
            // counts it in full.
            i = LastOfRun(i);
        } else {
            length += steps.At(i)->Duration();
        }
    }
    return length;
}

void CScenePlayback::ComputeDuration() {
    firstPassLength = loopLength = 0;
    const CStepRenderer *first = steps.At(0);
    if (!first)
        return;
    if (!effects.IsEmpty() && effects.At(0)->Type() == EffectType::MatrixVideo) {
        firstPassLength = IsInTimedRun(0) ? first->effect->loopLength : first->wait;
        loopLength = firstPassLength + first->fade;
        return;
    }
    // The scene fades in during the fade of its first step, so the first pass is without it.
    const bool startsTimed = IsInTimedRun(0);
    // A single recorded step with fade 1000 and wait 2000 gives a first pass of 2000 and a loop of
    // 3000.
    firstPassLength = (startsTimed ? 0 : first->wait) + LengthFrom(1, steps.Count());
    loopLength = firstPassLength + (startsTimed ? 0 : first->fade);
}

int CScenePlayback::StepFadeEnd(int index) const {
    return LengthFrom(0, index) + steps.At(index)->fade;
}

// --- Starting

bool CScenePlayback::Start(int index, int position, StartFlags flags) {
    if (steps.IsEmpty() || loopLength == 0)
        return false;
    GoToStep(index, position);
    loopCounter = 0;
    fadeOutElapsed = -1;
    fadeOutInUse = 0;
    externalControl = flags.testFlag(StartFlag::ExternalControl);
    paused = false;
    runEndAction = true;
    runEffect = nullptr;
    runStartIndex = runStartTime = 0;
    InitStepTiming(flags.testFlag(StartFlag::CustomFade));
    return true;
}

void CScenePlayback::GoToStep(int index, int position) {
    const bool fromStart = !steps.IsValid(index);
    stepIndex = fromStart ? 0 : index;
    currentStep = steps.At(stepIndex);
    if (!currentStep)
        return;
    const int fadeEnd = StepFadeEnd(stepIndex);
    stepStart = fadeEnd - currentStep->fade;
    stepEnd = fadeEnd + currentStep->wait;
    const bool inside = !fromStart && position > 0 && position < currentStep->Duration();
    // Without a valid index, or with a position outside the step, playback begins where the step's
    // fade ends: with fade 1000 and wait 2000, step 0 spans 0 to 3000 and timeInStep is 1000.
    timeInStep = inside ? position : currentStep->fade;
    currentTime = displayTime = stepStart + timeInStep;
    anchorTime = fromStart ? 0 : currentTime;
}

void CScenePlayback::InitStepTiming(bool custom) {
    customFade = custom;
    stopping = fadingOut = false;
    fadeInElapsed = 0;
    fadeInDelayCounter = custom ? 0 : fadeInDelay;
    fadeInInUse = custom ? customFadeIn : fadeIn;
    // A custom start with only a delay set counts as fading in, too. A CPageScene made after this
    // then begins with `seen` at 0.
    fadingIn = fadeInInUse > 0 || (custom && fadeInDelay > 0);
}
