#include "common/windows/timeline/editing/line_editor.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "common/widgets/ruler/time_scale.h"
#include "common/windows/timeline/time_line_host.h"

namespace {

constexpr int kNewBlocksInView = 10;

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
        if (CTimeLine *first = firstOfKind.value(line->kind)) {
            std::move(line->blocks.begin(), line->blocks.end(), std::back_inserter(first->blocks));
            line.reset();
        } else {
            firstOfKind.insert(line->kind, line.get());
        }
    }
    EraseIf(lines, [](const auto &line) { return !line; });
}

}  // namespace

CLineEditor::CLineEditor(CTimeScaleCtrl &scale, TimeLineHost &host) : scale(scale), host(host) {
    commitTimer.setSingleShot(true);
    connect(&commitTimer, &QTimer::timeout, this, &CLineEditor::Commit);
    connect(&scale, &CTimeScaleCtrl::undoPoint, this, &CLineEditor::Commit);
    connect(&scale, &CTimeScaleCtrl::markerChanged, this, &CLineEditor::FollowMarkers);
    connect(&scale, &CTimeScaleCtrl::markersRemoved, this, [this](const QVector<CTimeMarker *> &removed) {
        ForEachBlock([&removed](CTimeBlock &block) {
            if (removed.contains(block.marker)) {
                block.marker = nullptr;
            }
        });
    });
}

// --- The whole

void CLineEditor::Load(TimeLines newLines, TimeMarkers markers) {
    history.Clear();
    JoinMediaLines(newLines);
    Replace(std::move(newLines), std::move(markers), {});
    AddUndoPoint();
}

void CLineEditor::Replace(TimeLines newLines, TimeMarkers markers, TimeEvents newEvents) {
    emit replacing(markers);
    selection.Clear();
    clipboard.clear();
    events.Set(std::move(newEvents));
    lines = std::move(newLines);
    scale.SetMarkers(std::move(markers));
    if (lines.empty()) {
        InsertSceneLine(0);
    }
    LinkBlocksToMarkers();
    emit replaced();
    Refresh();
    emit linesChanged();
    emit selectionChanged();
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
    for (const auto &line : lines) {
        emit lineUpdated(*line);
    }
}

void CLineEditor::TakeOptions() {
    scale.SetMarkersLocked(options.lockMarker);
    emit optionsChanged();
}

// --- Lines

CTimeLine &CLineEditor::InsertLine(int index, std::unique_ptr<CTimeLine> line) {
    const bool isInside = index >= 0 && index < int(lines.size());
    CTimeLine &inserted = **lines.insert(isInside ? lines.begin() + index : lines.end(), std::move(line));
    emit linesChanged();
    return inserted;
}

CTimeLine &CLineEditor::InsertSceneLine(int index) {
    const auto others = std::count_if(lines.begin(), lines.end(), [](const auto &line) { return !line->IsMedia(); });
    return InsertLine(index, std::make_unique<CTimeLine>(tr("Line %1").arg(others + 1), kSceneTrack));
}

void CLineEditor::RemoveLine(int index) {
    if (lines.size() < 2 || index < 0 || index >= int(lines.size())) {
        return;
    }
    const CTimeLine *const line = lines[size_t(index)].get();
    QSet<const CTimeBlock *> blocks;
    for (const auto &block : line->blocks) {
        blocks.insert(block.get());
    }
    Select({});
    RemoveBlocks([&blocks](const CTimeBlock &block) { return blocks.contains(&block); });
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
    InsertLine(to, std::move(line));
}

CTimeLine &CLineEditor::FreeSceneLine(int ms, const std::function<bool(const CTimeBlock &)> &suits) {
    CTimeLine *first = nullptr;
    for (const auto &line : lines) {
        bool isFree = false;
        const CTimeBlock *const last = line->kind == kSceneTrack ? line->LastBlockBefore(ms, isFree) : nullptr;
        if (last && suits(*last)) {
            return *line;
        }
        if (isFree && !first) {
            first = line.get();
        }
    }
    return first ? *first : InsertSceneLine(-1);
}

// --- Blocks

