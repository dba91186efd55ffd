#pragma once

#include "grelmo/effects/pictures/gradient_effect.h"
#include "grelmo/windows/effects/effect_wnd.h"

class CColorPicker;
class CDurationEdit;
class CGradientCtrl;
class CIconButton;

/// Edits the pegs of a gradient, its shape and how it moves.
class CGradientEffectWnd : public CEffectWnd {
public:
    CGradientEffectWnd(const CEffect *source, QWidget *parent);

private:
    QLayout *CreateKindLists();
    QLayout *CreatePegButtons();
    void LoadPegs();
    /// Copies the control's pegs into the effect.
    void ApplyPegs(bool restart);
    void ShowPeg();
    void ShowTime();
    void ShowFade(bool on);
    void SetColorLoop(bool on);
    void OnTimeChanged(int ms);
    void RemovePeg();

    CGradientEffect &effect = Working<CGradientEffect>();
    CGradientCtrl *pegs;
    CDurationEdit *time;
    CColorPicker *picker;
    CIconButton *fadeButton, *loopButton;
};
