#pragma once

#include "common/timeline/blocks.h"

/// One move of the play position, as the blocks see it.
struct PlayStep {
    /// Whether the block is to play now. One that lies wholly within the step, because the tick came late, plays until
    /// the next step.
    bool Reaches(const CTimeBlock &block) const { return block.IsActiveAt(to, limit) || Enters(block); }
    bool Enters(const CTimeBlock &block) const { return !isSeek && block.start > from && block.start <= to; }

    int from = 0, to = 0;    // ms
    int limit = -1;          // the length of the time line
    bool isSeek = false;     // a jump: what lies between doesn't play
    bool isRestart = false;  // the first after one, in a pause: what a hand had changed stays so
};
