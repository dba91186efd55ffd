#pragma once

#include "common/timeline/blocks.h"
#include "common/timeline/records.h"
#include "grelmo/effects/matrix_selection.h"
#include "grelmo/project/standalone/sa_settings.h"

/// A block as the project stores it. Scene and transition are the project's, or null when they were removed. Only a
/// stand-alone block has settings.
struct CTimeBlockRecord : TimeBlockData, SaSettings {
    explicit CTimeBlockRecord(CTimeBlock::Kind kind = CTimeBlock::Scene) : kind(kind) {}

    CTimeBlock::Kind kind;
    CMatrixScene *scene = nullptr;  // of a scene block, as is the selection
    CMatrixSelection selection;
    CTransition *transition = nullptr;  // of a transition block
};

using CTimeLineTrack = TrackData<CTimeBlockRecord>;

struct CTimeLineData : TimeLineData<CTimeBlockRecord> {
    SaSettings standAlone;  // for the time line as a whole
};

/// The project's time lines, and the state of their window. The window works on blocks of its own (time_blocks.h) and
/// stores them here before a save.
class CTimeLineSet : public TimeShowData<CTimeLineData> {
public:
    /// One empty time line.
    void Reset();

    // The blocks keep their place.
    void ForgetScene(const CMatrixScene &scene);
    void ForgetTransition(const CTransition &transition);

    template <class Act>
    void ForEachBlock(Act act) {
        for (CTimeLineData &timeLine : timeLines) {
            for (CTimeLineTrack &track : timeLine.tracks) {
                for (CTimeBlockRecord &block : track.blocks) {
                    act(block);
                }
            }
        }
    }
};
