#pragma once

#include "grelmo/effects/effect_random.h"
#include "grelmo/effects/patterns/pattern_step.h"

/// The numbers that project files store.
enum class SpacePattern { Random, Circles, Rhombus, Fountain, Headlight, Wave, Hyperbol, Lines };
constexpr int kSpacePatternCount = 8;
constexpr bool IsSpacePattern(int type) {
    return type >= 0 && type < kSpacePatternCount;
}

/// Where a spatial pattern travels; the numbers that project files store.
enum class SpaceDirection { Left, Right, Up, Down, ToFirstStage, ToLastStage };

/// The voxels of a volume along the two cross axes of a direction, and along the direction itself.
struct SpaceExtents {
    static SpaceExtents Of(const QSize &size, int stages, SpaceDirection direction);
    int Largest() const { return std::max({a, b, along}); }

    int a = 0;
    int b = 0;
    int along = 0;
};

/// What the spatial patterns keep from one step to the next.
struct SpacePatternState {
    SpaceExtents extents;
    CEffectRandom random;
    CFountain fountain;
    int curvature = 0;  ///< of the wave, -10 to 10
    bool curvatureRises = false;
};

/// Sets the state up for the pattern and returns its period. Settings that it can't use are adjusted. `stages` are the
/// images into which it is going to paint, all of one size.
int PrepareSpacePattern(PatternSettings &settings, SpaceDirection direction, SpacePatternState &state,
                        std::vector<QImage> &stages);

/// One step of a spatial pattern, and where it goes.
struct SpaceStep : PatternStep {
    SpaceDirection direction;
    SpacePatternState &state;
    std::vector<QImage> &stages;  ///< hold the last frame
};

void PaintSpacePattern(int type, const SpaceStep &step);
