#pragma once

#include <memory>

#include "tarvik/windows/pages/editors/page_editor.h"

struct PageButton;

/// The editor for what the button stands for, not yet opened.
std::unique_ptr<CPageEditor> NewEditor(const PageButton &button);

/// False, and the user is told why, when another window plays the scene.
bool CanEditScene(const CScene &scene, QWidget *parent);
