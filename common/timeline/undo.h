#pragma once

#include <functional>

#include "common/timeline/blocks.h"

using TimeMarkers = std::vector<std::unique_ptr<CTimeMarker>>;
using TimeLines = std::vector<std::unique_ptr<CTimeLine>>;

template <class Change>
void ForEachBlock(const TimeLines &lines, Change &&change) {
    for (const auto &line : lines) {
        for (const auto &block : line->blocks) {
            change(*block);
        }
    }
}

/// An entry of the recorder's list of blocks that the user starts and stops while a time line plays.
struct TimeEvent {
    CTimeBlock *block = nullptr;
    bool stop = false;  // the end of the block, not its start
};
/// Each time line has a list of its own.
using TimeEvents = std::vector<TimeEvent>;

/// A copy of all that is edited on a time line. Its blocks and events name the copied markers and blocks, never those
/// of the window.
class CTimeLineUndoPoint {
public:
    CTimeLineUndoPoint(const TimeMarkers &markers, const TimeLines &lines, const TimeEvents &events);

    /// Replaces what the window shows by copies; the point can be restored again. Events whose block was on no line are
    /// left out.
    void Restore(TimeMarkers &markers, TimeLines &lines, TimeEvents &events) const;
    const TimeLines &Lines() const { return lines; }

private:
    TimeMarkers markers;
    TimeLines lines;
    TimeEvents events;
};

/// The last states of a time line. The newest point is what the window shows, so a history starts with one.
class CTimeLineUndo {
public:
    static constexpr size_t kPoints = 20;

    /// After each edit, and once after loading. What could have been redone is dropped.
    void Add(const TimeMarkers &markers, const TimeLines &lines, const TimeEvents &events);
    void Clear();
    /// For blocks whose scene was deleted or replaced.
    void ForEachBlock(const std::function<void(CTimeBlock &)> &change);

    bool CanUndo() const { return current > 0; }
    bool CanRedo() const { return current + 1 < points.size(); }
    /// The point to restore, null for none.
    const CTimeLineUndoPoint *Undo();
    const CTimeLineUndoPoint *Redo();

private:
    std::vector<std::unique_ptr<CTimeLineUndoPoint>> points;
    size_t current = 0;  // the point that is shown
};
