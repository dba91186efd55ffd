#pragma once

#include "tarvik/widgets/icon_names.h"

// The names of a skin's pictures. Those of the icons are made from resources/tarvik/icons.txt.

/// In the order of ButtonPieces().
enum class ButtonPiece {
    Effect,
    SceneCover,
    TriggerCover,
    Running,
    DropMark,
    EmptyCell,
    Fading,
    FadingSelected,
    FadingDropMark,
    FadingEmptyCell,
    SubGroupCover,
    SubGroupSelected,
    Corner,
};

/// In the order of SliderPieces(). A groove is three pieces in a row, then its handle.
enum class SliderPiece {
    ValueTop,
    ValueBody,
    ValueBottom,
    ValueTopHeld,
    ValueBottomHeld,
    RangeTop,
    RangeBottom,
    RangeTopHeld,
    RangeBottomHeld,
    ValueHandle,
    LevelLightBlue,
    LevelRed,
    LevelGreen,
    LevelBlue,
    LevelCyan,
    LevelMagenta,
    LevelYellow,
    LevelWhite,
    DmxTop,
    DmxBody,
    DmxBottom,
    DmxHandle,
    ButtonLeft,
    ButtonBody,
    ButtonRight,
    ButtonKnob,
    Spare,
    GrooveLeft,
    GrooveBody,
    GrooveRight,
    GrooveHandle,
    WideLeft,
    WideBody,
    WideRight,
    WideHandle,
    TallTop,
    TallBody,
    TallBottom,
    TallHandle,
    ThumbLeft,
    ThumbMiddle,
    ThumbRight,
    RulerTrack,
    RulerCursor,
    Marker,
    MarkerSelected,
    PauseMarker,
    PauseMarkerSelected,
};

/// Pictures with files of their own, in the order of CommonPictures(); most are the same in all skins.
enum class CommonPicture {
    Logo,
    FilmHoles,
    DeviceButton,
    DeviceButtonSelected,
    DeviceButtonEmpty,
    ChannelsCaption,
    PointCursor,
    PointCursorSelected,
    DraggedTab,
    Lamp,
    Intensity,
    SoundLevel,
    SoundLevelSmall,
    ArrowTail,
    ArrowShaft,
    ArrowTip,
    Warning,
    HorizontalGrip,
    VerticalGrip,
    MultiPresets,
    ColorWheel,
    ColorWheelSmall,
    DipSwitch,
    NineBits,
    TenBits,
    FineMark,
    Block,
    BlockSelected,
    RubberBand,
    SubGroups,
};

/// Pads with four arrows, and full ones with eight, by the arrow that is lit.
enum class DirectionTile {
    Center,
    Up,
    Down,
    Left,
    Right,
    FullCenter,
    FullUp,
    FullDown,
    FullLeft,
    FullRight,
    FullUpLeft,
    FullDownLeft,
    FullUpRight,
    FullDownRight,
};

/// Any picture of a skin, or none: what tables and arguments hold. Each of the names turns into one by itself.
struct SkinPicture {
    enum Set {
        None,
        Of16,
        Of24,
        Of32,
        Of48,
        Of49,
        Of52,
        Of64,
        Of96,
        Of128,
        Options,
        Directions,
        Buttons,
        Sliders,
        Common,
        Count
    };

    constexpr SkinPicture() = default;
    constexpr SkinPicture(Icon16 name) : set(Of16), index(int(name)) {}
    constexpr SkinPicture(Icon24 name) : set(Of24), index(int(name)) {}
    constexpr SkinPicture(Icon32 name) : set(Of32), index(int(name)) {}
    constexpr SkinPicture(Icon48 name) : set(Of48), index(int(name)) {}
    constexpr SkinPicture(Icon49 name) : set(Of49), index(int(name)) {}
    constexpr SkinPicture(Icon52 name) : set(Of52), index(int(name)) {}
    constexpr SkinPicture(Icon64 name) : set(Of64), index(int(name)) {}
    constexpr SkinPicture(Icon96 name) : set(Of96), index(int(name)) {}
    constexpr SkinPicture(Icon128 name) : set(Of128), index(int(name)) {}
    constexpr SkinPicture(OptionsIcon name) : set(Options), index(int(name)) {}
    constexpr SkinPicture(DirectionTile name) : set(Directions), index(int(name)) {}
    constexpr SkinPicture(ButtonPiece name) : set(Buttons), index(int(name)) {}
    constexpr SkinPicture(SliderPiece name) : set(Sliders), index(int(name)) {}
    constexpr SkinPicture(CommonPicture name) : set(Common), index(int(name)) {}

    constexpr explicit operator bool() const { return set != None; }

    Set set = None;
    int index = 0;
};
