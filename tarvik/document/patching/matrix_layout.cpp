/*
 * Lays fixtures out on a grid and gives them channels. A position counts channels through the
 * universes, so dividing by the universe size gives the universe and the remainder is the address.
 * Changes edit `cells` and then, where addresses are needed, call AddressInTurn, which starts over
 * in index order, or AddressFreely, which works around the cells that are placed. `cellAtPlace`
 * mirrors the placed cells and has to be rebuilt by IndexPlaces whenever a place or `isPlaced`
 * changes, since CellAt and EmptyCount rely on it.
 */
#include "tarvik/document/patching/matrix_layout.h"

#include <QtCore/QHash>
#include <QtCore/QSet>
#include <algorithm>

// The bits are independent: 13 is 8 + 4 + 1, so by columns, in zigzag and from the bottom left.
MatrixOrder MatrixOrder::FromNumber(int number) {
    MatrixOrder order;
    order.byColumns = number & 8;
    order.zigzag = number & 4;
    order.fromRight = number & 2;
    order.fromBottom = number & 1;
    return order;
}

CMatrixLayout::CMatrixLayout(int channelCount, int startPosition, int limitPosition, int columnCount, int rowCount)
    : channels(std::clamp(channelCount, 1, kUniverseChannels)),
      start(startPosition),
      limit(limitPosition),
      columns(std::max(columnCount, 1)),
      rows(std::max(rowCount, 1)) {
    // Has to come before the cells are addressed. When no address fits, value(0) gives 0, and
    // AddressInTurn then leaves all cells empty.
    SetFirstAddress(FirstAddresses().value(0));
    LayOutAfresh();
}

int CMatrixLayout::CellAt(const QPoint &place) const {
    return QRect(0, 0, columns, rows).contains(place) ? cellAtPlace[size_t(place.y() * columns + place.x())] : -1;
}

void CMatrixLayout::IndexPlaces() {
    cellAtPlace.assign(size_t(columns * rows), -1);
    for (size_t i = 0; i < cells.size(); ++i) {
        if (cells[i].isPlaced) {
            cellAtPlace[size_t(cells[i].place.y() * columns + cells[i].place.x())] = int(i);
        }
    }
}

int CMatrixLayout::EmptyCount() const {
    return int(std::count(cellAtPlace.begin(), cellAtPlace.end(), -1));
}

// Counts by channels from the start, so a gap skips numbers: with 100 channels, three fixtures to
// a universe of 512 and start 0, the fourth sits at 512 and is number 6.
int CMatrixLayout::FixtureNumber(int cell) const {
    return (cells[size_t(cell)].position - start) / channels + 1;
}

QVector<int> CMatrixLayout::BuildOrder() const {
    QVector<int> order;
    for (size_t i = 0; i < cells.size(); ++i) {
        if (cells[i].isPlaced) {
            order.append(int(i));
        }
    }
    std::stable_sort(order.begin(), order.end(),
                     [this](int a, int b) { return cells[size_t(a)].position < cells[size_t(b)].position; });
    return order;
}

MatrixPlan CMatrixLayout::Plan() const {
    MatrixPlan plan{columns, rows, start, {}};
    std::copy_if(cells.begin(), cells.end(), std::back_inserter(plan.cells),
                 [](const Cell &cell) { return cell.isPlaced; });
    return plan;
}

// Indexes are dealt anew by place, row by row. Cells outside the grid are dropped, and the start
// and size in the plan are not taken over.
void CMatrixLayout::SetPlan(const MatrixPlan &plan) {
    cells.assign(cells.size(), {});
    for (const MatrixPlan::Cell &cell : plan.cells) {
        if (QRect(0, 0, columns, rows).contains(cell.place)) {
            cells[size_t(cell.place.y() * columns + cell.place.x())] = {cell, true};
        }
    }
    IndexPlaces();
}

// --- Addresses

int CMatrixLayout::FirstPosition() const {
    // With start 500, 20 channels and a window from 0 to 499, a fixture would end at 519, so the
    // first one goes to address 0 of the next universe.
    const int address = std::max(start % kUniverseChannels, firstAddress);
    return address + channels - 1 <= LastAddress() ? ChannelPosition(StartUniverse(), address)
                                                   : ChannelPosition(StartUniverse() + 1, firstAddress);
}

int CMatrixLayout::NextPosition(int position) const {
    // The last channel of the next fixture must lie in the window. With 3 channels and a last
    // address of 509, 504 is followed by 507, but 507 by the next universe.
    const bool fitsBehind = position % kUniverseChannels + 2 * channels - 1 <= LastAddress();
    return fitsBehind ? position + channels : ChannelPosition(position / kUniverseChannels + 1, firstAddress);
}

