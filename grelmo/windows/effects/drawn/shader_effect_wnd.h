#pragma once

#include "grelmo/effects/shaders/shader_effect.h"
#include "grelmo/windows/effects/drawn/view_effect_wnd.h"

class CColorChooser;
class CPushButton;
class CVSliderCtrl;

/// Chooses one of the built-in shaders, and sets what that one answers to.
class CShaderEffectWnd : public CViewEffectWnd {
public:
    CShaderEffectWnd(const CEffect *source, QWidget *parent);

private:
    void OnEffectChanged(int shader);
    void UpdateShaderControls();

    CShaderEffect &effect = Working<CShaderEffect>();
    CColorChooser *colors;
    CPushButton *soundButton;
    CVSliderCtrl *size;
};
