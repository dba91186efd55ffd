#pragma once

#include <QtCore/QString>
#include <QtCore/QVector>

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

/// A shape that the user can choose, in the order of the buttons.
struct PanTiltShapeChoice {
    int type;
    int text;    // number of its name, 0 for "V8" and "H8"
    int points;  // that are proposed
};
const QVector<PanTiltShapeChoice> &PanTiltShapeChoices();

/// Round shapes need four points at least, double ones an even number.
int AdjustPointCount(int shapeType, int points);
