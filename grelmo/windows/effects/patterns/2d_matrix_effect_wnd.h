#pragma once

#include "grelmo/effects/patterns/2d_matrix_effect.h"
#include "grelmo/windows/effects/patterns/pattern_effect_wnd.h"

class CMatrixCheckBox;

/// The editor of flat patterns. Three of them have an option of their own.
class C2DMatrixEffectWnd : public CPatternEffectWnd {
public:
    C2DMatrixEffectWnd(const CEffect *source, QWidget *parent);

private:
    PatternControls ControlsOf(int type) const override;
    void ShowOwnControls() override;
    int LongestSide() const override { return std::max(effect.width, effect.height); }
    void InitPattern(bool restart) override { effect.InitPattern(restart); }
    void OnDirectionChanged(Direction direction) override;
    bool RestartsWithSize() const override { return true; }

    /// The setting that the option switches off.
    bool &OptionField();

    C2DMatrixEffect &effect = Working<C2DMatrixEffect>();
    CMatrixCheckBox *option;
};
