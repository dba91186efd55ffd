#pragma once

#include <vector>

#include "tools/pictures/library/shared_pictures.h"

/// Presets, 48 pixels, in "System/Presets/".
const std::vector<NamedPicture> &PresetPictures();
