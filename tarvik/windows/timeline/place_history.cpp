/*
 * Works back from a place to the blocks that shape its light. NeedLitAt finds the blocks lit at a
 * moment, Need records one and looks for what its light depends on, and NeedLight goes on to the
 * light from before a fade, which leads to NeedLitAt again. The depth and the `done` map end this
 * recursion; the starts and stops of the blocks found then become the times.
 */
#include "tarvik/windows/timeline/place_history.h"

#include <algorithm>

#include "tarvik/model/pages/page.h"
#include "tarvik/model/timeline/scene_time_block.h"

namespace {

// The place itself has depth 0. NeedLight goes on from depths 0 to 3, so blocks are still recorded
// at depth 4, but the light before their fades isn't looked for.
constexpr int kDeepestSeen = 3, kUnseen = kDeepestSeen + 1;

bool IsAny(const CSceneTimeBlock &) {
    return true;
}

}  // namespace

CPlaceHistory::CPlaceHistory(const TimeLines &lines, int place) {
    ForEachBlock(lines, [this](const CTimeBlock &any) {
        const CSceneTimeBlock *const block = CSceneTimeBlock::From(any);
        if (block && block->scene) {
            blocks.push_back(block);
        }
    });
    // Has to come before the search, as Need looks for releasing blocks from a block's own
    // position on.
    std::stable_sort(blocks.begin(), blocks.end(), [](auto *a, auto *b) { return a->start < b->start; });
    NeedLitAt(place, 0, IsAny);
    for (const CTimeBlock *block : qAsConst(needed)) {
        times.insert(block->start);
        if (block->HasEnd() && block->stop <= place) {
            times.insert(block->stop);
        }
    }
}

/// Also those that fade out.
template <class Matches>
void CPlaceHistory::NeedLitAt(int ms, int depth, Matches matches) {
    for (const CSceneTimeBlock *block : blocks) {
        // With a stop at 4000 and a fade-out of 500, a block counts as lit up to 4499.
        const bool isLit = block->start <= ms && (!block->HasEnd() || ms < block->stop + block->scene->fadeOut);
        if (isLit && matches(*block)) {
            Need(*block, ms, depth);
        }
    }
}

/// The light just before it, from which a fade begins then.
void CPlaceHistory::NeedLight(int ms, int depth) {
    if (depth < kUnseen) {
        fadeStarts.insert(ms);
        NeedLitAt(ms - 1, depth + 1, IsAny);
    }
}

void CPlaceHistory::Need(const CSceneTimeBlock &block, int seenAt, int depth) {
    // The same block at the same moment is gone through again just when it is reached at a smaller
    // depth, because more of its fades count then.
    const auto [known, isNew] = done.emplace(std::pair(&block, seenAt), depth);
    if (!isNew && known->second <= depth) {
        return;
    }
    known->second = depth;
    needed.insert(&block);
    NeedLitAt(block.start - 1, kUnseen, [&](const CSceneTimeBlock &other) {
        return &other != &block && other.scene == block.scene;  // which may go on
    });
    // With a start at 1000 and a fade-in of 2000, the light before the start still shows at 2500,
    // but no longer at 3000.
    if (seenAt < block.start + block.scene->fadeIn) {
        NeedLight(block.start, depth);
    }
    if (block.HasEnd() && block.stop <= seenAt) {
        NeedLight(block.stop, depth);
    }
    const auto releases = [&](const CSceneTimeBlock *other) {
        return other->start <= seenAt && other->page == block.page && CPage::Releases(*other->scene, *block.scene);
    };
    const auto own = std::find(blocks.begin(), blocks.end(), &block);  // those behind it start later, if only by a hair
    if (const auto first = std::find_if(own, blocks.end(), releases); first != blocks.end()) {
        const int end = (*first)->start;
        Need(**first, end, kUnseen);
        if (seenAt < end + block.scene->fadeOut) {
            NeedLight(end, depth);
        }
    }
}
