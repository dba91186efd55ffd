/*
 * Tells where each slider piece lies in its sheet, so that the skin can cut them out and find them
 * by number.
 */
#pragma once

#include <QRect>

/// The pieces of "Sliders.png". Whoever draws the sheet reads their places here too.
enum class SliderPiece {
    ThumbLeft,
    ThumbMiddle,
    ThumbRight,
    RulerTrack,
    RulerCursor,
    Marker,
    MarkerSelected,
    PauseMarker,
    PauseMarkerSelected,
    VideoMark,
    VideoMarkSelected,
    RoundHandle,
    GrooveLeft,
    GrooveBody,
    GrooveRight,
    GrooveHandle,
};

// In the order of SliderPiece, each as left, top, width and height: RoundHandle is number 11,
// hence {48, 48, 46, 46}.
inline constexpr QRect kSliderPieces[] = {
    {0, 0, 20, 15},   {20, 0, 20, 15},  {40, 0, 20, 15},  {0, 16, 20, 15},  {32, 16, 21, 22}, {0, 32, 16, 20},
    {16, 32, 16, 20}, {0, 64, 16, 20},  {16, 64, 16, 20}, {64, 0, 16, 24},  {80, 0, 16, 24},  {48, 48, 46, 46},
    {0, 96, 16, 20},  {16, 96, 16, 20}, {32, 96, 16, 20}, {48, 96, 16, 20},
};
