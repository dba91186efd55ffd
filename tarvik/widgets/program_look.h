#pragma once

#include "tarvik/model/desk_state.h"
#include "tarvik/model/settings/app_settings.h"

/// Gives text fields, lists, buttons and all else that the skin doesn't draw itself the skin's colours, and a font that
/// fits into the desk's low rows.
void ApplyProgramLook(int skin);
/// The user's own font, which then stays with every skin.
void ApplyProgramFont(const CAppSettings::Font &font);

/// Those that new scenes, buttons and views get in the current skin.
NewColors GetNewColors();
