#pragma once

#include "tarvik/windows/effects/editors/color_effect_wnd.h"

class CMatrixTextEffect;

/// The editor of a text on a matrix.
class CTextEffectWnd : public CColorEffectWnd {
public:
    explicit CTextEffectWnd(std::unique_ptr<CEffect> edited);

    void SetTarget(CMatrix *matrix) override;

private:
    QWidget *NewTextBox();
    QWidget *NewParametersBox();
    void ChooseFont();
    void SetDirection(int direction);
    void ShowOffsets();

    CMatrixTextEffect &effect;
    CEffectSlider *horizontal = nullptr, *vertical = nullptr;
};
