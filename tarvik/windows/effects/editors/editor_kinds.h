#pragma once

#include <memory>

#include "tarvik/windows/effects/editors/effect_wnd.h"

/// What the user begins with: a copy of the last effect of the type that he edited, where that is kept, or else a
/// fresh one, for this matrix if there is one. Null for a type that has no editor.
std::unique_ptr<CEffect> NewEffectToEdit(EffectType type, const CMatrix *matrix);
/// It is the last one of its type from now on.
void StoreLastEffect(const CEffect &effect);

/// The editor for the effect's type. The show's runtime takes the effect.
std::unique_ptr<CEffectWnd> NewEditorOfEffect(std::unique_ptr<CEffect> effect, bool isNew);
