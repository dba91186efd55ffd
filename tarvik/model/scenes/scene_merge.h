#pragma once

#include "tarvik/model/forward.h"

struct LevelRun;

/// One scene on its way from one set of levels to another, merged into a layer. A channel takes part when the scene
/// controls it; one that the scene forces (black-out) takes its target at once.
class CSceneMerge {
public:
    /// `part` runs from 0, all from `from`, to 1. `from` and `out` may be the same layer.
    CSceneMerge(const CScene &scene, float part, const Layer &from, const Layer &target, Layer &out);

    /// Merges the channels of the step's fixtures, then those of the scene's masks. A step without fixtures fades all
    /// of the scene's channels to black.
    void Merge(const CStepRenderer &step);

private:
    int Fade(int start, int end) const { return int(start + part * (end - start)); }
    void Write(quint8 &level, int value) const;
    void MergeRun(const LevelRun &run);
    void MergeChannels(int universe, int address, int count);
    void MergePair(int universe, int coarse, int fine);
    void MergeToBlack();
    void MergeMasks();

    const CScene &scene;
    const double part;  // a float's digits times a level fit in, so fades are exact
    const bool replaces;
    const Layer &from, &target;
    Layer &out;
};
