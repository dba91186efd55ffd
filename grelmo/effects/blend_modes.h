#pragma once

#include <QPainter>

/// How an effect or scene is laid over what plays beneath it, in the order in which windows list the modes.
/// QPainter::CompositionMode_SourceOver, which isn't listed, stands for no blending.
struct BlendMode {
    const char *name;
    QPainter::CompositionMode mode;
};
inline constexpr BlendMode kBlendModes[] = {
    {"Multiply", QPainter::CompositionMode_Multiply},
    {"Darken", QPainter::CompositionMode_Darken},
    {"Lighten", QPainter::CompositionMode_Lighten},
    {"Color Dodge", QPainter::CompositionMode_ColorDodge},
    {"Color Burn", QPainter::CompositionMode_ColorBurn},
    {"Hard Light", QPainter::CompositionMode_HardLight},
    {"Soft Light", QPainter::CompositionMode_SoftLight},
    {"Difference", QPainter::CompositionMode_Difference},
    {"Exclusion", QPainter::CompositionMode_Exclusion},
    {"Plus", QPainter::CompositionMode_Plus},
    {"Screen", QPainter::CompositionMode_Screen},
    {"Overlay", QPainter::CompositionMode_Overlay},
    {"Source In", QPainter::CompositionMode_SourceIn},
    {"Destination In", QPainter::CompositionMode_DestinationIn},
    {"Source Out", QPainter::CompositionMode_SourceOut},
    {"Destination Out", QPainter::CompositionMode_DestinationOut},
    {"Source A Top", QPainter::CompositionMode_SourceAtop},
    {"Destination A Top", QPainter::CompositionMode_DestinationAtop},
};
inline constexpr int kBlendModeCount = sizeof(kBlendModes) / sizeof(kBlendModes[0]);

/// The row of a mode, or -1 for one that isn't listed.
constexpr int GetBlendModeRow(int mode) {
    for (int row = 0; row < kBlendModeCount; ++row) {
        if (kBlendModes[row].mode == mode) {
            return row;
        }
    }
    return -1;
}
static_assert(GetBlendModeRow(QPainter::CompositionMode_Plus) == 9);
static_assert(GetBlendModeRow(QPainter::CompositionMode_SourceOver) == -1);
