/*
 * Walks through a scene's steps in playing order and repeats those of an effect until its length
 * is filled. The constructor makes the whole walk once to count it, then rewinds.
 */
#include "tarvik/model/scenes/stand_alone_steps.h"

#include <algorithm>

#include "tarvik/model/scenes/scene_playback.h"

CStandAloneSteps::CStandAloneSteps(const CScenePlayback &scene) : scene(scene) {
    while (cursor < scene.steps.Count()) {
        Next();
        ++count;
    }
    Rewind();
}

void CStandAloneSteps::Rewind() {
    cursor = 0;
    runStart = -1;
    excess = 0;
}

const CStepRenderer *CStandAloneSteps::Next() {
    if (scene.steps.IsEmpty()) {
        return nullptr;
    }
    cursor = std::min(cursor, scene.steps.Count() - 1);
    const CStepRenderer &step = *scene.steps.At(cursor);
    const int runLength = CSceneLevels::RunLength(step);
    excess = 0;
    if (runLength == 0) {
        ++cursor;
    } else {
        if (runStart < 0) {
            runStart = cursor;
            runTime = 0;
        }
        // Steps without any duration must not be repeated for ever.
        runTime += std::max(step.Duration(), 1);
        const int end = scene.NextVisibleStep(runStart);
        if (runTime >= runLength) {
            excess = std::min(runTime - runLength, step.Duration());
            cursor = end;
            runStart = -1;
        } else {
            cursor = cursor + 1 < end ? cursor + 1 : runStart;
        }
    }
    return &step;
}