QVector<int> CMatrixLayout::FirstAddresses() const {
    CMatrixLayout trial = *this;
    QVector<int> addresses;
    for (int address = 0; address < limit - start && address + channels <= kUniverseChannels; ++address) {
        trial.SetFirstAddress(address);
        if (Fits(trial.FirstPosition())) {
            addresses.append(address);
        }
    }
    return addresses;
}

// Also resets the count per universe to the most that fit: 512 channels from address 0 hold 170
// fixtures of 3. A smaller count therefore has to be set afterwards.
void CMatrixLayout::SetFirstAddress(int address) {
    firstAddress = address;
    perUniverse = (kUniverseChannels - address) / channels;
}

int CMatrixLayout::CountCapacity() const {
    int count = 0;
    for (int position = FirstPosition(); Fits(position); position = NextPosition(position)) {
        ++count;
    }
    return count;
}

/// Those for which no address is left are emptied.
void CMatrixLayout::AddressInTurn() {
    int position = FirstPosition();
    for (Cell &cell : cells) {
        // An empty cell uses up no address. Once a position does not fit it no longer advances, so
        // all later cells are emptied too.
        cell.isPlaced = cell.isPlaced && Fits(position);
        if (cell.isPlaced) {
            cell.position = position;
            position = NextPosition(position);
        }
    }
    IndexPlaces();
}

/// Places the empty cells on channels that no other uses.
bool CMatrixLayout::AddressFreely(const QVector<int> &indexes) {
    // The cells in `indexes` must be empty by now, or their own old channels would count as taken.
    QSet<int> taken;
    for (const Cell &cell : cells) {
        for (int i = 0; cell.isPlaced && i < channels; ++i) {
            taken.insert(cell.position + i);
        }
    }
    int position = FirstPosition();
    for (const int index : indexes) {
        // All are of one length: whatever overlaps another covers one of its ends.
        while (taken.contains(position) || taken.contains(position + channels - 1)) {
            // Goes on in whole steps: with 3 channels and 4 to 6 taken, 0 is free, 3 and 6 are
            // each covered at one end, and 9 is the next free one.
            position = NextPosition(position);
        }
        cells[size_t(index)].position = position;
        cells[size_t(index)].isPlaced = Fits(position);
        position = NextPosition(position);
    }
    IndexPlaces();
    // Positions only grow in the loop, so if the last one fits, all do.
    return indexes.isEmpty() || cells[size_t(indexes.last())].isPlaced;
}

// --- Changes

void CMatrixLayout::LayOutAfresh() {
    cells.assign(size_t(columns * rows), {});
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i].place = {int(i) % columns, int(i) / columns};
        cells[i].isPlaced = true;
    }
    AddressInTurn();
}

void CMatrixLayout::ResetLayout() {
    if (EmptyCount() > 0) {
        LayOutAfresh();
        return;
    }
    for (size_t i = 1; i < cells.size(); ++i) {
        cells[i].isPlaced = false;
    }
    cells.front().place = {0, 0};
    IndexPlaces();
}

void CMatrixLayout::Resize(int newColumns, int newRows, bool keepAddresses) {
    const CMatrixLayout old = *this;
    columns = std::max(newColumns, 1);
    rows = std::max(newRows, 1);
    // A fixture keeps its address; or else its index, and so its turn among the addresses, also while the grid is
    // smaller.
    const size_t count = size_t(columns * rows);
    cells.resize(keepAddresses ? count : std::max(count, cells.size()));
    QVector<int> added;
    for (size_t i = 0; i < cells.size(); ++i) {
        const QPoint place(int(i) % columns, int(i) / columns);
        const bool isNew = place.x() >= old.columns || place.y() >= old.rows;
        const int before = old.CellAt(place);
        // From 3 by 2 to 4 by 2, place (0, 1) has index 3 before and 4 after. With kept addresses
        // the old cell is carried over to index 4; otherwise cell 4 only learns that its place was
        // filled.
        if (keepAddresses) {
            cells[i] = before >= 0 ? old.cells[size_t(before)] : Cell();
        } else {
            cells[i].isPlaced = i < count && (isNew || before >= 0);
        }
        cells[i].place = place;
        if (isNew) {
            added.append(int(i));
        }
    }
    if (keepAddresses) {
        AddressFreely(added);
    } else {
        AddressInTurn();
    }
}

// The places must differ, since CellAt notices the new cells only after AddressFreely has indexed
// them. Cells that found room stay even when the result is false.
bool CMatrixLayout::AddCells(const QVector<QPoint> &places) {
    QVector<int> added;
    size_t index = 0;
    for (const QPoint &place : places) {
        if (!QRect(0, 0, columns, rows).contains(place) || CellAt(place) >= 0) {
            continue;
        }
        while (cells[index].isPlaced) {
            ++index;  // there are as many empty cells as free places
        }
        cells[index].place = place;
        added.append(int(index++));
    }
    return added.isEmpty() || AddressFreely(added);
}

