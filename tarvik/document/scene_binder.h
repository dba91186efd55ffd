#pragma once

#include "tarvik/model/forward.h"

/// Binds a scene of another show to the open one: its levels go to whatever is patched on the same channels there. The
/// fixtures that it was recorded with must still exist.
class CSceneBinder {
public:
    explicit CSceneBinder(CShow &show) : show(show) {}

    void Bind(CScene &scene) const;

private:
    // What stands for a fixture or matrix of the other show: one on the same channels with the same profile; null for
    // none.
    CFixture *TwinOf(const CFixture *fixture) const;
    CMatrix *TwinOf(const CMatrix &matrix) const;

    CFixture *PatchedAt(int universe, int address) const;
    bool HasTwins(const CEffect &effect) const;
    bool BindEffect(CEffect &effect) const;
    void BindStep(CStepRenderer &step) const;

    CShow &show;
};
