/*
 * Carries out the edits of a time line and keeps what hangs on them in step: ends, events,
 * selection, marker links and undo points. Changes of blocks end in UpdateLine or Refresh, which
 * work out the ends, sort the events again and tell the listeners. Commit then stores a copy of
 * the whole state in the history. Load, Undo and Redo share Replace, which exchanges all lines,
 * markers and events at once. Selection and clipboard hold plain pointers into the lines, so they
 * have to let go before a line or block is deleted.
 */
#include "common/windows/timeline/editing/line_editor.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "common/widgets/ruler/time_scale.h"
#include "common/windows/timeline/time_line_host.h"

namespace {

constexpr int kNewBlocksInView = 10;
constexpr int kLeastSeenPixels = 5;  // of a block that another one covers

auto FindBlock(CTimeLine &line, const CTimeBlock *block) {
    return std::find_if(line.blocks.begin(), line.blocks.end(),
                        [block](const auto &own) { return own.get() == block; });
}

/// There is one player for music and one for video, but an import may have brought a second line for each.
void JoinMediaLines(TimeLines &lines) {
    QHash<int, CTimeLine *> firstOfKind;
    for (auto &line : lines) {
        if (!line->IsMedia()) {
            continue;
        }
        // The first line of a kind stays where it is and takes in the blocks of later ones: music,
        // scenes, music becomes music, scenes. The blocks keep their addresses, as only their
        // owning pointers move.
        if (CTimeLine *first = firstOfKind.value(line->kind)) {
            std::move(line->blocks.begin(), line->blocks.end(), std::back_inserter(first->blocks));
            line.reset();
        } else {
            firstOfKind.insert(line->kind, line.get());
        }
    }
    // Emptied places are taken out after the loop, because erasing within it would upset the
    // iteration.
    EraseIf(lines, [](const auto &line) { return !line; });
}

}  // namespace

CLineEditor::CLineEditor(CTimeScaleCtrl &scale, TimeLineHost &host) : scale(scale), host(host) {
    // Several calls of CommitSoon restart the same timer and so end in one Commit.
    commitTimer.setSingleShot(true);
    connect(&commitTimer, &QTimer::timeout, this, &CLineEditor::Commit);
    connect(&scale, &CTimeScaleCtrl::undoPoint, this, &CLineEditor::Commit);
    connect(&scale, &CTimeScaleCtrl::markerChanged, this, &CLineEditor::FollowMarkers);
    // The blocks stay when their markers go, but must not keep pointers to them.
    connect(&scale, &CTimeScaleCtrl::markersRemoved, this, [this](const QVector<CTimeMarker *> &removed) {
        ForEachBlock([&removed](CTimeBlock &block) {
            if (removed.contains(block.marker)) {
                block.marker = nullptr;
            }
        });
    });
}

// --- The whole

void CLineEditor::Load(const TimeLineOptions &newOptions, TimeLines newLines, TimeMarkers markers) {
    options = newOptions;
    history.Clear();
    JoinMediaLines(newLines);
    Replace(std::move(newLines), std::move(markers), {});
    // Not Commit, since loading is no modification. This first point is the state that undoing can
    // go back to at the furthest.
    AddUndoPoint();
}

// The order matters: listeners and HandOver need the old blocks alive beside the new ones, and
// selection and clipboard have to drop their pointers before the old lines are deleted by the
// assignment. An undo therefore empties the clipboard too. Without any line a scene line is added,
// so there is at least one afterwards.
void CLineEditor::Replace(TimeLines newLines, TimeMarkers markers, TimeEvents newEvents) {
    emit replacing(markers);
    HandOver(newLines);
    selection.Clear();
    clipboard.clear();
    events.Set(std::move(newEvents));
    lines = std::move(newLines);
    scale.SetMarkers(std::move(markers));
    if (lines.empty()) {
        InsertSceneLine(0);
    }
    LinkBlocksToMarkers();
    Refresh();
    emit linesChanged();
    emit selectionChanged();
    emit replaced();
}

