/*
 * Keeps whole copies of a time line and an index to the one that is shown. CopyTimeLine makes a
 * copy whose pointers lead to its own markers and blocks; Add puts it behind the shown one, and
 * Undo and Redo move the index and give a pointer into the list, good until the next Add or Clear.
 */
#include "common/timeline/undo.h"

#include <QtCore/QHash>

TimeLineState CopyTimeLine(const TimeMarkers &markers, const TimeLines &lines, const TimeEvents &events,
                           const TimeLineSettings &settings) {
    TimeLineState copy;
    copy.settings = settings;
    QHash<const CTimeMarker *, CTimeMarker *> markerCopies;
    for (const auto &marker : markers) {
        copy.markers.push_back(std::make_unique<CTimeMarker>(*marker));
        markerCopies[marker.get()] = copy.markers.back().get();
    }
    QHash<const CTimeBlock *, CTimeBlock *> blockCopies;
    for (const auto &line : lines) {
        copy.lines.push_back(std::make_unique<CTimeLine>(*line));
        const auto &copies = copy.lines.back()->blocks;
        for (size_t i = 0; i < copies.size(); ++i) {
            // The copied block still names the original's marker, which is why markers are copied
            // first; one that isn't among them becomes null.
            copies[i]->marker = markerCopies.value(copies[i]->marker);
            if (!events.empty()) {
                blockCopies[line->blocks[i].get()] = copies[i].get();
            }
        }
    }
    for (const TimeEvent &event : events) {
        if (CTimeBlock *const block = blockCopies.value(event.block)) {
            copy.events.push_back({block, event.stop});
        }
    }
    return copy;
}

void CTimeLineUndo::Add(TimeLineState state) {
    if (!points.empty()) {
        // With five points and current at 2, three stay and the new one gets index 3.
        points.resize(current + 1);
    }
    points.push_back({std::move(state), {}});
    if (points.size() > kPoints) {
        points.erase(points.begin());
    }
    current = points.size() - 1;
}

void CTimeLineUndo::AddColors(const BlockColors &colors) {
    // Needs an Add before it. The colours are tied to this state's own blocks, as the caller's may
    // be gone by the time of an undo.
    Point &point = points[current];
    ::ForEachBlock(point.state.lines, [&](CTimeBlock &block) {
        for (const BlockColor &color : colors) {
            if (block.identity == color.block->identity) {
                point.colors.push_back({&block, color.before, color.after});
            }
        }
    });
}

void CTimeLineUndo::Clear() {
    points.clear();
    current = 0;
}

int CTimeLineUndo::StartOf(const CTimeBlock &block) const {
    int start = block.start;
    ::ForEachBlock(points[current].state.lines,
                   [&](const CTimeBlock &shown) { start = shown.identity == block.identity ? shown.start : start; });
    return start;
}

void CTimeLineUndo::ForEachBlock(const std::function<void(CTimeBlock &)> &change) {
    for (const Point &point : points) {
        ::ForEachBlock(point.state.lines, change);
    }
}

void CTimeLineUndo::SetLocks(bool locked) {
    for (Point &point : points) {
        point.state.settings.lock = point.state.settings.lockMarker = locked;
    }
}

CTimeLineUndo::Step CTimeLineUndo::Undo() {
    if (!CanUndo()) {
        return {};
    }
    // Colours sit with the point an edit led to: undoing from 3 to 2 takes those of 3, before the
    // index moves, and Redo takes them after it has moved.
    BlockColors colors = points[current].colors;
    for (BlockColor &color : colors) {
        std::swap(color.before, color.after);
    }
    return {&points[--current].state, std::move(colors)};
}

CTimeLineUndo::Step CTimeLineUndo::Redo() {
    if (!CanRedo()) {
        return {};
    }
    ++current;
    return {&points[current].state, points[current].colors};
}
