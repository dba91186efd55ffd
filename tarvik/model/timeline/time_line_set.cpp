/*
 * Empties the scene track blocks that point to a given scene: page and scene become null together,
 * while the block itself stays in its track.
 */
#include "tarvik/model/timeline/time_line_set.h"

void CTimeLineSet::ForgetScene(const CScene &scene) {
    for (CTimeLineData &timeLine : timeLines) {
        for (CTimeLineTrack &track : timeLine.tracks) {
            if (track.kind != kSceneTrack) {
                continue;
            }
            for (CTimeBlockData &block : track.blocks) {
                if (block.scene != &scene) {
                    continue;
                }
                block.page = nullptr;
                block.scene = nullptr;
            }
        }
    }
}
