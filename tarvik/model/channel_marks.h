#pragma once

#include <vector>

#include "tarvik/model/forward.h"

/// A mark for each DMX channel of the show. Only universes that ever had a mark take memory and time, so a scene costs
/// what it uses, not what the show could hold.
class ChannelMarks {
public:
    bool Test(int universe, int address) const {
        const Levels *row = Row(universe);
        return row && size_t(address) < row->size() && (*row)[size_t(address)];
    }
    /// A channel that no show can have is ignored: that of a fixture that reaches past the end of its universe.
    void Set(int universe, int address, bool on = true) {
        if (size_t(address) >= kUniverseChannels)
            return;
        if (on && !Row(universe))
            AddRow(universe);
        if (Levels *row = Row(universe))
            (*row)[size_t(address)] = on;
    }

    /// 512 marks, 0 or 1; null for a universe that never had one.
    const Levels *Row(int universe) const {
        const int row = size_t(universe) < rowOf.size() ? rowOf[size_t(universe)] : -1;
        return row < 0 ? nullptr : &rows[size_t(row)];
    }
    /// The same; all 0 for such a universe.
    const Levels &Marks(int universe) const {
        static constexpr Levels kNone{};
        const Levels *row = Row(universe);
        return row ? *row : kNone;
    }
    Levels *Row(int universe) { return const_cast<Levels *>(const_cast<const ChannelMarks *>(this)->Row(universe)); }

    /// The universes with a row, in the order of their first mark.
    const std::vector<int> &Universes() const { return universes; }

    bool Overlaps(const ChannelMarks &other) const;

    /// Forgets all marks; the rows stay.
    void Clear();
    /// The marks of fixtures that moved go with them. Blocks may swap or overlap.
    void Move(const std::vector<ChannelMove> &moves);

private:
    void AddRow(int universe);

    std::vector<qint16> rowOf;  // by universe, -1 for none
    std::vector<int> universes;
    std::vector<Levels> rows;
};
