#pragma once

#include "tarvik/model/desk_state.h"

/// Gives text fields, lists, buttons and all else that the skin doesn't draw itself the skin's colours, and a font that
/// fits into the desk's low rows.
void ApplyProgramLook(int skin);

/// Those that new scenes, buttons and views get in the current skin.
NewColors GetNewColors();
