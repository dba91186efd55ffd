#pragma once

#include "grelmo/effects/objects/particles_effect.h"
#include "grelmo/windows/effects/drawn/view_effect_wnd.h"

class CVSliderCtrl;

/// Edits particles: their kind, sprite, colours and flight. In the view the mouse places the emitter and zooms.
class CParticlesEffectWnd : public CViewEffectWnd {
public:
    CParticlesEffectWnd(const CEffect *source, QWidget *parent);

private:
    QLayout *CreateLeftColumn();
    QWidget *CreateColorsTab();
    QWidget *CreateParametersTab();
    void OnTypeChanged(int type);
    void UpdateControls();

    CParticlesEffect &effect = Working<CParticlesEffect>();
    std::vector<CVSliderCtrl *> sliders;  // but for the count
};
