#pragma once

#include "tarvik/model/forward.h"

/// Takes the levels of the edit layer or of the DMX input into a step, as CStepRenderer says.
class CStepRecorder {
public:
    explicit CStepRecorder(CStepRenderer &step) : step(step) {}

    void RecordEditLevels(bool selectedOnly);
    void RecordFromInput(int universe);

private:
    CStepRenderer &step;
};
