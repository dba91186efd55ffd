/*
 * Keeps the ordered entries and the set of their blocks in step, so that Contains needs no search
 * through the list.
 */
#include "common/windows/timeline/editing/block_selection.h"

#include "common/base/erase_if.h"

QSet<CTimeLine *> CBlockSelection::Lines() const {
    QSet<CTimeLine *> lines;
    for (const Entry &entry : entries) {
        lines.insert(entry.line);
    }
    return lines;
}

void CBlockSelection::Add(const Entry &entry) {
    // An earlier entry goes first, so a block is listed once and its line can change.
    Remove(entry.block);
    entries.push_back(entry);
    blocks.insert(entry.block);
}

void CBlockSelection::Remove(const CTimeBlock *block) {
    if (blocks.remove(block)) {
        EraseIf(entries, [block](const Entry &entry) { return entry.block == block; });
    }
}
