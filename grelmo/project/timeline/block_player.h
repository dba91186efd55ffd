#pragma once

#include <functional>

#include "common/timeline/play_step.h"
#include "common/timeline/undo.h"
#include "grelmo/project/timeline/time_blocks.h"

/// Lets a project play the scene and transition blocks of one time line. What it shows follows from the time alone,
/// however that was reached: a transition stands where the time line stands, also in a pause. Call it before the
/// project's tick. The lines must be linked (LinkBlocks); no block is remembered between calls.
class CBlockPlayer {
public:
    explicit CBlockPlayer(CProject &project) : project(project) {}

    void Play(const TimeLines &lines, const PlayStep &step);
    /// In a pause, after blocks that play were changed.
    void PlayAgain(const TimeLines &lines) { Play(lines, {last.to, last.to, last.limit, false}); }
    /// Brings the transitions that are on their way to that time, without entering or leaving a block.
    void MoveTransitions(int ms);
    /// The time line has stopped: transitions go to their end by themselves, and scenes that stay are the user's.
    void Release(const TimeLines &lines);
    /// Before a block that plays is deleted or loses its scene.
    void Stop(const TimeLines &lines, CSceneTimeBlock &block);

    /// Whether a block of the lines plays that item.
    static bool Holds(const TimeLines &lines, PlayItemId item);
    /// Asked before an item is stopped: other time lines may play the same scene at the same place.
    std::function<bool(PlayItemId)> isHeldElsewhere;

private:
    /// An item that a transition block brings in or takes away.
    struct Fade {
        PlayItemId item;
        int start;  // of the block
    };

    void FindDue(const TimeLines &lines, const PlayStep &step);
    void Leave(CSceneTimeBlock &block, bool isSeek);
    void StartDue();
    void TakeOverDue();
    void Raise(CSceneRenderer &item);
    void Remove(PlayItemId item);
    template <class Act>
    void ForEachFade(Act act);
    void HandOutTransitions(const PlayStep &step);
    void HandOut(const CSceneTimeBlock &block, const CTransitionTimeBlock &transition, bool comesIn, int limit);

    CProject &project;
    PlayStep last;
    std::vector<CSceneTimeBlock *> due, leaving;  // of one step; kept for their room
    std::vector<Fade> fades;
};
