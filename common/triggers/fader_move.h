#pragma once

#include <array>

#include "common/base/universe.h"

/// Levels that a fader may send while it stands still are no further apart than this.
constexpr int kTremble = 3;

/// Where a fader, or a button that sends levels, stands. It has some play: the levels among which it trembled last.
struct FaderPlace {
    short level = -100;  ///< near none before it has said anything
    short lowest = level, highest = level;
    short rest = level;  ///< the last one that was more than trembling

    /// A short way only pushes the play along. A jump is meant, and so is the lower end.
    void MoveTo(int next);
};

struct FaderMove {
    FaderPlace before, now;

    /// Pads send the same level again and again; one that trembles differs by a step or two.
    bool IsMeant() const { return now.level == before.level || now.rest != before.rest; }
};
using UniverseMoves = std::array<FaderMove, kUniverseChannels>;
