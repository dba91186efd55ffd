#pragma once

#include <QColor>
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

struct TimeLineSettings : TimeLineOptions {
    int length = 0;
};

/// All that is edited on a time line. Its blocks and events name markers and blocks of the same state.
struct TimeLineState {
    TimeMarkers markers;
    TimeLines lines;
    TimeEvents events;
    TimeLineSettings settings;
};

/// Events whose block is on no line are left out.
TimeLineState CopyTimeLine(const TimeMarkers &markers, const TimeLines &lines, const TimeEvents &events,
                           const TimeLineSettings &settings);

/// The scene of a block got another colour. Scenes aren't part of the time line, but this was done there.
struct BlockColor {
    CTimeBlock *block;
    QColor before, after;
};
using BlockColors = std::vector<BlockColor>;

/// The last states of a time line. The newest one is what the window shows, so a history starts with one.
class CTimeLineUndo {
public:
    static constexpr size_t kPoints = 20;

    /// After each edit, and once after loading. What could have been redone is dropped.
    void Add(TimeLineState state);
    /// Belongs to the edit that was added last. The blocks are found by their identities.
    void AddColors(const BlockColors &colors);
    void Clear();
    /// Where it was before the edit that is under way.
    int StartOf(const CTimeBlock &block) const;
    /// For blocks whose scene was deleted or replaced.
    void ForEachBlock(const std::function<void(CTimeBlock &)> &change);
    /// The user lock holds for what an undo brings back, too.
    void SetLocks(bool locked);

    bool CanUndo() const { return current > 0; }
    bool CanRedo() const { return current + 1 < points.size(); }

    struct Step {
        const TimeLineState *state = nullptr;  // to restore from a copy; null for none
        BlockColors colors;                    // that change from `before` to `after`
    };
    Step Undo();
    Step Redo();

private:
    struct Point {
        TimeLineState state;
        BlockColors colors;  // of blocks of this state
    };

    std::vector<Point> points;
    size_t current = 0;  // the point that is shown
};
