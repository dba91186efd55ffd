/*
 * Turns mouse positions into new starts and lengths for the selected blocks. The constructor notes
 * the time under the press and where each block started; MoveTo then chooses between moving one
 * block, several, or an edge, and has the lines updated. Moves of whole blocks are reckoned from
 * the noted starts, so snapping at one mouse position doesn't add up with the next. Those starts
 * are matched by index, which requires the selection to keep its blocks and their order during the
 * drag.
 */
#include "common/windows/timeline/editing/block_drag.h"

#include "common/widgets/ruler/time_scale.h"

namespace {

// Counted on the screen, so the same distance covers less time the further the view is zoomed in.
constexpr int kSnapPixels = 10;

}  // namespace

CBlockDrag::CBlockDrag(CLineEditor &editor, const CTimeScaleCtrl &scale, Part part, int pressX)
    : editor(editor), scale(scale), part(part), pressTime(scale.View().TimeAt(pressX)) {
    for (const CBlockSelection::Entry &entry : editor.Selection().Entries()) {
        pressStarts.push_back(entry.block->start);
    }
}

void CBlockDrag::MoveTo(int x, CTimeLine *line) {
    const CBlockSelection &selection = editor.Selection();
    if (part == Part::Whole && selection.Entries().size() > 1) {
        return MoveAll(x);
    }
    const CTimeLine *const from = selection.Current().line;
    // A block changes lines only from one scene track to another. Over anything else it goes on
    // moving within its own line.
    if (part == Part::Whole && line && line != from && line->kind == kSceneTrack && from->kind == kSceneTrack) {
        editor.MoveCurrentBlock(*line);
    }
    // Fetched again, because MoveCurrentBlock may have put the block into another line.
    const CBlockSelection::Entry current = selection.Current();
    const auto move = part == Part::Start ? &CBlockDrag::MoveStart
                      : part == Part::End ? &CBlockDrag::MoveEnd
                                          : &CBlockDrag::MoveOne;
    (this->*move)(*current.block, *current.line, x);
    editor.UpdateLine(*current.line);
}

void CBlockDrag::MoveOne(CTimeBlock &block, const CTimeLine &line, int x) {
    // Keeps the grabbed point under the mouse: a block from 5000, pressed at 5400 and dragged to
    // 6400, wants to start at 6000. Snapping is then measured from that start and not from the
    // mouse.
    const int wanted = pressStarts.front() + scale.View().TimeAt(x) - pressTime;
    Place(block, line, scale.View().ToX(wanted), WholeTimeSteps(wanted), scale.View().Length());
}

/// On a marker or at the end of another block, if it can start there, else where it is `wanted`.
void CBlockDrag::Place(CTimeBlock &block, const CTimeLine &line, int x, int wanted, int latest) {
    // A place is free if the block would need no shift there.
    const auto canStart = [&](int ms) {
        return ms <= latest && ShiftToFreePlace({{&line, &block, ms}}, scale.View().Length(), kTimeStepMs) == 0;
    };
    CTimeMarker *const marker = MarkerNear(x);
    const std::optional<int> end = EndNear(block, line, x);
    // A marker goes before a neighbour's end. Without a fitting marker the old tie is cleared, so
    // the block doesn't stay bound to a marker it has left.
    block.marker = marker && canStart(marker->time) ? marker : nullptr;
    if (block.marker) {
        block.start = marker->time;
    } else if (end && canStart(*end)) {
        block.start = *end;
    } else {
        block.start = wanted + editor.ShiftToSee({{&line, &block, wanted}});
    }
}

void CBlockDrag::MoveStart(CTimeBlock &block, const CTimeLine &line, int x) {
    const int latest = block.LatestStart(scale.View().Length());
    const int wanted = std::max(std::min(scale.View().TimeAt(x), latest), line.EarliestStart(block));
    // Read before Place changes the start, so that the end can stay where it is: a block from 2000
    // to 8000 whose start moves to 3000 gets a length of 5000. A length of zero or less is kept as
    // it is.
    const int end = block.start + block.length;
    Place(block, line, x, wanted, latest);  // it may snap past its neighbour's start, but never past its own end
    if (block.length > 0) {
        block.length = std::max(end - block.start, kTimeStepMs);
    }
}

void CBlockDrag::MoveEnd(CTimeBlock &block, const CTimeLine &line, int x) {
    const int latest = line.LatestEnd(block, scale.View().Length());
    int end = std::min(scale.View().TimeAt(x), latest);
    if (const CTimeMarker *marker = MarkerNear(x)) {
        end = marker->time;
    } else {
        block.marker = nullptr;
        end = IsNear(latest, x) ? latest : end;
    }
    // Dragging the end to 3000 when the block starts at 4000 would give -1000; one step remains
    // instead.
    block.length = std::max(end - block.start, kTimeStepMs);
}

void CBlockDrag::MoveAll(int x) {
    const int way = scale.View().TimeAt(x) - pressTime;
    const auto &entries = editor.Selection().Entries();
    std::vector<MovingBlock> moving;
    for (size_t i = 0; i < entries.size(); ++i) {
        moving.push_back({entries[i].line, entries[i].block, pressStarts[i] + way});
    }
    // One shift for the whole group keeps the distances: with a way of 1000 and a shift of -200,
    // each block lands 800 after its pressed start.
    const int shift = editor.ShiftToSee(moving);
    for (size_t i = 0; i < entries.size(); ++i) {
        entries[i].block->start = moving[i].start + shift;
        entries[i].block->marker = nullptr;
    }
    for (CTimeLine *line : editor.Selection().Lines()) {
        editor.UpdateLine(*line);
    }
}

bool CBlockDrag::IsNear(int ms, int x) const {
    // A time outside the visible part attracts nothing, however close its pixel would be.
    return scale.View().Contains(ms) && std::abs(scale.View().ToX(ms) - x) <= kSnapPixels;
}

CTimeMarker *CBlockDrag::MarkerNear(int x) const {
    // The first marker in range wins, even if a later one is nearer.
    for (const auto &marker : scale.Markers().markers) {
        if (IsNear(marker->time, x)) {
            return marker.get();
        }
    }
    return nullptr;
}

std::optional<int> CBlockDrag::EndNear(const CTimeBlock &block, const CTimeLine &line, int x) const {
    for (const auto &other : line.blocks) {
        // An end that the dragged block itself cuts would go with it, and hold it back.
        const int end = other->stop == block.start ? other->OwnEnd() : other->stop;
        // The block must not snap to its own end, and an end of zero or less is no place to snap
        // to.
        if (other.get() != &block && end > 0 && IsNear(end, x)) {
            return end;
        }
    }
    return {};
}
