#pragma once

#include <QString>

struct ProfilePolicy;

/// What choosing a preset does on the fixture. Files store the numbers; any number outside the list means Undefined.
/// Where two types share a name, the plain one stores a range and the one ending in Value a single value.
namespace PresetType {
enum : int {
    Undefined,
    Color,
    HalfColor,
    ColorWheelRotation,
    Dimmer,
    DimmerValue,
    DimmerPulse,
    Gobo,
    GoboRotation,
    GoboIndex,
    GoboShake,
    GoboWheelRotation,
    Iris,
    IrisValue,
    IrisPulse,
    Zoom,
    ZoomValue,
    LampOn,
    LampOff,
    ShutterOpen,
    ShutterClosed,
    Strobe,
    Flash,
    BlackoutMoving,
    Focus,
    FocusValue,
    Frost,
    FrostValue,
    Speed,
    SpeedTracking,
    SpeedValue,
    Prism,
    PrismRotation,
    PrismIndex,
    Filter,
    FilterValue,
    Roller,
    Smoke,
    SmokeValue,
    FrostPulse,
    ZoomPulse,
    Pattern,
    Pan,
    Tilt,
    Laser,
    RollingX,
    RollingY,
    RollingZ,
    RollingIndexX,
    RollingIndexY,
    RollingIndexZ,
    ColorRolling,
    BlackoutColor,
    BlackoutGobo,
    HalfColorJump,
    PanRotation,
    TiltRotation,
    Count
};
}

/// "Undef" for an unknown type. Names are stored in profiles, so they are never translated.
QString GetPresetTypeName(int type);
/// The picture of a preset, relative to the program folder. The variant is the preset's effect type: 0 turns clockwise
/// or opens, 1 turns back or closes, any other does both.
QString GetPresetTypeIcon(int type, int variant);

/// The fields that a preset type stores besides its name, picture and DMX range, in the order of the file.
/// A profile's reader and writer follow the same row.
struct PresetFields {
    enum Flag : int {
        None = 0,
        /// The function of a gobo or prism; the range and rotation follow only when it is above 0.
        Function = 1 << 0,
        Target = 1 << 1,
        ParamMin = 1 << 2,
        ParamMax = 1 << 3,
        EffectType = 1 << 4,
        PrismType = 1 << 5,
        FirstColor = 1 << 6,
        /// The effect type counts the colours, of which at least two are stored.
        Colors = 1 << 7,
    };
};
int GetPresetFields(int type);

/// The parameters of a new preset; without a maximum, the preset keeps the one that it has.
struct PresetParameters {
    int minimum = 0;
    int maximum = 100;
    bool hasMaximum = true;
};
PresetParameters DefaultPresetParameters(int type, int beamOpening, const ProfilePolicy &policy);
