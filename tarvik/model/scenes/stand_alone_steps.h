#pragma once

class CScenePlayback;
class CStepRenderer;

/// The steps of a scene as a stand-alone device plays them, one after another. The device knows no effects, so steps
/// that an effect repeats come as often as they play. Doesn't touch the scene's playback.
class CStandAloneSteps {
public:
    explicit CStandAloneSteps(const CScenePlayback &scene);

    int Count() const { return count; }
    /// The next step, Count() times from the first on; then the last one again. Null for a scene without steps.
    const CStepRenderer *Next();
    /// What the last returned step lasts longer than its effect still plays.
    int ExcessMs() const { return excess; }
    void Rewind();

private:
    const CScenePlayback &scene;
    int count = 0;
    int cursor = 0;     // step that Next returns
    int runStart = -1;  // of the effect's steps that are being repeated, -1 outside of them
    int runTime = 0;    // that they have filled so far
    int excess = 0;
};
