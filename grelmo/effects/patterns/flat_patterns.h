#pragma once

#include <QtCore/QPoint>

#include "grelmo/effects/effect_random.h"
#include "grelmo/effects/patterns/pattern_step.h"

/// The numbers that project files store. The last four run along the patch order of the pixels.
enum class FlatPattern {
    Gradient,
    Circles,
    Rhombus,
    Fountain,
    Headlight,
    BorderLines,
    Wave,
    Lines,
    Ellipse,
    Bubbles,
    Grid,
    Checkerboard,
    Tubes,
    Stack,
    Curtain,
    Divisions,
    Rainbow,
    PatchWave,
    HalfWave,
    Random,
};
constexpr int kFlatPatternCount = 20;
constexpr bool IsFlatPattern(int type) {
    return type >= 0 && type < kFlatPatternCount;
}

/// What the flat patterns know of their area, and what they keep from one step to the next.
struct FlatPatternState {
    struct Bubble {
        QPoint centre;
        int motion = 0;  ///< steps that it has swayed to one side; the sign says which
    };

    std::vector<QPoint> patchOrder;
    CEffectRandom random;
    CFountain fountain;
    std::array<Bubble, 25> bubbles;
    int ink = 0;             ///< the colour whose turn it is
    int cellSize = 0;        ///< of the divisions
    int blockEnd = -1;       ///< of the block that falls, counted from where it came
    int stackTop = 0;        ///< the last free place before the stack
    std::vector<QRgb> line;  ///< of patterns that are the same across; the stack stays in it
    std::vector<bool> taken;
};

/// Sets the state up for the pattern and returns its period. Settings that it can't use are adjusted. `frame` is the
/// one into which it is going to paint.
int PrepareFlatPattern(PatternSettings &settings, bool vertical, FlatPatternState &state, const Pixels &frame);

/// One step of a flat pattern, and where it goes.
struct FlatStep : PatternStep {
    bool vertical;
    int steps;  ///< since the last frame
    FlatPatternState &state;
    Pixels frame;  ///< holds the last frame
};

void PaintFlatPattern(int type, const FlatStep &step);
