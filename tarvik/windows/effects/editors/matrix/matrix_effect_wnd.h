#pragma once

#include "tarvik/windows/effects/editors/matrix/pattern_effect_wnd.h"

/// The editor of the animations that the program draws on a matrix.
class CMatrixEffectWnd : public CPatternEffectWnd {
public:
    explicit CMatrixEffectWnd(std::unique_ptr<CEffect> effect) : CPatternEffectWnd(std::move(effect), Describe) {}

private:
    static Setup Describe(CEffect &effect);

    int LargestSize() const override;
    bool HasOverflow(const CEffectRuntime &computed) const override;
};
