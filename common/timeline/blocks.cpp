#include "common/timeline/blocks.h"

#include <QtCore/QFileInfo>
#include <algorithm>

#include "common/media/media_folder.h"

CTimeMarker::CTimeMarker(int time, int x) : x(x) {
    this->time = time;
}

CTimeBlock::CTimeBlock(Kind kind, const TimeBlockData &data)
    : kind(kind), start(data.start), stop(data.stop), length(data.length) {}

CTimeBlock::CTimeBlock(const CTimeBlock &other)
    : kind(other.kind),
      marker(other.marker),
      rect(other.rect),
      start(other.start),
      stop(other.stop),
      length(other.length) {}

bool CTimeBlock::IsOutside(int time) const {
    return time < start || (HasEnd() && time >= stop);
}

bool CTimeBlock::IsActiveAt(int time, int limit) const {
    return time >= start && (!HasEnd() || time < stop) && (limit == -1 || time < limit);
}

CMediaTimeBlock::CMediaTimeBlock(const TimeBlockData &data) : CTimeBlock(Media, data), media(data.media) {
    CMediaTimeBlock::UpdateText();
}

CMediaTimeBlock::CMediaTimeBlock(const CMediaTimeBlock &other)
    : CTimeBlock(other),
      media(other.media),
      readLeft(other.readLeft),
      readRight(other.readRight),
      shownLeft(other.shownLeft),
      shownRight(other.shownRight) {
    CMediaTimeBlock::UpdateText();
}

std::unique_ptr<CTimeBlock> CMediaTimeBlock::Clone() const {
    return std::unique_ptr<CTimeBlock>(new CMediaTimeBlock(*this));
}

void CMediaTimeBlock::UpdateText() {
    label = QFileInfo(media.file).fileName();
}

CMediaTimeBlock::Path CMediaTimeBlock::ResolveMediaPath() {
    const QString found = FindMediaFile(media.file);
    if (found.isEmpty()) {
        return Path::Missing;
    }
    if (found == media.file) {
        return Path::Found;
    }
    media.file = found;
    UpdateText();
    return Path::Moved;
}

CTimeLine::CTimeLine(const CTimeLine &other)
    : name(other.name), kind(other.kind), sound(other.sound), wave(other.wave), display(other.display) {
    blocks.reserve(other.blocks.size());
    for (const auto &block : other.blocks) {
        blocks.push_back(block->Clone());
    }
}

CTimeBlock *CTimeLine::LastBlockBefore(int time, bool &allBefore) const {
    CTimeBlock *last = nullptr;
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