/// What plays, in a pause, goes on in the copy of its block, or stops with it.
void CLineEditor::HandOver(const TimeLines &newLines) {
    std::vector<std::pair<CTimeBlock *, CTimeBlock *>> goingOn;
    ForEachBlock([&](CTimeBlock &old) {
        if (!old.playing) {
            return;
        }
        // The copy is another object at another address, so the two are matched by identity. If
        // none is found, or it would play something else, the old block is announced as going.
        CTimeBlock *copy = nullptr;
        ::ForEachBlock(newLines, [&](CTimeBlock &block) { copy = block.identity == old.identity ? &block : copy; });
        if (copy && copy->PlaysSame(old)) {
            goingOn.emplace_back(copy, &old);
        } else {
            emit blockGoing(old);
        }
    });
    // The copies take over after the loop, when all blocks that stop have been announced.
    for (const auto &[copy, old] : goingOn) {
        copy->GoOnFor(*old);
    }
}

CTimeLine *CLineEditor::LineOfKind(int kind) const {
    const auto found =
        std::find_if(lines.begin(), lines.end(), [kind](const auto &line) { return line->kind == kind; });
    return found == lines.end() ? nullptr : found->get();
}

int CLineEditor::ContentEnd() const {
    int end = 0;
    for (const auto &line : lines) {
        end = std::max(end, line->End(scale.View().Length()));
    }
    return end;
}

void CLineEditor::ForEachBlock(const std::function<void(CTimeBlock &)> &change) {
    ::ForEachBlock(lines, change);
}

void CLineEditor::ForEachCopy(const std::function<void(CTimeBlock &)> &change) {
    // Undo points and clipboard hold clones of their own, which a change to the shown blocks does
    // not reach.
    ForEachBlock(change);
    history.ForEachBlock(change);
    for (const Copied &copied : clipboard) {
        change(*copied.block);
    }
}

void CLineEditor::Refresh() {
    for (const auto &line : lines) {
        line->UpdateEnds();
    }
    events.Resort();
    // A second loop, so that a listener finds the ends of all lines and the order of the events up
    // to date, whichever line it is told about first.
    for (const auto &line : lines) {
        emit lineUpdated(*line);
    }
}

void CLineEditor::SetLocks(bool locked) {
    options.lock = options.lockMarker = locked;
    // Restore takes the options from the undo point, so the stored ones need the same lock.
    history.SetLocks(locked);
}

void CLineEditor::TakeOptions() {
    scale.SetMarkersLocked(options.lockMarker);
    emit optionsChanged();
}

// --- Lines

CTimeLine &CLineEditor::InsertLine(int index, std::unique_ptr<CTimeLine> line) {
    const bool isInside = index >= 0 && index < int(lines.size());
    // The reference is to the line itself, not to its place in the list, so it stays valid when
    // other lines are inserted or moved.
    CTimeLine &inserted = **lines.insert(isInside ? lines.begin() + index : lines.end(), std::move(line));
    emit linesChanged();
    return inserted;
}

CTimeLine &CLineEditor::InsertSceneLine(int index) {
    // Media lines don't count: with two scene lines and one for music, the new one is number 3.
    const auto others = std::count_if(lines.begin(), lines.end(), [](const auto &line) { return !line->IsMedia(); });
    return InsertLine(index, std::make_unique<CTimeLine>(tr("Line %1").arg(others + 1), kSceneTrack));
}

void CLineEditor::RemoveLine(int index) {
    if (lines.size() < 2 || index < 0 || index >= int(lines.size())) {
        return;
    }
    const CTimeLine *const line = lines[size_t(index)].get();
    // The blocks are noted by address, so that RemoveBlocks can announce them and drop their
    // events while the line still owns them.
    QSet<const CTimeBlock *> blocks;
    for (const auto &block : line->blocks) {
        blocks.insert(block.get());
    }
    Select({});
    RemoveBlocks([&blocks](const CTimeBlock &block) { return blocks.contains(&block); });
    // Paste reads the kind of the line that a copy came from, so copies from this line can't stay.
    EraseIf(clipboard, [line](const Copied &copied) { return copied.line == line; });
    lines.erase(lines.begin() + index);
    emit linesChanged();
}

