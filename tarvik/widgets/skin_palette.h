#pragma once

#include <QPalette>

#include "tarvik/model/desk_state.h"

/// The current skin for all that Qt draws by itself: menus, boxes, fields.
QPalette GetSkinPalette();

/// Those that new scenes, buttons and views get in the current skin.
NewColors GetNewColors();
