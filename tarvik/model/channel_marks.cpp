/*
 * Keeps the rows of marks, which rowOf finds by universe. Rows are added but never removed, so an
 * index in rowOf stays good.
 */
#include "tarvik/model/channel_marks.h"

void ChannelMarks::Clear() {
    for (Levels &row : rows)
        row.fill(0);
}

bool ChannelMarks::Overlaps(const ChannelMarks &other) const {
    for (const int universe : universes) {
        const Levels &own = *Row(universe);
        const Levels *theirs = other.Row(universe);
        for (size_t address = 0; theirs && address < own.size(); ++address)
            if (own[address] && (*theirs)[address])
                return true;
    }
    return false;
}

// Set calls this only for a universe without a row. The index is taken before the row is appended,
// and growing rows invalidates pointers that Row gave out.
void ChannelMarks::AddRow(int universe) {
    if (universe < 0 || universe >= kMaxUniverses)
        return;
    if (size_t(universe) >= rowOf.size())
        rowOf.resize(size_t(universe) + 1, -1);
    rowOf[size_t(universe)] = qint16(rows.size());
    universes.push_back(universe);
    rows.emplace_back().fill(0);
}

// Lifts all marks before it sets one; otherwise, when two blocks swap, the second move would carry
// off marks that the first had just set.
void ChannelMarks::Move(const std::vector<ChannelMove> &moves) {
    std::vector<std::pair<int, int>> moved;
    for (const ChannelMove &move : moves) {
        Levels *row = Row(move.fromUniverse);
        for (int i = 0; row && i < move.count && move.fromAddress + i < kUniverseChannels; ++i) {
            quint8 &mark = (*row)[size_t(move.fromAddress + i)];
            if (mark)
                moved.emplace_back(move.toUniverse, move.toAddress + i);
            mark = 0;
        }
    }
    for (const auto &[universe, address] : moved)
        Set(universe, address);
}
