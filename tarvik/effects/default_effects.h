#pragma once

#include "common/profiles/channel_types.h"
#include "common/profiles/preset_types.h"

// The ready-made effects that the desk offers for newly patched fixtures, in the order in which windows list them.
// Effects get these names and users may change them, so they are not translated.

struct DefaultPresetEffect {
    const char *name;
    int channelType;
    int presetType;
    /// The effect type of the preset to use: a direction, or the kind of a prism.
    int effectType;
};
inline constexpr DefaultPresetEffect kDefaultPresetEffects[] = {
    {"Dimmer", ChannelType::Dimmer, PresetType::Dimmer, 0},
    {"Shutter open", ChannelType::Shutter, PresetType::ShutterOpen, 0},
    {"Shutter closed", ChannelType::Shutter, PresetType::ShutterClosed, 0},
    {"Strobe", ChannelType::Shutter, PresetType::Strobe, 0},
    {"Focus", ChannelType::Focus, PresetType::Focus, 0},
    {"Iris", ChannelType::Iris, PresetType::Iris, 0},
    {"Prism", ChannelType::Prism, PresetType::Prism, 2},
    {"CW Prism rotation", ChannelType::PrismRotation, PresetType::PrismRotation, 0},
    {"CCW Prism rotation", ChannelType::PrismRotation, PresetType::PrismRotation, 1},
    {"Prism index", ChannelType::PrismIndex, PresetType::PrismIndex, 0},
    {"Zoom", ChannelType::Zoom, PresetType::Zoom, 0},
    {"CW Gobo rotation", ChannelType::GoboRotation, PresetType::GoboRotation, 0},
    {"CCW Gobo rotation", ChannelType::GoboRotation, PresetType::GoboRotation, 1},
    {"Gobo index", ChannelType::GoboIndex, PresetType::GoboIndex, 0},
};

/// Effect scenes on all channels of one type.
struct DefaultChannelEffect {
    const char *name;
    int channelType;
};
inline constexpr DefaultChannelEffect kDefaultChannelEffects[] = {
    {"Dimmer", ChannelType::Dimmer},
    {"Shutter", ChannelType::Shutter},
    {"Focus", ChannelType::Focus},
    {"Iris", ChannelType::Iris},
    {"Prism", ChannelType::Prism},
    {"Prism rotation", ChannelType::PrismRotation},
    {"Prism index", ChannelType::PrismIndex},
    {"Zoom", ChannelType::Zoom},
    {"Gobo rotation", ChannelType::GoboRotation},
    {"Gobo index", ChannelType::GoboIndex},
};

inline constexpr const char *kDefaultColorEffects[] = {"RGB",          "RGBW",         "Rainbow Short", "Rainbow Long",
                                                       "Random Color", "Random White", "Wave"};
inline constexpr const char *kDefaultMatrixEffects[] = {"Circles", "Wave", "Fountain", "Text", "GIF"};
inline constexpr const char *kDefaultPanTiltShapes[] = {
    "Square", "Circle", "Star", "Cross", "Flower", "Vortex", "Random", "Square phasing", "Circle phasing", "Center"};
