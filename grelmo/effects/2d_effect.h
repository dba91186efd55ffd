#pragma once

#include "grelmo/effects/effect.h"

/// An effect with a frame clock: a position that runs through a period, by ticks at the user's speed or by beats.
class C2DEffect : public CEffect {
public:
    static constexpr int kNormalSpeed = 50;
    static constexpr int kHighestSpeed = 100;

    explicit C2DEffect(EffectType type) : CEffect(type) {}
    C2DEffect(const C2DEffect &other) : CEffect(other), speed(other.speed) {}

    void Init(const EffectArea &area) override;
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    /// Moves on by so many positions in 25 ms at normal speed; true when a new frame is due. The first call after a
    /// restart doesn't move.
    bool Advance(float step, int elapsedMs);
    /// Without `force` only when the clock stands beyond the period.
    void Restart(bool force);
    /// One position on, for a beat.
    void StepForward();
    /// Of the way to the next position.
    float Fraction() const { return accumulator - float(position); }

    int speed = kNormalSpeed;  ///< 0 to 100
    int position = 0;
    int period = 0;     ///< set by the kind, before a restart
    int stepDelta = 0;  ///< positions of the last move

protected:
    /// Of the normal speed, for speeds up to it.
    int SlowPercent() const { return speed * 95 / kNormalSpeed + 5; }

    float accumulator = 0;

private:
    int lastPosition = 0;
    bool fresh = true;
};
