#include "grelmo/effects/2d_effect.h"

#include <cmath>

#include "grelmo/project/file/project_xml.h"

namespace {

/// What the highest speed adds to each step.
constexpr float kMostPositionsAdded = 10;
constexpr int kShortestPeriod = 2;

/// One that is a little early or late is a whole one: else frames would be doubled and skipped in turn.
float TicksIn(int ms) {
    constexpr float kTickMs = 25;
    const float ticks = float(ms) / kTickMs;
    return std::abs(ticks - 1) < 0.3f ? 1 : ticks;
}

}  // namespace

void C2DEffect::Init(const EffectArea &area) {
    if (IsBeatDriven()) {
        stepDelta = 1;
    }
    CEffect::Init(area);
}

void C2DEffect::Load(CProjectXml &file) {
    CEffect::Load(file);
    file.ReadClamped("VNESpeed", speed, 0, kHighestSpeed);
}

void C2DEffect::Save(CProjectXml &file) const {
    CEffect::Save(file);
    file.WriteInt("VNESpeed", speed);
}

bool C2DEffect::Advance(float step, int elapsedMs) {
    if (std::exchange(fresh, false)) {
        return true;
    }
    const float inTick = speed > kNormalSpeed ? step + float(speed - kNormalSpeed) * kMostPositionsAdded / kNormalSpeed
                                              : step * float(SlowPercent()) / 100;
    const float move = inTick * TicksIn(elapsedMs);
    // A whole period at once would end at its beginning each time, and a short pattern would stand still.
    lastMove = move < float(period) ? move : float(period) / 2;
    accumulator += lastMove;
    if (accumulator >= float(period)) {
        framesApart = period - lastPosition;
        position = lastPosition = stepDelta = 0;
        accumulator = period > 0 ? std::fmod(accumulator, float(period)) : 0;
        return true;
    }
    return MoveTo(int(accumulator), 0);
}

bool C2DEffect::MoveTo(int next, int passed) {
    position = next;
    if (position == lastPosition) {
        return false;
    }
    stepDelta = position - std::exchange(lastPosition, position);
    framesApart = passed + stepDelta;
    return true;
}

float C2DEffect::Blend() const {
    const float behind = std::max(lastMove, 1.0f) - Fraction();
    return std::clamp(1 - behind / float(std::max(framesApart, 1)), 0.0f, 1.0f);
}

void C2DEffect::Restart(bool force) {
    period = std::max(period, kShortestPeriod);
    // Beats move the position alone.
    if (!force && accumulator < float(period) && position < period) {
        return;
    }
    position = lastPosition = framesApart = 0;
    accumulator = lastMove = 0;
    fresh = true;
    stepDelta = IsBeatDriven() ? 1 : 0;
}

void C2DEffect::StepForward() {
    fresh = false;
    position = position + 1 < period ? position + 1 : 0;
}
