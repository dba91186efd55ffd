#pragma once

#include <vector>

/// A picture with a file of its own, by its path without ".png".
struct NamedPicture {
    const char *name;
    const char *words;
};

/// Channel types, 96 pixels, in each skin's folder "Channels/".
const std::vector<NamedPicture> &ChannelPictures();
/// Presets, 48 pixels, in "System/Presets/".
const std::vector<NamedPicture> &PresetPictures();
