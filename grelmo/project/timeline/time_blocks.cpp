/*
 * Turns stored records into the blocks that a time line works with and back again, and finds out
 * which scene and transition blocks touch. MakeTimeLine makes all blocks of a line first and links
 * them afterwards; MakeRecord leaves the links out, so they are worked out anew from the times.
 * Entry, IsOutside and First follow these links, which are plain pointers to other blocks of the
 * same line, so they hold only until the line changes and LinkBlocks has to run again.
 */
#include "grelmo/project/timeline/time_blocks.h"

#include <map>

#include "common/timeline/tracks.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"

namespace {

const QString kEmptyLabel = QStringLiteral("EMPTY");

std::unique_ptr<CTimeBlock> MakeBlock(const CTimeBlockRecord &record, int index) {
    switch (record.kind) {
        case CTimeBlock::Scene:
            return std::make_unique<CSceneTimeBlock>(record.scene, record.selection, record);
        case CTimeBlock::Transition:
            return std::make_unique<CTransitionTimeBlock>(record.transition, record);
        case CTimeBlock::Media:
            return std::make_unique<CMediaTimeBlock>(record);
        case CTimeBlock::StandAlone:
            break;
    }
    auto block = std::make_unique<CSaTimeBlock>(QStringLiteral("SA Block %1").arg(index + 1), record);
    // The cast picks the settings out of the record, so this assignment leaves the block's times
    // alone.
    static_cast<SaSettings &>(*block) = record;
    return block;
}

CTimeBlockRecord MakeRecord(const CTimeBlock &block) {
    CTimeBlockRecord record(block.kind);
    if (const auto *scene = CSceneTimeBlock::From(block)) {
        record.scene = scene->scene;
        record.selection.CopyAreas(scene->Selection());
        const CSceneRenderer *const item = GetProject()->playSlots.FindPlayItem(scene->item);
        // A block that counts as playing while its item is gone or in another state than Playing
        // is stored as off. A block that isn't playing is never stored as off.
        record.isOff = block.playing && !(item && item->state == CSceneRenderer::State::Playing);
    } else if (const auto *transition = CTransitionTimeBlock::From(block)) {
        record.transition = transition->transition;
    } else if (const auto *standAlone = dynamic_cast<const CSaTimeBlock *>(&block)) {
        static_cast<SaSettings &>(record) = *standAlone;
    }
    return record;
}

}  // namespace

CSceneTimeBlock::CSceneTimeBlock(CMatrixScene *scene, const SelectionAreas &areas, const TimeBlockData &times)
    : CTimeBlock(Scene, times), scene(scene) {
    SetAreas(areas);
    CSceneTimeBlock::UpdateText();
}

CSceneTimeBlock *CSceneTimeBlock::From(CTimeBlock &block) {
    return block.kind == Scene ? static_cast<CSceneTimeBlock *>(&block) : nullptr;
}

// Makes a new selection instead of changing the old one, because clones share that one and must
// keep their areas.
void CSceneTimeBlock::SetAreas(const SelectionAreas &areas) {
    auto own = std::make_shared<CMatrixSelection>();
    own->CopyAreas(areas);
    selection = std::move(own);
}

// The copy shares the selection but not the item, which stays with the block that started it. The
// links are cleared since they belong to the line of the original.
std::unique_ptr<CTimeBlock> CSceneTimeBlock::Clone() const {
    auto copy = std::make_unique<CSceneTimeBlock>(*this);
    copy->item = 0;
    copy->incoming = copy->outgoing = nullptr;
    copy->before = nullptr;
    return copy;
}

void CSceneTimeBlock::UpdateText() {
    label = scene ? scene->name : kEmptyLabel;
}

// Two blocks without a scene are the same, too, if their selections are.
bool CSceneTimeBlock::PlaysSame(const CTimeBlock &other) const {
    const CSceneTimeBlock *const block = From(other);
    return block && block->scene == scene && block->Selection().IsSame(Selection());
}

// Takes the running item over and leaves 0 behind, so that one block alone answers for it. The
// other block must be a scene block, as From gives null for the rest.
void CSceneTimeBlock::GoOnFor(CTimeBlock &other) {
    CTimeBlock::GoOnFor(other);
    item = std::exchange(From(other)->item, 0);
}

