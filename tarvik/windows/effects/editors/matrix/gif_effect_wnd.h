#pragma once

#include "tarvik/windows/effects/editors/color_effect_wnd.h"

/// The editor of a matrix effect that is one of the animations which come with the program.
class CGifEffectWnd : public CColorEffectWnd {
public:
    explicit CGifEffectWnd(std::unique_ptr<CEffect> effect);

private:
    QWidget *NewLibraries();
};