void CMatrixLayout::RemoveCells(const QVector<int> &indexes) {
    for (const int index : indexes) {
        cells[size_t(index)].isPlaced = false;
    }
    IndexPlaces();
}

bool CMatrixLayout::MoveCells(const QVector<int> &indexes, const QPoint &by) {
    const QSet<int> moving(indexes.begin(), indexes.end());
    // All targets are tested before any cell moves. A place held by another moving cell is no
    // obstacle, so (0, 0) and (1, 0) can both go one to the right.
    for (const int index : indexes) {
        const QPoint target = cells[size_t(index)].place + by;
        if (!QRect(0, 0, columns, rows).contains(target) || (CellAt(target) >= 0 && !moving.contains(CellAt(target)))) {
            return false;
        }
    }
    for (const int index : indexes) {
        cells[size_t(index)].place += by;
    }
    IndexPlaces();
    return true;
}

// --- Orders

void CMatrixLayout::ApplyOrder(const MatrixOrder &order, QVector<int> chosen, std::optional<int> universe) {
    if (chosen.isEmpty()) {
        AddressInTurn();
        chosen = BuildOrder();
    } else if (universe) {
        CloseUp(chosen, std::max(ChannelPosition(*universe, firstAddress), FirstPosition()));
    } else {
        int lowest = limit;
        for (const int index : qAsConst(chosen)) {
            lowest = std::min(lowest, cells[size_t(index)].position);
        }
        CloseUp(chosen, lowest);
    }
    // The set of addresses is settled by now and is only dealt out anew: with 0, 3 and 6 for one
    // row and an order from the right, the rightmost cell gets 0.
    std::vector<int> positions;
    for (const int index : qAsConst(chosen)) {
        positions.push_back(cells[size_t(index)].position);
    }
    std::sort(positions.begin(), positions.end());
    SortCells(chosen, order);
    for (int i = 0; i < chosen.size(); ++i) {
        cells[size_t(chosen[i])].position = positions[size_t(i)];
    }
}

/// A cell that is in the way gets the address that the chosen one had.
void CMatrixLayout::CloseUp(const QVector<int> &chosen, int position) {
    QHash<int, int> cellAt;
    for (const int index : BuildOrder()) {
        cellAt.insert(cells[size_t(index)].position, index);
    }
    QSet<int> moved, taken;  // cells and channels
    for (int i = 0; i < chosen.size() && Fits(position); ++i, position = NextPosition(position)) {
        moved.insert(chosen[i]);
        for (int channel = 0; channel < channels; ++channel) {
            taken.insert(position + channel);
        }
        const int former = std::exchange(cells[size_t(chosen[i])].position, position);
        // With 3 channels, chosen cells at 0 and 6 and another at 3, the second chosen one takes 3
        // and the other gets 6. If the former address still led to this cell, a later turn that
        // reaches it would push the cell out again.
        cellAt.remove(former);
        const int other = cellAt.value(position, -1);
        if (other >= 0) {
            cells[size_t(other)].position = former;
            cellAt.insert(former, other);
        }
        cellAt.insert(position, chosen[i]);
    }

    // Where there were gaps, others may be half in the way.
    QVector<int> covered;
    for (int i = 0; i < int(cells.size()); ++i) {
        Cell &cell = cells[size_t(i)];
        if (cell.isPlaced && !moved.contains(i) &&
            (taken.contains(cell.position) || taken.contains(cell.position + channels - 1))) {
            // With 3 channels, chosen cells at 0 and 7 close up to 0 and 3. One at 4 was not
            // swapped, as it does not begin at 3, but it overlaps 3 to 5. It has to be empty
            // before AddressFreely looks for another address.
            cell.isPlaced = false;
            covered.append(i);
        }
    }
    AddressFreely(covered);
}

void CMatrixLayout::SortCells(QVector<int> &indexes, const MatrixOrder &order) const {
    // The line that a cell lies in and its step along it, both growing from the corner where the order begins.
    const auto lineAndStep = [&](int index) {
        const QPoint &place = cells[size_t(index)].place;
        const int x = order.fromRight ? -place.x() : place.x(), y = order.fromBottom ? -place.y() : place.y();
        return order.byColumns ? std::pair(x, y) : std::pair(y, x);
    };
    // Larger than any line can be. Zigzag counts from the first line that the cells touch, so that
    // this one runs forward wherever it lies.
    int firstLine = columns + rows;
    for (const int index : qAsConst(indexes)) {
        firstLine = std::min(firstLine, lineAndStep(index).first);
    }
    const auto turn = [&](int index) {
        const auto [line, step] = lineAndStep(index);
        // With 3 columns, by rows from the top left, the second line has the steps 0, -1 and -2;
        // sorted, -2 comes first, so it runs from right to left.
        return std::pair(line, order.zigzag && (line - firstLine) % 2 ? -step : step);
    };
    std::sort(indexes.begin(), indexes.end(), [&](int a, int b) { return turn(a) < turn(b); });
}
