#include "common/timeline/undo.h"

#include <QtCore/QHash>

namespace {

/// Copies everything and lets the copies name each other as the originals do.
void CopyTimeLine(const TimeMarkers &markers, const TimeLines &lines, const TimeEvents &events, TimeMarkers &newMarkers,
                  TimeLines &newLines, TimeEvents &newEvents) {
    newEvents.clear();
    newLines.clear();
    newMarkers.clear();
    QHash<const CTimeMarker *, CTimeMarker *> markerCopies;
    for (const auto &marker : markers) {
        newMarkers.push_back(std::make_unique<CTimeMarker>(*marker));
        markerCopies[marker.get()] = newMarkers.back().get();
    }
    QHash<const CTimeBlock *, CTimeBlock *> blockCopies;
    for (const auto &line : lines) {
        newLines.push_back(std::make_unique<CTimeLine>(*line));
        const auto &copies = newLines.back()->blocks;
        for (size_t i = 0; i < copies.size(); ++i) {
            copies[i]->marker = markerCopies.value(copies[i]->marker);
            blockCopies[line->blocks[i].get()] = copies[i].get();
        }
    }
    for (const TimeEvent &event : events) {
        if (CTimeBlock *const block = blockCopies.value(event.block)) {
            newEvents.push_back({block, event.stop});
        }
    }
}

}  // namespace

CTimeLineUndoPoint::CTimeLineUndoPoint(const TimeMarkers &markers, const TimeLines &lines, const TimeEvents &events) {
    CopyTimeLine(markers, lines, events, this->markers, this->lines, this->events);
}

void CTimeLineUndoPoint::Restore(TimeMarkers &markers, TimeLines &lines, TimeEvents &events) const {
    CopyTimeLine(this->markers, this->lines, this->events, markers, lines, events);
}

void CTimeLineUndo::Add(const TimeMarkers &markers, const TimeLines &lines, const TimeEvents &events) {
    if (!points.empty()) {
        points.resize(current + 1);
    }
    points.push_back(std::make_unique<CTimeLineUndoPoint>(markers, lines, events));
    if (points.size() > kPoints) {
        points.erase(points.begin());
    }
    current = points.size() - 1;
}

void CTimeLineUndo::Clear() {
    points.clear();
    current = 0;
}

void CTimeLineUndo::ForEachBlock(const std::function<void(CTimeBlock &)> &change) {
    for (const auto &point : points) {
        ::ForEachBlock(point->Lines(), change);
    }
}

const CTimeLineUndoPoint *CTimeLineUndo::Undo() {
    return CanUndo() ? points[--current].get() : nullptr;
}

const CTimeLineUndoPoint *CTimeLineUndo::Redo() {
    return CanRedo() ? points[++current].get() : nullptr;
}
