/*
 * Declares the gradient editor, which adds pegs, a duration and a direction to the colour editor
 * and gives the player a separate time for each frame.
 */
#pragma once

#include "tarvik/windows/effects/editors/color_effect_wnd.h"

class CDirectionPad;
class CDurationEdit;
class CGradientCtrl;
class CGradientEffect;

/// The editor of a gradient. The colour control of the presets window colours the selected peg.
class CGradientEffectWnd : public CColorEffectWnd {
public:
    explicit CGradientEffectWnd(std::unique_ptr<CEffect> edited);

    void SetTarget(CMatrix *matrix) override;
    int Tick(int elapsedMs) override;
    // A limit from the scene is treated like a duration entered by the user.
    void LimitLength(int ms) override { SetLength(ms); }

    void ColorControlChanged(bool hasWhite) override;
    void EffectColorChanged(const Rgbw &color) override;

private:
    QWidget *NewSettings();
    QWidget *NewIntensityBox();
    QWidget *NewGradientBox();
    void Computed(CEffectRuntime &computed) override;

    void ShowSelectedPeg();
    void TakePegs();
    void SetLength(int ms);

    // Declared before `direction`, whose initialiser reads from it.
    CGradientEffect &effect;
    CGradientCtrl *gradient;
    CDurationEdit *duration;
    CDirectionPad *direction;
    // Set by NewSettings, which must run before ShowSelectedPeg.
    QWidget *deleteButton = nullptr;
};
