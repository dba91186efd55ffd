/*
 * Moves a fader's place to a new level and carries its play along.
 */
#include "common/triggers/fader_move.h"

#include <algorithm>
#include <cstdlib>

void FaderPlace::MoveTo(int next) {
    const auto isNear = [next](int other) { return std::abs(next - other) <= kTremble; };
    const bool isShort = next > 0 && isNear(level);
    // With a play of 50 to 52, a step from 52 to 54 gives 51 to 54.
    lowest = short(isShort ? std::clamp<int>(lowest, next - kTremble, next) : next);
    highest = short(isShort ? std::clamp<int>(highest, next, next + kTremble) : next);
    rest = isNear(rest) ? rest : short(next);
    level = short(next);
}
