/*
 * Keeps a grid of fixtures, one or more stages deep, and the addresses of its cells. `columns` is
 * sorted by channel, and `byCell` finds a column by its place; an edit of the list ends in
 * Reindex, which restores both and marks the state as changed. A column without stages is vacant:
 * it keeps its place in the list until its address is given out or the list is rebuilt. Snapshots
 * hold whole states for undo, and AddUndoPoint stores one only after a change.
 */
#include "grelmo/patch/custom_patch.h"

namespace {

using Column = CCustomPatch::Column;

constexpr size_t kMostSnapshots = 10;

/// Which channels are taken, in blocks of one size.
class CChannelMap {
public:
    // The extra universe in `owners` takes up a block that begins below kAllChannels and runs past
    // it.
    explicit CChannelMap(int blockSize) : block(blockSize), owners(kAllChannels + kUniverseChannels, kFree) {}

    void Take(int channel) { std::fill_n(owners.begin() + channel, block, channel); }
    bool BeginsAt(int channel) const { return owners[size_t(channel)] == channel; }
    /// A block that overlaps another holds one of its ends.
    bool IsFree(int channel) const {
        return owners[size_t(channel)] == kFree && owners[size_t(channel + block - 1)] == kFree;
    }

private:
    static constexpr int kFree = -1;

    int block;
    std::vector<int> owners;
};

template <class Test>
void EraseIf(std::vector<Column> &columns, Test test) {
    columns.erase(std::remove_if(columns.begin(), columns.end(), test), columns.end());
}

bool IsVacant(const Column &column) {
    return column.stages.none();
}

/// A snake turns with each line of the grid, also with one that holds none of the columns.
void SortAlongWay(std::vector<Column *> &columns, int way) {
    const auto lineAndPlace = [way](const Column *column) {
        const int x = way & kFromRight ? -column->cell.x() : column->cell.x();
        const int y = way & kFromBottom ? -column->cell.y() : column->cell.y();
        return way & kByColumns ? std::pair(x, y) : std::pair(y, x);
    };
    int firstLine = INT_MAX;
    for (const Column *column : columns) {
        firstLine = std::min(firstLine, lineAndPlace(column).first);
    }
    // With firstLine 2, places 0, 1, 2 of row 3 become 0, -1, -2 and sort backwards, while row 4
    // keeps its order even if row 3 is empty. The distance is never negative, as firstLine is the
    // least.
    const auto key = [&](const Column *column) {
        const auto [line, place] = lineAndPlace(column);
        return std::pair(line, (way & kSnake) && (line - firstLine) % 2 == 1 ? -place : place);
    };
    std::sort(columns.begin(), columns.end(), [&](const Column *a, const Column *b) { return key(a) < key(b); });
}

bool IsBeforeInRows(const Column &a, const Column &b) {
    return std::pair(a.cell.y(), a.cell.x()) < std::pair(b.cell.y(), b.cell.x());
}

bool IsSortedByCell(const std::vector<Column> &columns) {
    return std::is_sorted(columns.begin(), columns.end(), IsBeforeInRows);
}

int CountAddresses(const AddressRange &range) {
    int count = 0;
    for (CAddressSequence next = range.Sequence(); range.IsUsable(next.Channel()); next.Next()) {
        count++;
    }
    return count;
}

}  // namespace

CCustomPatch::CCustomPatch(CellCount cells, int startChannel, PixelProfile first)
    : size(cells), profile(std::move(first)) {
    range.start = startChannel;
    // Has to be set before FillUniverses, which divides by it: from address 0, blocks of 3
    // channels give 170 to a universe and a last address of 509.
    range.channels = FixtureChannels() * size.stages;
    range.FillUniverses();
    FillGrid();
    AddUndoPoint();
}

void CCustomPatch::Load(std::vector<Column> stored, int firstAddress, int lastAddress) {
    range.first = firstAddress;
    range.last = lastAddress;
    if (range.PerUniverse() < 1) {
        range.FillUniverses();
    }
    columns = std::move(stored);
    // Vacant columns may lie outside the grid, as Reindex doesn't look up their cells. They are
    // kept because their place in the list counts in ChannelOf.
    EraseIf(columns, [this](const Column &column) {
        return column.channel < 0 || column.channel >= kAllChannels ||
               (!IsVacant(column) && !Grid().contains(column.cell));
    });
    Reindex();
    const bool isWired = !IsSortedByCell(columns);
    for (Column &column : columns) {
        column.isWired = isWired;
    }
    ForgetHistory();
}

