#pragma once

#include "grelmo/windows/effects/effect_wnd.h"

/// Chooses the one colour of a colour effect.
class CColorEffectWnd : public CEffectWnd {
public:
    CColorEffectWnd(const CEffect *source, QWidget *parent);
};
