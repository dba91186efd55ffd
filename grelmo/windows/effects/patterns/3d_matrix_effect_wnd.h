#pragma once

#include "grelmo/effects/patterns/3d_matrix_effect.h"
#include "grelmo/windows/effects/patterns/pattern_effect_wnd.h"

class OLButtonsWnd;

/// The editor of spatial patterns. Those that travel through the volume show the faces of a cube in place of arrows.
class C3DMatrixEffectWnd : public CPatternEffectWnd {
public:
    C3DMatrixEffectWnd(const CEffect *source, QWidget *parent);

private:
    PatternControls ControlsOf(int type) const override;
    void ShowOwnControls() override;
    int LongestSide() const override { return effect.Extents().Largest(); }
    void InitPattern(bool restart) override { effect.InitPattern(restart); }
    void OnDirectionChanged(Direction direction) override;
    bool RestartsWithSize() const override { return false; }

    void On3DDirectionChanged(int face);

    C3DMatrixEffect &effect = Working<C3DMatrixEffect>();
    OLButtonsWnd *faces;
};
