#include "common/triggers/fader_move.h"

#include <algorithm>
#include <cstdlib>

void FaderPlace::MoveTo(int next) {
    const bool isShort = level >= 0 && next > 0 && std::abs(next - level) <= kTremble;
    lowest = short(isShort ? std::clamp<int>(lowest, next - kTremble, next) : next);
    highest = short(isShort ? std::clamp<int>(highest, next, next + kTremble) : next);
    level = short(next);
}
