#pragma once

#include "grelmo/windows/effects/effect_wnd.h"

/// The colour broadcast has no settings: this only shows it on the matrices.
class CChromaBroadcastEffectWnd : public CEffectWnd {
public:
    CChromaBroadcastEffectWnd(const CEffect *source, QWidget *parent);
};
