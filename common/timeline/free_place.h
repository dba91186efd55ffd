#pragma once

#include "common/timeline/blocks.h"

/// A block on its way to another start.
struct MovingBlock {
    const CTimeLine *line;
    const CTimeBlock *block;
    int start;
};

/// By how much all of them have to give way, best by nothing: they start at 0 or later, and `apart` from `limit` and
/// from the starts of all blocks that rest, since of two that start together one would be hidden.
int ShiftToFreePlace(const std::vector<MovingBlock> &moving, int limit, int apart);
