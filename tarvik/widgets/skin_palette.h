#pragma once

#include <QPalette>

/// The current skin for all that Qt draws by itself: menus, boxes, fields.
QPalette GetSkinPalette();