void CCustomPatch::SetZWay(int way) {
    hasChanged |= std::exchange(zWay, way) != way;
}

// Columns with fixtures must lie in the grid by now. Indices from before the call may mean other
// columns after it.
void CCustomPatch::Reindex() {
    hasChanged = true;
    const auto isBefore = [](const Column &a, const Column &b) { return a.channel < b.channel; };
    if (!std::is_sorted(columns.begin(), columns.end(), isBefore)) {
        std::stable_sort(columns.begin(), columns.end(), isBefore);
    }
    byCell.assign(size_t(size.columns) * size_t(size.rows), kNone);
    for (size_t i = 0; i < columns.size(); ++i) {
        if (!IsVacant(columns[i])) {
            byCell[CellIndex(columns[i].cell)] = int(i);
        }
    }
}

std::bitset<kUniverseChannels> CCustomPatch::AllStages() const {
    // With 3 stages the shift by 509 leaves bits 0, 1 and 2.
    return ~std::bitset<kUniverseChannels>() >> size_t(kUniverseChannels - size.stages);
}

void CCustomPatch::SetStage(int which) {
    if (which >= 0 && which < size.stages && std::exchange(stage, which) != which) {
        ClearSelection();
    }
}

int CCustomPatch::At(const QPoint &cell) const {
    const int column = Grid().contains(cell) ? byCell[CellIndex(cell)] : kNone;
    return column != kNone && columns[size_t(column)].stages[size_t(stage)] ? column : kNone;
}

std::vector<int> CCustomPatch::OnStage(int which) const {
    std::vector<int> found;
    for (size_t i = 0; i < columns.size(); ++i) {
        if (columns[i].stages[size_t(which)]) {
            found.push_back(int(i));
        }
    }
    return found;
}

int CCustomPatch::ChannelOf(int index, int onStage) const {
    const Column &column = columns[size_t(index)];
    if (size.stages == 1) {
        return column.channel;
    }
    // In the two snakes every second column runs the other way. Vacant columns count in the index,
    // so removing fixtures doesn't turn the columns behind them round.
    const bool comesBack = (zWay == kZSnakeForward || zWay == kZSnakeBackward) && index % 2 == 1;
    const bool backward = (zWay == kZBackward || zWay == kZSnakeBackward) != comesBack;
    // Only fixtures earlier in the run count, so gaps take no channels. With stages 0, 1 and 3 and
    // 3 channels a fixture, stage 3 is at +6 going forward and at +0 going backward. For stage 0
    // the left shift by the full width gives zeros.
    const auto before =
        backward ? column.stages >> size_t(onStage + 1) : column.stages << size_t(kUniverseChannels - onStage);
    return column.channel + int(before.count()) * FixtureChannels();
}

bool CCustomPatch::IsEmpty() const {
    return std::all_of(columns.begin(), columns.end(), IsVacant);
}

// --- Numbering

void CCustomPatch::FillGrid() {
    columns.clear();
    const auto all = AllStages();
    CAddressSequence next = range.Sequence();
    for (int i = 0; i < size.columns * size.rows && range.IsUsable(next.Channel()); ++i, next.Next()) {
        columns.push_back({{i % size.columns, i / size.columns}, next.Channel(), all});
    }
    Reindex();
}

void CCustomPatch::Renumber() {
    EraseIf(columns, [this](const Column &column) { return IsVacant(column) || !Grid().contains(column.cell); });
    std::sort(columns.begin(), columns.end(), IsBeforeInRows);
    size_t count = 0;
    for (CAddressSequence next = range.Sequence(); count < columns.size() && range.IsUsable(next.Channel());
         next.Next(), ++count) {
        columns[count].channel = next.Channel();
        columns[count].selected = columns[count].isWired = false;
    }
    columns.resize(count);
    Reindex();
}

