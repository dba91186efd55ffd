#pragma once

#include "grelmo/widgets/icon_names.h"
#include "grelmo/widgets/slider_pieces.h"

// The names of the skin's pictures. Those of the icons are made from resources/grelmo/icons.txt.

/// Pads with four, two and eight arrows, by the arrow that is lit.
enum class DirectionTile {
    None,
    Up,
    Down,
    Left,
    Right,
    TwoWayLeft,
    TwoWayRight,
    FullCenter = 9,
    FullUp,
    FullDown,
    FullLeft,
    FullRight,
    FullUpLeft,
    FullDownLeft,
    FullUpRight,
    FullDownRight,
};

/// The pad in the corner of a matrix view, by the key that is held.
enum class NavigationTile { None, Center, Up, Down, Left, Right };

/// Nth(ShaderTile::First, number - 1) is a still of that shader.
enum class ShaderTile { First };

/// Pictures with files of their own.
enum class CommonPicture {
    Logo,
    Warning,
    FilmHoles,
    SoundLevel,
    SoundLevelSmall,
    DraggedTab,
    PointCursor,
    PointCursorSelected,
    ColorWheel,
    DeviceButton,
    DeviceButtonSelected,
    DeviceButtonEmpty,
    KeyPanel,
    WheelPanel,
    Digits,
    SwitchOn,
    SwitchOff,
    RubberBand,
    FineMark,
    Tap,
    RgbMatrix,
    RgbwMatrix,
    DraggedStep,
};

/// Any picture of the skin, or none: what tables and arguments hold. Each of the names turns into one by itself.
struct SkinPicture {
    enum Set {
        None,
        Of16,
        Of24,
        Of32,
        Of48,
        Of52,
        Of60,
        Of64x32,
        Of64,
        Of76,
        Of128,
        Effects,
        Directions,
        Transitions,
        Objects,
        Faces,
        DeviceKeys,
        Navigation,
        Shaders,
        Sliders,
        Common,
        Count
    };

    constexpr SkinPicture() = default;
    constexpr SkinPicture(Icon16 name) : set(Of16), index(int(name)) {}
    constexpr SkinPicture(Icon24 name) : set(Of24), index(int(name)) {}
    constexpr SkinPicture(Icon32 name) : set(Of32), index(int(name)) {}
    constexpr SkinPicture(Icon48 name) : set(Of48), index(int(name)) {}
    constexpr SkinPicture(Icon52 name) : set(Of52), index(int(name)) {}
    constexpr SkinPicture(Icon60 name) : set(Of60), index(int(name)) {}
    constexpr SkinPicture(Icon64x32 name) : set(Of64x32), index(int(name)) {}
    constexpr SkinPicture(Icon64 name) : set(Of64), index(int(name)) {}
    constexpr SkinPicture(Icon76 name) : set(Of76), index(int(name)) {}
    constexpr SkinPicture(Icon128 name) : set(Of128), index(int(name)) {}
    constexpr SkinPicture(EffectTile name) : set(Effects), index(int(name)) {}
    constexpr SkinPicture(DirectionTile name) : set(Directions), index(int(name)) {}
    constexpr SkinPicture(TransitionTile name) : set(Transitions), index(int(name)) {}
    constexpr SkinPicture(ObjectTile name) : set(Objects), index(int(name)) {}
    constexpr SkinPicture(FaceTile name) : set(Faces), index(int(name)) {}
    constexpr SkinPicture(DeviceKey name) : set(DeviceKeys), index(int(name)) {}
    constexpr SkinPicture(NavigationTile name) : set(Navigation), index(int(name)) {}
    constexpr SkinPicture(ShaderTile name) : set(Shaders), index(int(name)) {}
    constexpr SkinPicture(SliderPiece name) : set(Sliders), index(int(name)) {}
    constexpr SkinPicture(CommonPicture name) : set(Common), index(int(name)) {}

    constexpr explicit operator bool() const { return set != None; }

    Set set = None;
    int index = 0;
};
