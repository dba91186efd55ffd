/*
 * Works out when blocks begin and end on a line, and copies lines together with their blocks.
 * Starts and lengths are the source; UpdateEnds derives each stop from them, and the questions
 * about activity and ends rely on that stop. UpdateEnds therefore has to run before them after a
 * change.
 */
#include "common/timeline/blocks.h"

#include <QtCore/QFileInfo>
#include <algorithm>

CTimeBlock::CTimeBlock(Kind kind, const TimeBlockData &data)
    : kind(kind), start(data.start), length(data.length), stop(data.stop), isOff(data.isOff) {}

// Playing isn't taken over, so a copy starts at rest. It also gets a new identity, which only the
// copy of a whole line replaces.
CTimeBlock::CTimeBlock(const CTimeBlock &other)
    : kind(other.kind),
      marker(other.marker),
      start(other.start),
      length(other.length),
      stop(other.stop),
      label(other.label) {}

CMediaTimeBlock *CTimeBlock::AsMedia() {
    return kind == Media ? static_cast<CMediaTimeBlock *>(this) : nullptr;
}

int CTimeBlock::OwnEnd() const {
    // A block's own length goes before the natural one: start 1000 without a length, with media of
    // 5000, ends at 6000. The sum is made in 64 bits, so that a late start can't overflow.
    const int own = length > 0 ? length : NaturalLength();
    return own > 0 ? int(std::min<qint64>(qint64(start) + own, INT_MAX)) : -1;
}

bool CTimeBlock::IsOutside(int time) const {
    return time < start || (HasEnd() && time >= stop);
}

bool CTimeBlock::IsActiveAt(int time, int limit) const {
    return time >= start && (!HasEnd() || time < stop) && (limit == -1 || time < limit);
}

CMediaTimeBlock::CMediaTimeBlock(const TimeBlockData &data) : CTimeBlock(Media, data), media(data.media) {
    CMediaTimeBlock::UpdateText();
}

CMediaTimeBlock::CMediaTimeBlock(const CMediaTimeBlock &other) : CTimeBlock(other), media(other.media) {}

std::unique_ptr<CTimeBlock> CMediaTimeBlock::Clone() const {
    return std::unique_ptr<CTimeBlock>(new CMediaTimeBlock(*this));
}

void CMediaTimeBlock::UpdateText() {
    label = QFileInfo(media.file).fileName();
}

CTimeLine::CTimeLine(const CTimeLine &other)
    : name(other.name), kind(other.kind), sound(other.sound), wave(other.wave), display(other.display) {
    blocks.reserve(other.blocks.size());
    for (const auto &block : other.blocks) {
        blocks.push_back(block->Clone());
        // Clone gave a new identity; the old one is put back, so that the block is recognised in
        // the copied line.
        blocks.back()->identity = block->identity;
    }
}

CTimeBlock *CTimeLine::LastBlockBefore(int time, bool &allBefore) const {
    CTimeBlock *last = nullptr;
    // One block without an end is enough to make this false. An empty line counts as all before,
    // and the result is then null.
    allBefore = std::all_of(blocks.begin(), blocks.end(), [time](const auto &block) {
        return block->start < time && block->stop >= 0 && block->stop < time;
    });
    if (!allBefore) {
        return nullptr;
    }
    for (const auto &block : blocks) {
        if (!last || block->stop > last->stop) {
            last = block.get();
        }
    }
    return last;
}

void CTimeLine::SortBlocks() {
    std::stable_sort(blocks.begin(), blocks.end(), [](const auto &a, const auto &b) { return a->start < b->start; });
}

void CTimeLine::UpdateEnds() {
    // A sorted copy of the starts lets this work whatever order the blocks are in.
    std::vector<int> starts;
    starts.reserve(blocks.size());
    for (const auto &block : blocks) {
        starts.push_back(block->start);
    }
    std::sort(starts.begin(), starts.end());
    for (const auto &block : blocks) {
        block->stop = block->OwnEnd();
        // Skips equal starts, so blocks that start together don't cut each other to nothing; both
        // last until the next later start.
        const auto next = std::upper_bound(starts.begin(), starts.end(), block->start);
        if (next != starts.end()) {
            // With the next start at 3000, an own end of 5000 becomes 3000, one of 2000 stays, and
            // a block without an end gets 3000.
            block->stop = std::min(block->EndOr(*next), *next);
        }
    }
}

int CTimeLine::End(int limit) const {
    int end = 0;
    for (const auto &block : blocks) {
        // A block without an end reaches to the limit.
        end = std::max(end, block->EndOr(limit));
    }
    return std::min(end, limit);
}

int CTimeLine::EarliestStart(const CTimeBlock &block) const {
    int earliest = 0;
    for (const auto &other : blocks) {
        if (other->start < block.start) {
            // Only the start of the earlier block is in the way, not its end, since UpdateEnds
            // shortens it.
            earliest = std::max(earliest, other->start + kTimeStepMs);
        }
    }
    return earliest;
}

int CTimeLine::LatestEnd(const CTimeBlock &block, int limit) const {
    int latest = INT_MAX;
    for (const auto &other : blocks) {
        if (other->start > block.start) {
            latest = std::min(latest, other->start);
        }
    }
    return latest == INT_MAX ? limit : latest;
}