CTimeBlock &CLineEditor::AddBlock(CTimeLine &line, std::unique_ptr<CTimeBlock> block) {
    CTimeBlock &added = *line.blocks.emplace_back(std::move(block));
    UpdateLine(line);
    return added;
}

int CLineEditor::NewBlockLength() const {
    const CTimeView &view = scale.View();
    const int shown = view.End() > view.Start() ? view.End() - view.Start() : view.Length();  // never on the screen
    return std::max(WholeTimeSteps(shown / kNewBlocksInView), kTimeStepMs);
}

void CLineEditor::ReplaceBlock(CTimeLine &line, CTimeBlock &old, std::unique_ptr<CTimeBlock> block) {
    block->start = old.start;
    block->length = old.length;
    block->marker = old.marker;
    events.ReplaceBlock(old, *block);
    Select({});
    emit blockGoing(old);
    *FindBlock(line, &old) = std::move(block);
    UpdateLine(line);
}

void CLineEditor::MoveCurrentBlock(CTimeLine &to) {
    const auto [block, from] = selection.Current();
    const auto place = FindBlock(*from, block);
    to.blocks.push_back(std::move(*place));
    from->blocks.erase(place);
    selection.Add({block, &to});
    UpdateLine(*from);
    UpdateLine(to);
}

void CLineEditor::RemoveBlocks(const std::function<bool(const CTimeBlock &)> &goes) {
    QSet<const CTimeBlock *> going;
    ForEachBlock([&](CTimeBlock &block) {
        if (goes(block)) {
            going.insert(&block);
        }
    });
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
    if (selection.IsEmpty()) {
        return;
    }
    clipboard.clear();
    for (const auto &[block, line] : selection.Entries()) {
        clipboard.push_back({block->Clone(), line});
        clipboard.back().block->marker = nullptr;
    }
}

void CLineEditor::Paste(int ms, CTimeLine &line) {
    int earliest = kLongestTimeLineMs;
    for (const Copied &copied : clipboard) {
        earliest = std::min(earliest, copied.block->start);
    }
    CBlockSelection pasted;
    for (const Copied &copied : clipboard) {
        CTimeLine &target = clipboard.size() == 1 ? line : *copied.line;
        if (target.kind != copied.line->kind) {
            continue;
        }
        CTimeBlock &block = *target.blocks.emplace_back(copied.block->Clone());
        block.start += ms - earliest;
        const int room = target.LatestEnd(block, scale.View().Length()) - block.start;
        if (room > 0) {
            block.length = std::min(block.length, room);
        }
        pasted.Add({&block, &target});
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
    ForEachBlock([&markerAt](CTimeBlock &block) { block.marker = markerAt.value(block.start, block.marker); });
}

void CLineEditor::FollowMarkers() {
    if (!options.moveMarker) {
        return;
    }
    for (const auto &line : lines) {
        for (const auto &block : line->blocks) {
            if (!block->marker || !scale.Markers().IsSelected(block->marker)) {
                continue;
            }
            const int wanted = block->marker->time;
            block->start =
                std::max(std::min(wanted, block->LatestStart(scale.View().Length())), line->EarliestStart(*block));
            if (block->start != wanted) {
                block->marker = nullptr;
            }
            UpdateLine(*line);
        }
    }
}

// --- History

void CLineEditor::AddUndoPoint() {
    commitTimer.stop();
    history.Add(scale.Markers().markers, lines, events.All());
    emit committed();
}

void CLineEditor::Commit() {
    AddUndoPoint();
    host.MarkModified();
}

void CLineEditor::CommitSoon() {
    commitTimer.start(0);
    host.MarkModified();
}

void CLineEditor::Undo() {
    Restore(history.Undo());
}

void CLineEditor::Redo() {
    Restore(history.Redo());
}

void CLineEditor::Restore(const CTimeLineUndoPoint *point) {
    if (!point) {
        return;
    }
    TimeMarkers markers;
    TimeLines newLines;
    TimeEvents newEvents;
    point->Restore(markers, newLines, newEvents);
    Replace(std::move(newLines), std::move(markers), std::move(newEvents));
    host.MarkModified();
    emit committed();
}
