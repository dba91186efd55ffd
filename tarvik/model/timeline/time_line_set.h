#pragma once

#include "common/timeline/records.h"
#include "tarvik/model/forward.h"

/// A block of a time line: a scene of a page, or a sound or video file.
struct CTimeBlockData : TimeBlockData {
    CPage *page = nullptr;  // not owned; both null for an empty block
    CScene *scene = nullptr;
    bool holdsAtEnd = false;  // a scene that does so keeps its last levels here too, as it did when it was recorded
};

using CTimeLineTrack = TrackData<CTimeBlockData>;
using CTimeLineData = TimeLineData<CTimeBlockData>;

/// The stored time lines of the show and the state of their window.
class CTimeLineSet : public TimeShowData<CTimeLineData> {
public:
    void Clear() { *this = {}; }
    /// Blocks that play the scene become empty.
    void ForgetScene(const CScene &scene);

    bool isLitByHand = false;  // in the pause: the song's scenes come back with the others, not with their blocks
};
