#pragma once

#include <QtCore/QFlags>

#include "tarvik/model/scenes/scene_levels.h"

class QTime;

enum class StartFlag {
    CustomFade = 1,       // with the times of the fading buttons
    ExternalControl = 2,  // by the time line: it plays until it is stopped, without its sound, and nothing follows
    Latch = 4,            // by a press: a scene in beat mode 5 is armed, and disarmed by the next press
    KeepOthers = 8        // releases no other scene
};
Q_DECLARE_FLAGS(StartFlags, StartFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(StartFlags)

/// What a beat does to a scene.
enum class BeatMode {
    None,           // it plays by time
    NextStep,       // one step for each beat
    FadeOnBeat,     // the beat fades to the next step, which then holds
    PassOnBeat,     // one pass for each beat
    RestartOnBeat,  // again from black
    Toggle          // starts and stops in turn, while it is armed
};

/// The second layer of a scene: where it stands in its steps and fades while it plays. All times are milliseconds. A
/// pass begins at 0; the first one begins at the end of the first step's fade, since the scene fades in instead.
class CScenePlayback : public CSceneLevels {
public:
    /// Starts at a step and at a time within it; -1 means the first one from its beginning. False when there is nothing
    /// to play.
    virtual bool Start(int stepIndex, int position, StartFlags flags);
    void ComputeDuration() override;

    // --- Moving through the steps

    void GoToStep(int stepIndex, int position);
    void UpdateStepTime();
    void SeekToTime();               // finds the step that belongs to the current time
    void SetPosition(int position);  // relative to the place where the fade-out began
    void Rewind();                   // the first step follows the one that is shown
    void StartNextPass(int lateMs);  // which should have begun so long ago
    void StopVideo();
    void Skip(int ms, int speed);  // to where it would stand after that time; what goes by beats waits for them
    void Hold();                   // stays paused on its last levels
    bool IsTimeRunning() const;    // false while the scene waits for a beat
    void NextStepOnBeat();
    bool NextStepAfterFade();                     // false while the step still fades
    void SettingsChanged() { isStepNew = true; }  // a running fade leaves levels that have them too

    // --- Fades of the scene

    void InitStepTiming(bool custom);
    void InitFadeOutTiming(bool custom);
    void FinishFadeOut();  // the scene ends with the next tick
    void CancelFadeOut();  // the scene goes on as before it
    bool IsFadeOutDone() const;
    bool IsFadingInOrOut() const { return fadingIn || fadingOut; }
    bool IsLeaving() const;  // fades out from levels that stand still

    // --- How long one start plays

    int PlayEndTime() const;      // -1: until it is stopped
    QTime TotalPlayTime() const;  // with the fade-in
    int TotalLength() const;      // without it

    // What the user sets.
    int fadeIn = 0, fadeOut = 0;
    int fadeInDelay = 0, customFadeIn = 0;  // of the fading buttons
    int fadeOutDelay = 0, customFadeOut = 0;
    bool dynamicFadeIn = false, dynamicFadeOut = false;  // the steps go on during such a fade
    qint16 loops = 0;                                    // 0: until it is stopped
    BeatMode beatMode = BeatMode::None;

    // Lengths, from ComputeDuration.
    int firstPassLength = 0;
    int loopLength = 0;  // of every further pass; a scene with 0 can't start

    // Where the scene stands.
    int stepIndex = 0;
    int stepStart = 0, stepEnd = 0;
    int currentTime = 0;      // in the pass
    int displayTime = 0;      // the same in whole 40 ms
    int spareHundredths = 0;  // of a millisecond, that a slow scene has gone beyond the current time
    int timeInStep = 0;
    int anchorTime = 0;  // SetPosition counts from here

    /// What the fade of the current step leaves: a step, or one of these.
    static constexpr int kBlack = -1, kShown = -2;  // kShown: a step that was cut short in its own fade
    int leftStep = kBlack;
    bool isStepNew = true;  // nobody has taken the levels of `leftStep` yet

    qint16 loopCounter = 0;

    // Where its fades stand.
    int fadeInInUse = 0, fadeOutInUse = 0;
    int fadeInElapsed = 0, fadeOutElapsed = -1;  // -1 while the scene isn't stopping
    int fadeInDelayCounter = 0, fadeOutDelayCounter = 0;
    bool fadingIn = false, fadingOut = false;
    bool customFade = false;
    bool stopping = false;
    bool runEndAction = true;
    bool externalControl = false;
    bool followsTimeLine = false;  // the time line's jumps take it along
    bool startedByBlock = false;   // of a time line, which else has taken it over
    bool passesPause = false;      // a pause of the desk that began before its fade doesn't hold that
    bool beatArmed = false;
    bool wasPaused = false;  // when its fade-out began: it stands until it fades

private:
    int StepStart(int stepIndex) const;
    int FirstOfRun(int stepIndex) const;
    int StepToLeave() const;
    void EnterStep(int stepIndex, int start, int left);
    void EnterFirstStep(int left);
    bool EnterNextStep();  // false at the end of a pass

    // The run of steps that one effect with a length of its own repeats.
    const CEffect *runEffect = nullptr;
    int runStart = 0;
    int passStart = 0;  // when the first step began: before 0 in the first pass of such a run

    int fadeInLeft = 0;  // what the fade-out has cut short
};