void CLineEditor::MoveLine(int from, int to) {
    if (from < 0 || from >= int(lines.size())) {
        return;
    }
    std::unique_ptr<CTimeLine> line = std::move(lines[size_t(from)]);
    lines.erase(lines.begin() + from);
    // The index counts in the list without the moved line. Of A, B, C, moving 0 to 1 gives B, A,
    // C, and moving 0 to 2 gives B, C, A, as 2 is then past the end.
    InsertLine(to, std::move(line));
}

CTimeLine &CLineEditor::FreeSceneLine(int ms, const std::function<bool(const CTimeBlock &)> &suits) {
    CTimeLine *first = nullptr;
    for (const auto &line : lines) {
        bool isFree = false;
        // For a media line this stays null and isFree false, so such a line is passed over.
        const CTimeBlock *const last = line->kind == kSceneTrack ? line->LastBlockBefore(ms, isFree) : nullptr;
        if (last && suits(*last)) {
            return *line;
        }
        // The first free line is only remembered, because a later one may have a block that suits
        // and is preferred. If neither turns up, a new line is added at the end.
        if (isFree && !first) {
            first = line.get();
        }
    }
    return first ? *first : InsertSceneLine(-1);
}

// --- Blocks

CTimeBlock &CLineEditor::AddBlock(CTimeLine &line, std::unique_ptr<CTimeBlock> block) {
    CTimeBlock &added = *line.blocks.emplace_back(std::move(block));
    // This works out the stop of the new block, which callers may read from the returned
    // reference.
    UpdateLine(line);
    return added;
}

int CLineEditor::NewBlockLength() const {
    const CTimeView &view = scale.View();
    const int shown = view.End() > view.Start() ? view.End() - view.Start() : view.Length();  // never on the screen
    // With 60000 ms in view this starts from 6000 before rounding to whole steps. However close
    // the view, a block gets at least one step.
    return std::max(WholeTimeSteps(shown / kNewBlocksInView), kTimeStepMs);
}

void CLineEditor::ReplaceBlock(CTimeLine &line, CTimeBlock &old, std::unique_ptr<CTimeBlock> block) {
    block->start = old.start;
    block->length = old.length;
    block->marker = old.marker;
    // The events move to the new block, and selection and listeners let go of the old one, before
    // the assignment below deletes it. The reference `old` is invalid from then on.
    events.ReplaceBlock(old, *block);
    Select({});
    emit blockGoing(old);
    *FindBlock(line, &old) = std::move(block);
    UpdateLine(line);
}

void CLineEditor::MoveCurrentBlock(CTimeLine &to) {
    // Something must be selected, and `to` must be another line: adding to the same list could
    // invalidate the place found in it.
    const auto [block, from] = selection.Current();
    const auto place = FindBlock(*from, block);
    to.blocks.push_back(std::move(*place));
    from->blocks.erase(place);
    // The block keeps its address; adding it again replaces the entry that names the old line.
    selection.Add({block, &to});
    UpdateLine(*from);
    UpdateLine(to);
}

int CLineEditor::ShiftToSee(const std::vector<MovingBlock> &moving) const {
    const CTimeView &view = scale.View();
    // The time that five pixels stand for at the present zoom, but no less than one step.
    const int seen = std::max(view.TimeAt(kLeastSeenPixels) - view.TimeAt(0), kTimeStepMs);
    const int least = ShiftToFreePlace(moving, view.Length(), kTimeStepMs);
    const int wanted = ShiftToFreePlace(moving, view.Length(), seen);
    // The wider gap is taken unless it pushes the blocks too far. With seen at 200 and least at
    // 10, a wanted shift of 350 is used, since 340 is within 400; one of 900 is not, and the
    // result is 10.
    return std::abs(wanted - least) <= 2 * seen ? wanted
                                                : least;  // where blocks lie close together, some can't be seen
}

