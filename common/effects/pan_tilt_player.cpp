/*
 * Turns the milliseconds passed to Tick into a step and a remainder within that step, wrapping at
 * the end of the path.
 */
#include "common/effects/pan_tilt_player.h"

#include <cmath>

void CPanTiltPlayer::SetSteps(int newCount, double newStepMs) {
    count = newCount;
    stepMs = newStepMs;
    if (step >= count) {
        step = 0;
        elapsed = 0;
    }
}

void CPanTiltPlayer::Start(bool rewind) {
    if (rewind) {
        step = 0;
        elapsed = 0;
    }
    playing = true;
}

bool CPanTiltPlayer::Tick(int ms) {
    if (!playing || count < 2 || stepMs <= 0) {
        return false;
    }
    elapsed += ms;
    // With 4 steps of 100 ms, step 3 and 250 ms become 3 + 2 = 5, so step 1, and 50 ms remain.
    step = int(std::fmod(step + std::floor(elapsed / stepMs), count));
    elapsed = std::fmod(elapsed, stepMs);
    return true;
}

void CPanTiltPlayer::SetStep(int newStep, double newElapsed) {
    if (newStep >= 0 && newStep < count) {
        step = newStep;
        elapsed = newElapsed;
    }
}
