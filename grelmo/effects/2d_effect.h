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
    /// A new period begins with a frame of its own. True when a fast effect has gone on beyond it in the same tick.
    bool CatchUp() { return MoveTo(int(accumulator), framesApart); }
    /// Without `force` only when the clock stands beyond the period.
    void Restart(bool force);
    /// One position on, for a beat.
    void StepForward();
    /// Of the way to the next position.
    float Fraction() const { return accumulator - float(position); }
    /// How much of the newest frame is seen over the one before, for those who show the way between them. That way
    /// takes at least a tick, so it begins when the newest frame is there.
    float Blend() const;

    int speed = kNormalSpeed;  ///< 0 to 100
    int position = 0;
    int period = 0;     ///< set by the kind, before a restart
    int stepDelta = 0;  ///< positions of the last move

protected:
    /// Of the normal speed, for speeds up to it.
    int SlowPercent() const { return speed * 95 / kNormalSpeed + 5; }

    float accumulator = 0;

private:
    /// True when that is another position. `passed`: those that have passed since the last frame that was shown.
    bool MoveTo(int next, int passed);

    int lastPosition = 0;
    int framesApart = 0;  // positions between the two newest frames
    float lastMove = 0;   // positions in the last tick
    bool fresh = true;
};