void CLineEditor::RemoveBlocks(const std::function<bool(const CTimeBlock &)> &goes) {
    // The choice is made for all blocks before anything changes, so `goes` sees the time line as
    // it was. Selection, events and listeners then let go in turn, and the blocks are deleted
    // last.
    QSet<const CTimeBlock *> going;
    ForEachBlock([&](CTimeBlock &block) {
        if (goes(block)) {
            going.insert(&block);
        }
    });
    // One selected block among those that go is enough to empty the whole selection.
    if (std::any_of(going.cbegin(), going.cend(),
                    [this](const CTimeBlock *block) { return selection.Contains(block); })) {
        Select({});
    }
    events.RemoveBlocks(going);
    ForEachBlock([&](CTimeBlock &block) {
        if (going.contains(&block)) {
            emit blockGoing(block);
        }
    });
    for (const auto &line : lines) {
        EraseIf(line->blocks, [&going](const auto &block) { return going.contains(block.get()); });
    }
    Refresh();
}

void CLineEditor::UpdateLine(CTimeLine &line) {
    line.UpdateEnds();
    events.Resort();
    emit lineUpdated(line);
}

void CLineEditor::Select(const CBlockSelection &newSelection) {
    selection = newSelection;
    emit selectionChanged();
}

void CLineEditor::Copy() {
    // With nothing selected, the clipboard keeps what it has.
    if (selection.IsEmpty()) {
        return;
    }
    clipboard.clear();
    for (const auto &[block, line] : selection.Entries()) {
        clipboard.push_back({block->Clone(), line});
        // When markers are removed, only the shown blocks are told, so a link kept here could
        // point to a deleted marker.
        clipboard.back().block->marker = nullptr;
    }
}

void CLineEditor::Paste(int ms, CTimeLine &line) {
    // The earliest copy lands at `ms` and the others keep their distance: starts of 2000 and 5000
    // pasted at 10000 become 10000 and 13000.
    int earliest = kLongestTimeLineMs;
    for (const Copied &copied : clipboard) {
        earliest = std::min(earliest, copied.block->start);
    }
    CBlockSelection pasted;
    std::vector<MovingBlock> moving;
    for (const Copied &copied : clipboard) {
        CTimeLine &target = clipboard.size() == 1 ? line : *copied.line;
        // Only a single block can fail this, as several go to their own lines. Nothing is pasted
        // then, and the selection ends up empty.
        if (target.kind == copied.line->kind) {
            CTimeBlock &block = *target.blocks.emplace_back(copied.block->Clone());
            pasted.Add({&block, &target});
            moving.push_back({&target, &block, block.start + ms - earliest});
        }
    }
    const int shift = moving.empty() ? 0 : ShiftToSee(moving);
    // Every clone was added once to both lists, so the same index means the same block. One common
    // shift keeps the distances between them.
    for (size_t i = 0; i < moving.size(); ++i) {
        pasted.Entries()[i].block->start = moving[i].start + shift;
    }
    // This waits until all pasted blocks have their final starts, since they can limit each other.
    // With 1500 ms of room a length of 4000 becomes 1500; without room the length is left alone.
    for (const auto &[pastedBlock, target] : pasted.Entries()) {
        CTimeBlock &block = *pastedBlock;
        const int room = target->LatestEnd(block, scale.View().Length()) - block.start;
        if (room > 0) {
            block.length = std::min(block.length, room);
        }
    }
    for (CTimeLine *target : pasted.Lines()) {
        UpdateLine(*target);
    }
    Select(pasted);
}

// --- Markers

void CLineEditor::LinkBlocksToMarkers() {
    QHash<int, CTimeMarker *> markerAt;
    for (const auto &marker : scale.Markers().markers) {
        markerAt.insert(marker->time, marker.get());
    }
    // A block with no marker at its start keeps the link that it had.
    ForEachBlock([&markerAt](CTimeBlock &block) { block.marker = markerAt.value(block.start, block.marker); });
}

