#pragma once

#include <memory>

#include "tarvik/effects/effect.h"
#include "tarvik/windows/pages/editors/page_editor.h"

struct PageButton;

/// The editor for what the button stands for, not yet opened.
std::unique_ptr<CPageEditor> NewEditor(const PageButton &button);

/// The editor for a new effect of that type in the scene, or for the one of its current step.
std::unique_ptr<CPageEditor> NewEffectEditor(CScene &scene, EffectType type, bool existing);

/// False, and the user is told why, when another window plays the scene.
bool CanEditScene(const CScene &scene, QWidget *parent);