void CCustomPatch::SetStart(int channel) {
    AddUndoPoint();
    // Several new starts in a row make one undo step: after 0, trying 3 and then 6 replaces the
    // snapshot for 3. It keeps the columns with their old addresses and only Restore renumbers
    // them, so those that a high start pushed out return with a lower one.
    Snapshot tried = snapshots[size_t(position)];
    if (tried.isNewStart && position > 0) {
        position--;
    }
    if (snapshots[size_t(position)].start != channel) {
        tried.start = channel;
        tried.isNewStart = true;
        Add(std::move(tried));
    }
    Restore(position);
}

void CCustomPatch::SetProfile(const PixelProfile &newProfile) {
    AddUndoPoint();
    Snapshot &last = snapshots[size_t(position)];
    if (IsSameProfile(*newProfile, *profile)) {
        profile = last.profile = newProfile;
        return;
    }
    // A copy, as Add moves the snapshots about and `last` may dangle. `numberedFor` keeps the old
    // channel count, by which Restore sees that new addresses are needed.
    Snapshot tried = last;
    tried.profile = newProfile;
    tried.isNewStart = false;
    Add(std::move(tried));
    Restore(position);
}

void CCustomPatch::SetUniverseRange(int firstAddress, int columnsPerUniverse) {
    range.first = firstAddress;
    range.SetPerUniverse(columnsPerUniverse);
    const int most = std::max(1, CountAddresses(range));
    // The sides shrink in turn: 100 by 50 cells with 4900 addresses become 99 by 50, then 99 by
    // 49. With several stages the size stays, and Renumber drops the columns left without an
    // address.
    for (bool narrows = true; size.stages == 1 && size.columns * size.rows > most; narrows = !narrows) {
        int &side = narrows ? size.columns : size.rows;
        side = std::max(1, side - 1);
    }
    Renumber();
}

void CCustomPatch::FillOrClear() {
    // A grid for which the addresses don't last is as full as it can be.
    if (int(OnStage(stage).size()) < std::min(size.columns * size.rows, CountAddresses(range))) {
        FillGrid();
        return;
    }
    columns.clear();
    Reindex();
}

// Numbers the selected columns, or all if none is selected, in the order of `way`. Unselected
// columns in their way move to addresses that the selection gives up. Nothing is changed until all
// tests have passed, so a refusal leaves the patch as it was.
CCustomPatch::Applied CCustomPatch::ApplyWay(int way, std::optional<int> universe, bool mayMoveWired) {
    const bool all = !HasSelection();
    std::vector<Column *> listed;
    CChannelMap others(range.channels), taken(range.channels);
    for (Column &column : columns) {
        if (!IsVacant(column)) {
            all || column.selected ? listed.push_back(&column) : others.Take(column.channel);
        }
    }
    if (listed.empty()) {
        return Applied::Yes;
    }

    std::vector<int> run;
    const int from = all ? 0 : universe ? *universe * kUniverseChannels : listed.front()->channel;
    for (CAddressSequence next = range.Sequence(from); run.size() < listed.size(); next.Next()) {
        if (!range.IsUsable(next.Channel())) {
            return Applied::NoRoom;
        }
        // Another column's block can be taken over from its own start, but one that merely
        // overlaps is skipped, so an address pushes out no more than one column.
        if (others.IsFree(next.Channel()) || others.BeginsAt(next.Channel())) {
            run.push_back(next.Channel());
            taken.Take(next.Channel());
        }
    }
    // Take blocks of 3 channels at 0, 3, 6 and 9, the last two selected, and universe 0 asked for:
    // `run` is 0 and 3, `freed` is 6 and 9, and the columns from 0 and 3 move there in that order.
    std::vector<int> freed;
    for (const Column *column : listed) {
        if (taken.IsFree(column->channel)) {
            freed.push_back(column->channel);
        }
    }
    std::vector<Column *> displaced;
    for (Column &column : columns) {
        if (!all && !column.selected && !IsVacant(column) && !taken.IsFree(column.channel)) {
            displaced.push_back(&column);
        }
    }
    if (displaced.size() > freed.size()) {
        return Applied::NoRoom;
    }
    const std::vector<Column *> &moved = all ? listed : displaced;
    if (!mayMoveWired && std::any_of(moved.begin(), moved.end(), [](Column *column) { return column->isWired; })) {
        return Applied::WouldMoveWired;
    }

    for (size_t i = 0; i < displaced.size(); ++i) {
        displaced[i]->channel = freed[i];
    }
    SortAlongWay(listed, way);
    for (size_t i = 0; i < listed.size(); ++i) {
        listed[i]->channel = run[i];
        listed[i]->isWired = !all;
    }
    // Vacant columns are in neither map, so one may overlap `run` and has to go. The pointers in
    // `listed` and `displaced` are stale from here on.
    EraseIf(columns, [&](const Column &column) { return IsVacant(column) && (all || !taken.IsFree(column.channel)); });
    Reindex();
    return Applied::Yes;
}