/// A block hangs on its marker to the right wherever that goes, to the left up to the one that it came after. Only
/// where another one starts does it give way.
void CLineEditor::FollowMarkers() {
    if (!options.moveMarker) {
        return;
    }
    const auto follows = [this](const CTimeBlock &block) {
        return block.marker && scale.Markers().IsSelected(block.marker);
    };
    for (const auto &line : lines) {
        std::vector<CTimeBlock *> followers;
        for (const auto &block : line->blocks) {
            if (!follows(*block)) {
                continue;
            }
            followers.push_back(block.get());
            block->start = block->marker->time;
            // The block's own start was just overwritten, perhaps many times in one drag, so the
            // history tells where it stood. With a block at 5000, another at 3000 and the marker
            // dragged to 1000, it stops one step after 3000.
            const int before = history.StartOf(*block);
            for (const auto &other : line->blocks) {
                // Blocks that follow selected markers themselves are no obstacle here, as they
                // move too.
                if (other->start < before && !follows(*other)) {
                    block->start = std::max(block->start, other->start + kTimeStepMs);
                }
            }
        }
        // Places already taken are sorted out when all followers of the line have moved, one
        // follower after the other.
        for (CTimeBlock *block : followers) {
            block->start += ShiftToFreePlace({{line.get(), block, block->start}}, scale.View().Length(), kTimeStepMs);
        }
        if (!followers.empty()) {
            UpdateLine(*line);
        }
    }
}

/// Of blocks and markers that were moved apart.
void CLineEditor::DropLeftLinks() {
    // Links may be out of step during an edit; Commit settles them here before the state is
    // copied.
    ForEachBlock([](CTimeBlock &block) {
        if (block.marker && block.marker->time != block.start) {
            block.marker = nullptr;
        }
    });
}

// --- History

void CLineEditor::AddUndoPoint() {
    // This point already holds what a waiting CommitSoon would have stored.
    commitTimer.stop();
    const TimeLineSettings settings{options, scale.View().Length()};
    history.Add(CopyTimeLine(scale.Markers().markers, lines, events.All(), settings));
    emit committed();
}

void CLineEditor::Commit() {
    DropLeftLinks();
    AddUndoPoint();
    host.MarkModified();
}

void CLineEditor::CommitColors(const BlockColors &colors) {
    // The undo point has to be there before the history is given the colours, which come back
    // through Restore.
    Commit();
    history.AddColors(colors);
}

void CLineEditor::CommitSoon() {
    commitTimer.start(0);
    host.MarkModified();
}

void CLineEditor::Undo() {
    // Changes still waiting for the timer get their own undo point first; otherwise they would be
    // lost, and the undo would go back one edit too far.
    if (commitTimer.isActive()) {
        Commit();
    }
    Restore(history.Undo());
}

void CLineEditor::Redo() {
    Restore(history.Redo());
}

void CLineEditor::Restore(const CTimeLineUndo::Step &step) {
    if (!step.state) {
        return;
    }
    const auto &[markers, oldLines, oldEvents, settings] = *step.state;
    // Replace takes over what it is given, while the history needs its state again for later
    // steps, so a copy is handed on.
    TimeLineState state = CopyTimeLine(markers, oldLines, oldEvents, settings);
    ::ForEachBlock(state.lines, [](CTimeBlock &block) { block.UpdateText(); });  // scenes may have other names by now
    options = settings;
    // As with Load, the scale gets its length before the new lines come in.
    if (settings.length != scale.View().Length()) {
        scale.SetLength(settings.length);
    }
    Replace(std::move(state.lines), std::move(state.markers), std::move(state.events));
    TakeOptions();
    if (!step.colors.empty()) {
        emit colorsRestored(step.colors);
    }
    host.MarkModified();
    // No undo point is added here, but what can be undone or redone has changed, so listeners are
    // told all the same.
    emit committed();
}
