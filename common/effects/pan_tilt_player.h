#pragma once

/// Walks along the path of a pan/tilt effect for its preview. A path of one point, and steps without a length, stand
/// still.
class CPanTiltPlayer {
public:
    /// Starts again when the place is no longer on the path.
    void SetSteps(int newCount, double newStepMs);

    void Start(bool rewind);
    void Stop() { playing = false; }
    bool IsPlaying() const { return playing; }
    /// False when nothing moves.
    bool Tick(int ms);

    /// Ignored when there is no such step.
    void SetStep(int newStep, double newElapsed);
    int Step() const { return step; }
    int Next() const { return count > 0 ? (step + 1) % count : 0; }
    double Elapsed() const { return elapsed; }  // ms of the step
    double Fraction() const { return stepMs > 0 ? elapsed / stepMs : 0; }

    /// The value on the way from one step to the next.
    int Blend(int from, int to) const { return int((1 - Fraction()) * from + Fraction() * to); }

private:
    int count = 0;
    double stepMs = 0;
    int step = 0;
    double elapsed = 0;
    bool playing = false;
};