int CCustomPatch::FreeUniverse(int from) const {
    for (const Column &column : columns) {  // the order of the addresses is that of the universes
        // Wired columns in universes 0, 1 and 3 raise `from` from 0 to 2, where it stays, as 3
        // doesn't match.
        from += column.isWired && !IsVacant(column) && column.channel / kUniverseChannels == from ? 1 : 0;
    }
    return std::min(from, kUniverses - 1);
}

// --- Cells

/// One that is added to a cell with fixtures on other stages takes these along.
bool CCustomPatch::AddAtFreeAddresses(const std::vector<Column> &added) {
    CChannelMap used(range.channels), given(range.channels);
    for (const Column &column : columns) {
        if (!IsVacant(column)) {
            used.Take(column.channel);
        }
    }
    size_t count = 0;
    for (CAddressSequence next = range.Sequence(); count < added.size() && range.IsUsable(next.Channel());
         next.Next()) {
        if (!used.IsFree(next.Channel())) {
            continue;
        }
        Column column = added[count++];
        column.channel = next.Channel();
        given.Take(column.channel);
        // The cell's fixtures on other stages move to the new block, and their old column stays
        // behind vacant. Appending doesn't shift the list, so the indices in `byCell` hold until
        // Reindex.
        if (const int old = byCell[CellIndex(column.cell)]; old != kNone) {
            column.stages |= std::exchange(columns[size_t(old)].stages, {});
            columns[size_t(old)].selected = false;
        }
        columns.push_back(column);
    }
    EraseIf(columns, [&](const Column &column) { return IsVacant(column) && !given.IsFree(column.channel); });
    Reindex();
    return count == added.size();
}

void CCustomPatch::Resize(CellCount newSize) {
    const QRect oldGrid = Grid();
    const auto oldStages = AllStages();
    size = newSize;
    const auto all = AllStages();
    ClearSelection();
    EraseIf(columns, [this](const Column &column) { return !Grid().contains(column.cell); });

    std::vector<Column> added;
    for (int y = 0; y < size.rows; ++y) {
        for (int x = y < oldGrid.height() ? oldGrid.width() : 0; x < size.columns && added.size() < kAllChannels; ++x) {
            added.push_back({{x, y}, 0, all});
        }
    }
    if (all == oldStages) {
        // AddAtFreeAddresses looks cells up in `byCell`, which still has the old grid's shape.
        Reindex();
        AddAtFreeAddresses(added);
        return;
    }
    for (Column &column : columns) {
        // Fills new stages and cuts off lost ones: a column on stage 0 of 2 is on 0, 2 and 3 after
        // growing to 4. A vacant one is left out, or the new stages would revive it.
        column.stages = IsVacant(column) ? column.stages : (column.stages | ~oldStages) & all;
    }
    columns.insert(columns.end(), added.begin(), added.end());
    stage = 0;
    range.channels = FixtureChannels() * size.stages;
    range.FillUniverses();
    Renumber();
}

bool CCustomPatch::Place(const QRect &cells, bool allStages) {
    const QRect area = cells & Grid();
    QVector<QPoint> places;
    for (int x = area.left(); x <= area.right() && places.size() <= kAllChannels; ++x) {
        for (int y = area.top(); y <= area.bottom(); ++y) {
            if (At({x, y}) == kNone) {
                places.append({x, y});
            }
        }
    }
    return Place(places, allStages);
}

bool CCustomPatch::Place(const QVector<QPoint> &cells, bool allStages) {
    const auto stages = allStages ? AllStages() : std::bitset<kUniverseChannels>().set(size_t(stage));
    std::vector<Column> added;
    for (const QPoint &cell : cells) {
        if (Grid().contains(cell) && At(cell) == kNone) {
            added.push_back({cell, 0, stages});
        }
    }
    return AddAtFreeAddresses(added);
}

