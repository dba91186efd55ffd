#pragma once

#include "common/base/button_grid.h"
#include "common/triggers/trigger_set.h"

enum class TransitionFamily { Fade, Move, Scale, Rotate, Lines, Circles };

/// What a transition draws and how far it has come: all that a play item or a time block copies.
struct TransitionRun {
    TransitionFamily family = TransitionFamily::Fade;
    int kind = 0;         // within the family, see KindCount
    int number = 5;       // of cells, lines or discs
    int duration = 2000;  // ms
    bool reverse = true;  // a scene leaves as it came, backwards; else the lower ones come in over it

    int time = 0;  // ms, 0 to duration
    bool forward = true;
    bool stopped = false;
    bool ended = false;  // it has reached an end and wasn't started since
};

/// A way in which a scene comes and goes, and its button. CTransitionPainter draws it.
class CTransition : public TransitionRun {
public:
    explicit CTransition(const QString &name = {}, TransitionFamily family = TransitionFamily::Fade, int kind = 0);

    /// The same settings without a place for the button, at the start.
    CTransition Duplicate() const;
    /// Name, button and triggers stay.
    void CopyParameters(const TransitionRun &source) { static_cast<TransitionRun &>(*this) = source; }

    /// Runs on, or waits, from where it is.
    void Start(bool runForward, bool paused);
    void Pause() { stopped = true; }
    /// Stops so far from where its direction begins.
    void SetPosition(int ms);
    /// For a slider, in percent. Between the ends it stops there.
    void SetProgress(int percent);
    int GetProgress() const;
    void SetTiming(int newTime, int newDuration, bool paused);

    /// Once a tick. At an end it stops and turns round, or without stopAtEnd begins again with the next call.
    void Advance(int elapsedMs, bool stopAtEnd = true);
    /// 0 to 1. One without a duration is always at its end.
    float Progress() const;

    bool UsesNumber() const;
    /// In the skin's sheet of transitions.
    int IconNumber() const;

    QString name;
    GridButton button;
    CTriggerSet triggers;
};

int KindCount(TransitionFamily family);
/// Those of a new project.
std::vector<CTransition> DefaultTransitions();
