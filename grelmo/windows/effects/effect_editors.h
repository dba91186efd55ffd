#pragma once

#include "grelmo/windows/effects/effect_wnd.h"

/// The editor for effects of a type; null where there is none. The source is of that type, or null.
CEffectWnd *NewEffectEditor(EffectType type, const CEffect *source, QWidget *parent);
