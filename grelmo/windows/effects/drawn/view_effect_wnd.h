#pragma once

#include "grelmo/effects/gl/3d_view_effect.h"
#include "grelmo/windows/effects/drawn/effect_view.h"
#include "grelmo/windows/effects/effect_wnd.h"

/// The editor of an effect that is drawn with OpenGL: it has a view of its own, which a subclass lays out.
class CViewEffectWnd : public CEffectWnd {
public:
    void Tick(int elapsedMs) override {
        CEffectWnd::Tick(elapsedMs);
        view->Render();
    }

protected:
    using CEffectWnd::CEffectWnd;

    CEffectView *const view = new CEffectView(Working<C3DViewEffect>(), this);
};
