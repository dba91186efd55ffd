#include "tarvik/windows/timeline/place_history.h"

#include <algorithm>

#include "tarvik/model/pages/page.h"
#include "tarvik/model/timeline/scene_time_block.h"

CPlaceHistory::CPlaceHistory(const TimeLines &lines, int place) {
    ForEachBlock(lines, [this](const CTimeBlock &any) {
        const CSceneTimeBlock *const block = CSceneTimeBlock::From(any);
        if (block && block->scene) {
            blocks.push_back(block);
        }
    });
    std::stable_sort(blocks.begin(), blocks.end(), [](auto *a, auto *b) { return a->start < b->start; });
    NeedLitAt(place, [](const CSceneTimeBlock &) { return true; });
    for (const CTimeBlock *block : qAsConst(needed)) {
        times.insert(block->start);
        if (block->HasEnd() && block->stop <= place) {
            times.insert(block->stop);
        }
    }
}

/// Also those that fade out.
template <class Matches>
void CPlaceHistory::NeedLitAt(int ms, Matches matches) {
    for (const CSceneTimeBlock *block : blocks) {
        const bool isLit = block->start <= ms && (!block->HasEnd() || ms < block->stop + block->scene->fadeOut);
        if (isLit && matches(*block)) {
            Need(*block, ms);
        }
    }
}

void CPlaceHistory::NeedLight(int ms) {
    fadeStarts.insert(ms);
    NeedLitAt(ms, [](const CSceneTimeBlock &) { return true; });
}

void CPlaceHistory::Need(const CSceneTimeBlock &block, int seenAt) {
    if (!done.emplace(&block, seenAt).second) {
        return;
    }
    needed.insert(&block);
    NeedLitAt(block.start, [&](const CSceneTimeBlock &other) { return other.scene == block.scene; });
    if (seenAt < block.start + block.scene->fadeIn) {
        NeedLight(block.start);
    }
    if (block.HasEnd() && block.stop <= seenAt) {
        NeedLight(block.stop);
    }
    const auto releases = [&](const CSceneTimeBlock *other) {
        return other->start > block.start && other->start <= seenAt && other->page == block.page &&
               CPage::Releases(*other->scene, *block.scene);
    };
    if (const auto first = std::find_if(blocks.begin(), blocks.end(), releases); first != blocks.end()) {
        Need(**first, (*first)->start);
    }
}
