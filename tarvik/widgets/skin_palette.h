#pragma once

#include "tarvik/model/desk_state.h"

/// Those that new scenes, buttons and views get in the current skin.
NewColors GetNewColors();
