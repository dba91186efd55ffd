#pragma once

class CScenePlayback;
class CStepRenderer;

/// The steps of a scene as a stand-alone device plays them, one after another. The device knows no effects, so steps
/// that an effect repeats come as often as they play. Doesn't touch the scene's playback.
class CStandAloneSteps {
public:
    explicit CStandAloneSteps(const CScenePlayback &scene);

    int Count() const { return count; }
    /// The next step, Count() times from the first on; then the last one again.
    const CStepRenderer *Next();
    void Rewind();

private:
    const CScenePlayback &scene;
    int count = 0;
    int position = 0;
    int cursor = 0;                  // step that Next returns
    int runStart = 0, furthest = 0;  // of the effect's steps that are being repeated
    int runTime = -1;                // that they have filled so far, -1 outside of them
};
