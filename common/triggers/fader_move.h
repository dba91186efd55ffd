#pragma once

#include <array>

#include "common/base/universe.h"

/// Levels that a fader may send while it stands still are no further apart than this.
constexpr int kTremble = 3;

/// Where a fader, or a button that sends levels, stands. It has some play: the levels among which it trembled last.
struct FaderPlace {
    short level = -1;  ///< -1 before it has said anything
    short lowest = level, highest = level;

    /// A short way only pushes the play along. A jump is meant, and so is the lower end.
    void MoveTo(int next);
};

struct FaderMove {
    FaderPlace before, now;
};
using UniverseMoves = std::array<FaderMove, kUniverseChannels>;
