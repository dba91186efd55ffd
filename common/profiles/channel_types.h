#pragma once

#include <QString>

struct ProfilePolicy;

/// What a DMX channel does on the fixture. Files store the numbers; any number outside the list means Undefined.
namespace ChannelType {
enum : int {
    Undefined,
    Pan,
    Tilt,
    RollerX,
    RollerY,
    ColorWheel,
    ColorWheelRotation,
    Dimmer,
    GoboWheel,
    GoboRotation,
    GoboIndex,
    GoboShake,
    GoboWheelRotation,
    Iris,
    Zoom,
    Shutter,
    Focus,
    Frost,
    Speed,
    Prism,
    PrismRotation,
    PrismIndex,
    Lamp,
    Filter,
    Smoke,
    Red,
    Green,
    Blue,
    Cyan,
    Magenta,
    Yellow,
    White,
    ColorDimmer,
    Macro,
    Control,
    Hue,
    Saturation,
    Value,
    Reset,
    HotWhite,
    Uv,
    Count
};
}

/// "Undef" for an unknown type. Names are stored in profiles, so they are never translated.
QString GetChannelTypeName(int type, const ProfilePolicy &policy);
/// The folder, which must end with a slash, followed by the icon file of the type.
QString GetChannelTypeIcon(int type, const QString &folder, const ProfilePolicy &policy);

/// The filter of file dialogs for profiles.
QString GetProfileFilter();
/// ".op1"
QString GetProfileExtension();

bool IsPositionType(int type);
/// A component of the colour that a head or cell mixes. Hot white and UV count only where the policy knows them.
bool IsColorComponentType(int type, const ProfilePolicy &policy);
/// The channel carries a colour for its lowest and one for its highest level.
bool HasColorRange(int type);
/// The channel carries a parameter range and acts on another channel.
bool HasParameters(int type);
/// Channels of the type may be divided into presets.
bool HasPresets(int type);
/// The presets window offers buttons for the presets of such a channel.
bool HasPresetButtons(int type);

/// The parameter range of a new channel.
struct ParameterRange {
    int minimum = 0;
    int maximum = 100;
};
ParameterRange DefaultParameterRange(int type, const ProfilePolicy &policy);

/// True when a preset of the type sets the parameter of such a channel.
bool IsParameterPreset(int channelType, int presetType);