void CCustomPatch::Remove(const QPoint &cell, bool allStages) {
    ClearSelection();
    // Selects only a fixture on the shown stage, so if that stage is empty here, nothing is
    // removed from the others either.
    Select({cell, cell}, false);
    RemoveSelected(allStages);
}

void CCustomPatch::RemoveSelected(bool allStages) {
    for (Column &column : columns) {
        if (std::exchange(column.selected, false)) {
            // An emptied column stays in the list, so the other columns keep their index and
            // address.
            allStages ? column.stages.reset() : column.stages.reset(size_t(stage));
        }
    }
    Reindex();
}

bool CCustomPatch::MoveSelected(const QPoint &by) {
    // All move or none. An unselected column blocks its cell on whatever stage it has fixtures,
    // while a selected one makes room by moving too.
    const auto isStopped = [&](const Column &column) {
        if (!column.selected || !Grid().contains(column.cell + by)) {
            return column.selected;
        }
        const int other = byCell[CellIndex(column.cell + by)];
        return other != kNone && !columns[size_t(other)].selected;
    };
    if (std::any_of(columns.begin(), columns.end(), isStopped)) {
        return false;
    }
    for (Column &column : columns) {
        column.cell += column.selected ? by : QPoint();
    }
    Reindex();
    return true;
}

// --- Selection

void CCustomPatch::Select(const QRect &cells, bool toggle) {
    for (Column &column : columns) {
        if (column.stages[size_t(stage)] && cells.contains(column.cell)) {
            column.selected = !toggle || !column.selected;
        }
    }
}

void CCustomPatch::SelectByAddress(int channel) {
    ClearSelection();
    for (const int column : OnStage(stage)) {
        if (ChannelOf(column, stage) == channel) {
            columns[size_t(column)].selected = true;
            return;
        }
    }
}

void CCustomPatch::ClearSelection() {
    for (Column &column : columns) {
        column.selected = false;
    }
}

bool CCustomPatch::HasSelection() const {
    return std::any_of(columns.begin(), columns.end(), [](const Column &column) { return column.selected; });
}

int CCustomPatch::LowestChannel() const {
    const bool all = !HasSelection();
    for (size_t i = 0; i < columns.size(); ++i) {
        if (all ? columns[i].stages[size_t(stage)] : columns[i].selected) {
            return ChannelOf(int(i), stage);
        }
    }
    return range.start;
}

// --- Undo

void CCustomPatch::AddUndoPoint() {
    if (!std::exchange(hasChanged, false)) {
        return;
    }
    Snapshot edited{size, range, zWay, columns, profile, FixtureChannels(), range.start};
    for (Column &column : edited.columns) {
        column.selected = false;
    }
    Add(std::move(edited));
}

void CCustomPatch::Add(Snapshot snapshot) {
    // Drops the steps that could be redone; at position -1, set by ForgetHistory, that is
    // everything.
    snapshots.erase(snapshots.begin() + (position + 1), snapshots.end());
    snapshots.push_back(std::move(snapshot));
    if (snapshots.size() > kMostSnapshots) {
        snapshots.erase(snapshots.begin());
    }
    position = int(snapshots.size()) - 1;
}

void CCustomPatch::ForgetHistory() {
    position = -1;
    hasChanged = true;
    AddUndoPoint();
}

void CCustomPatch::Restore(int snapshot) {
    // The cast makes -1 a huge number, so stepping back past the first snapshot does nothing.
    if (size_t(snapshot) >= snapshots.size()) {
        return;
    }
    const Snapshot &kept = snapshots[size_t(snapshot)];
    position = snapshot;
    range = kept.range;
    size = kept.size;
    zWay = kept.zWay;
    columns = kept.columns;
    profile = kept.profile;
    stage = std::min(stage, size.stages - 1);
    // True for snapshots whose start or profile was changed without renumbering; edited ones match
    // and keep their wiring.
    if (kept.start != range.start || FixtureChannels() != kept.numberedFor) {
        range.start = kept.start;
        range.channels = FixtureChannels() * size.stages;
        range.FillUniverses();
        Renumber();
    }
    Reindex();
    // Comes last, as Reindex sets it; otherwise the next AddUndoPoint would store this state again
    // and drop the redo steps.
    hasChanged = false;
}