// With a transition from 800 to 1000 that leads into a block starting at 1000, the time 900 isn't
// outside: it is not before Entry(), which is 800, and still before the start.
bool CSceneTimeBlock::IsOutside(int time) const {
    return CTimeBlock::IsOutside(time) && (time < Entry() || time >= start) && (!outgoing || outgoing->IsOutside(time));
}

// An incoming transition that has lost its CTransition brings nothing in, so the scene then enters
// at its own start.
int CSceneTimeBlock::Entry() const {
    return incoming && !incoming->IsEmpty() ? incoming->start : start;
}

const CSceneTimeBlock &CSceneTimeBlock::First() const {
    const CSceneTimeBlock *first = this;
    while (first->before) {
        first = first->before;
    }
    return *first;
}

CTransitionTimeBlock::CTransitionTimeBlock(CTransition *source, const TimeBlockData &times)
    : CTimeBlock(Transition, times), transition(source) {
    CTransitionTimeBlock::UpdateText();
}

CTransitionTimeBlock *CTransitionTimeBlock::From(CTimeBlock &block) {
    return block.kind == Transition ? static_cast<CTransitionTimeBlock *>(&block) : nullptr;
}

std::unique_ptr<CTimeBlock> CTransitionTimeBlock::Clone() const {
    auto copy = std::make_unique<CTransitionTimeBlock>(*this);
    copy->sceneBefore = copy->sceneAfter = nullptr;
    return copy;
}

void CTransitionTimeBlock::UpdateText() {
    label = transition ? transition->name : kEmptyLabel;
}

CSaTimeBlock::CSaTimeBlock(const QString &name, const TimeBlockData &times)
    : CTimeBlock(StandAlone, times), name(name) {
    CSaTimeBlock::UpdateText();
}

std::unique_ptr<CTimeBlock> CSaTimeBlock::Clone() const {
    return std::make_unique<CSaTimeBlock>(*this);
}

// Sorts the scene blocks by start and by stop, so that neighbours are found by equal times: a gap
// of one millisecond already parts them. Old links are cleared first, as they may point to blocks
// that are gone.
void LinkBlocks(CTimeLine &line) {
    std::multimap<int, CSceneTimeBlock *> byStart, byStop;
    for (const auto &block : line.blocks) {
        if (auto *scene = CSceneTimeBlock::From(*block)) {
            scene->incoming = scene->outgoing = nullptr;
            scene->before = nullptr;
            byStart.emplace(scene->start, scene);
            // A block without an end has no stop that another could follow, so it never becomes a
            // neighbour to the left.
            if (scene->HasEnd()) {
                byStop.emplace(scene->stop, scene);
            }
        }
    }
    for (const auto &[start, scene] : byStart) {
        for (auto [at, end] = byStop.equal_range(start); at != end; ++at) {
            // The earlier start keeps out a block of no length, which stops where it starts: it
            // would become its own predecessor, and First would never end.
            if (at->second->start < start && at->second->PlaysSame(*scene)) {
                scene->before = at->second;
            }
        }
    }
    for (const auto &block : line.blocks) {
        auto *transition = CTransitionTimeBlock::From(*block);
        if (!transition) {
            continue;
        }
        transition->sceneBefore = transition->sceneAfter = nullptr;
        // When several scene blocks start at this time, each gets the transition as incoming, but
        // the transition remembers the last of them. A transition without an end leads to none.
        for (auto [at, end] = byStart.equal_range(transition->stop); at != end && transition->HasEnd(); ++at) {
            transition->sceneAfter = at->second;
            at->second->incoming = transition;
        }
        for (auto [at, end] = byStop.equal_range(transition->start); at != end; ++at) {
            transition->sceneBefore = at->second;
            at->second->outgoing = transition;
        }
        CSceneTimeBlock *const after = transition->sceneAfter;
        // The same scene on both sides of a transition plays through it. With blocks from 0 to
        // 1000 and from 1500 to 3000 and a transition between them, First of the second block is
        // the one at 0.
        if (after && transition->sceneBefore && transition->sceneBefore->PlaysSame(*after)) {
            after->before = transition->sceneBefore;
        }
    }
}

std::unique_ptr<CTimeLine> MakeTimeLine(const CTimeLineTrack &track) {
    std::unique_ptr<CTimeLine> line = LineFromTrack(track, MakeBlock);
    LinkBlocks(*line);
    return line;
}

CTimeLineTrack MakeTrack(const CTimeLine &line) {
    return TrackFromLine<CTimeBlockRecord>(line, MakeRecord);
}
