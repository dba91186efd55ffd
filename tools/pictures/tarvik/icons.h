#pragma once

#include <QString>
#include <vector>

/// The picture at one place of a strip.
struct Icon {
    int index;
    const char *words;
};

/// One file of equal tiles, in each skin's folder.
struct Strip {
    const char *file;
    int width;
    int height;
    int columns;
    std::vector<Icon> icons;
};

/// The desk's icons: to change one, change its line.
const std::vector<Strip> &TarvikStrips();

/// A picture with a file of its own, by its path without ".png".
struct NamedPicture {
    const char *name;
    const char *words;
};

/// Channel types, 96 pixels, in each skin's folder "Channels/".
const std::vector<NamedPicture> &ChannelPictures();
/// Presets, 48 pixels, in "System/Presets/".
const std::vector<NamedPicture> &PresetPictures();
