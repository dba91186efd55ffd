#pragma once

#include "grelmo/project/timeline/time_line_set.h"

// Short ways to fill a stored time line. Times are in ms.

inline CTimeBlockRecord &AddBlock(CTimeLineTrack &track, CTimeBlock::Kind kind, int start, int length) {
    CTimeBlockRecord &block = track.blocks.emplace_back(kind);
    block.start = start;
    block.length = length;
    block.stop = start + length;
    return block;
}

/// As the first track, with a block for each start and length.
inline void AddStandAloneTrack(CTimeLineData &timeLine, const std::vector<std::pair<int, int>> &blocks) {
    CTimeLineTrack &track = *timeLine.tracks.emplace(timeLine.tracks.begin());
    track.name = "Stand Alone";
    track.kind = kStandAloneTrack;
    for (const auto &[start, length] : blocks) {
        AddBlock(track, CTimeBlock::StandAlone, start, length);
    }
}
