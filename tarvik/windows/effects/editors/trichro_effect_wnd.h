#pragma once

#include "tarvik/windows/effects/editors/matrix/pattern_effect_wnd.h"

/// The editor of the colour sequences that run over a row of fixtures, or over a matrix cell by cell.
class CTrichroEffectWnd : public CPatternEffectWnd {
public:
    explicit CTrichroEffectWnd(std::unique_ptr<CEffect> effect) : CPatternEffectWnd(std::move(effect), Describe) {}

private:
    static Setup Describe(CEffect &effect);

    int LargestSize() const override;
    bool HasOverflow(const CEffectRuntime &computed) const override;
    void PatternChosen(const EffectPattern &pattern) override;
};
