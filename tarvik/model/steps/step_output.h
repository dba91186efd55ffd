#pragma once

#include "tarvik/model/forward.h"

/// Merges the levels of a step into a layer, as CStepRenderer says.
class CStepOutput {
public:
    explicit CStepOutput(const CStepRenderer &step) : step(step) {}

    /// Puts the present picture of a video into the step. False while there is none.
    static bool TakePicture(CStepRenderer &step, CMatrixVideoEffect &video);
    void Render(Layer &out, bool withScene, int morePhasing) const;

private:
    void WriteRuns(Layer &out) const;
    void WritePhased(Layer &out, int phasing) const;
    void WriteMasks(Layer &out) const;

    const CStepRenderer &step;
};
