#pragma once

#include <QSet>
#include <vector>

#include "common/timeline/blocks.h"

/// The selected blocks with their lines, in the order in which they were selected. The last is the current one.
class CBlockSelection {
public:
    struct Entry {
        CTimeBlock *block = nullptr;
        CTimeLine *line = nullptr;
    };

    const std::vector<Entry> &Entries() const { return entries; }
    bool IsEmpty() const { return entries.empty(); }
    bool Contains(const CTimeBlock *block) const { return blocks.contains(block); }
    /// Both null while nothing is selected.
    Entry Current() const { return entries.empty() ? Entry() : entries.back(); }
    /// Each of them once.
    QSet<CTimeLine *> Lines() const;

    /// It becomes the current one, also when it was selected before.
    void Add(const Entry &entry);
    void Remove(const CTimeBlock *block);
    void Clear() { *this = {}; }

private:
    std::vector<Entry> entries;
    QSet<const CTimeBlock *> blocks;
};
