#include "tarvik/windows/timeline/scene_blocks.h"

#include <QColorDialog>
#include <QDropEvent>
#include <QMimeData>
#include <QScopedValueRollback>
#include <utility>

#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/model/timeline/scene_time_block.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/page_wnd.h"
#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/timeline/filter_dlg.h"
#include "tarvik/windows/timeline/place_history.h"

namespace {

/// Those that have a scene.
template <class Visit>
void ForEachSceneBlock(const TimeLines &lines, Visit visit) {
    ForEachBlock(lines, [&visit](CTimeBlock &block) {
        CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block);
        if (sceneBlock && sceneBlock->scene) {
            visit(*sceneBlock);
        }
    });
}

/// A scene that plays goes on, but now as long as the block. One that is fading out would leave the block dark.
void StartScene(CSceneTimeBlock &block) {
    block.playing = true;
    CScene &scene = *block.scene;
    if (!block.page->GoesOn(scene)) {
        block.page->StartScene(&scene, StartFlag::ExternalControl | StartFlag::Latch);
        scene.startedByBlock = true;
    }
    scene.followsTimeLine = true;
    scene.externalControl = !(block.holdsAtEnd && scene.HoldsAtEnd());
}

/// The scene goes on when another block `holds` it.
template <class Holds>
void StopScene(const TimeLines &lines, CSceneTimeBlock &block, Holds holds) {
    block.playing = false;
    bool goesOn = false;
    ForEachSceneBlock(lines,
                      [&](const CSceneTimeBlock &other) { goesOn |= other.scene == block.scene && holds(other); });
    if (!goesOn) {
        block.page->StopUnlessEnding(*block.scene, StopFlag::Fade | StopFlag::Disarm);
    }
}

}  // namespace

void CSceneBlocks::Play(const TimeLines &lines, const PlayStep &step) {
    CPlayback &playback = GetShow()->playback;
    const QScopedValueRollback<bool> acting(playback.isTimeLineActing, true);
    if (step.isRestart && GetShow()->Content().timeLineSet.isLitByHand && GetOptions()->startScenes) {
        return TakeOver(lines, step);
    }
    if (step.isSeek) {
        return Seek(lines, step);
    }
    Follow(lines, [&step](const CTimeBlock &block) { return step.Reaches(block); });
}

/// To the light that would be there if the time line had played up to it.
void CSceneBlocks::Seek(const TimeLines &lines, const PlayStep &step) {
    CPlayback &playback = GetShow()->playback;
    playback.DropFollowers();
    ForEachBlock(lines, [](CTimeBlock &block) { block.Reset(); });
    const CPlaceHistory history(lines, step.to);
    int now = 0;
    const auto skipTo = [&](int ms) { playback.SkipTime(ms - std::exchange(now, ms)); };
    for (const int ms : history.Times()) {
        if (history.IsLightNeeded(ms)) {
            skipTo(std::max(ms - 1, now));  // a step of a scene may end with its block
            playback.Render();
        }
        skipTo(ms);
        Follow(lines, [&](const CTimeBlock &block) { return history.Has(block) && block.IsActiveAt(ms, step.limit); });
    }
    skipTo(step.to);
    playback.Render();  // the next block may fade from this light
}

/// What a hand had left on goes on as if it had begun with its block. What it had stopped stays off.
void CSceneBlocks::TakeOver(const TimeLines &lines, const PlayStep &step) {
    CShow &show = *GetShow();
    due.clear();
    ForEachSceneBlock(lines, [&](CSceneTimeBlock &block) {
        if (block.IsActiveAt(step.to, step.limit)) {
            block.playing = block.isOff;
            if (block.page->GoesOn(*block.scene)) {
                due.push_back(&block);
            }
        }
    });
    std::stable_sort(due.begin(), due.end(), [](auto *a, auto *b) { return a->start < b->start; });
    int now = 0;
    for (CSceneTimeBlock *block : due) {
        show.playback.SkipTime(block->start - std::exchange(now, block->start));
        StartScene(*block);
        show.sceneSound.End(*block->scene);  // time lines play scenes without it
    }
    show.playback.SkipTime(step.to - now);
    show.playback.Render();
}

/// Starts and stops what `isReached` says.
template <class IsReached>
void CSceneBlocks::Follow(const TimeLines &lines, IsReached isReached) {
    ForEachSceneBlock(lines, [&](CSceneTimeBlock &block) {
        if (block.playing && !isReached(block)) {
            StopScene(lines, block, isReached);
        }
    });
    // After a late tick or a jump they start in the order that they would have had: the last one wins.
    due.clear();
    ForEachSceneBlock(lines, [&](CSceneTimeBlock &block) {
        if (!block.playing && isReached(block)) {
            const auto isEarlier = [](const CTimeBlock *a, const CTimeBlock *b) { return a->start < b->start; };
            due.insert(std::upper_bound(due.begin(), due.end(), &block, isEarlier), &block);
        }
    });
    for (CSceneTimeBlock *block : due) {
        StartScene(*block);
    }
}

void CSceneBlocks::Stop(const TimeLines &lines, CTimeBlock &block) {
    CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block);
    if (sceneBlock && sceneBlock->scene) {
        StopScene(lines, *sceneBlock, [](const CTimeBlock &other) { return other.playing; });
    }
}

std::unique_ptr<CTimeBlock> CSceneBlocks::FromDrag(const QDropEvent &event) {
    const auto *grid = qobject_cast<CPageWnd *>(event.source());
    CScene *const scene = grid && event.mimeData()->hasFormat(kSceneDragFormat) ? grid->SelectedScene() : nullptr;
    CPage *const page = scene ? GetShow()->pages.PageOf(*scene) : nullptr;
    return page ? CSceneTimeBlock::New(*page, *scene) : nullptr;
}

QColor CSceneBlocks::ColorOf(const CTimeBlock &block) const {
    const CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block);
    return sceneBlock && sceneBlock->scene ? sceneBlock->scene->button.color : QColor();
}

void CSceneBlocks::SetColors(const BlockColors &colors) {
    for (const BlockColor &color : colors) {
        const CSceneTimeBlock *const block = CSceneTimeBlock::From(*color.block);
        if (block && block->scene) {
            block->scene->button.color = color.after;
        }
    }
    if (CPagesWindow *pages = GetMainWnd().Windows().pages) {
        pages->RefreshButtons();
    }
}

QColor CSceneBlocks::UsualColor() const {
    return CSkinManager::Color(SkinColor::NewScene);
}

QColor CSceneBlocks::AskColor(const QColor &present, QWidget *parent) {
    const CModalGuard guard;
    return QColorDialog::getColor(present, parent);
}

bool CSceneBlocks::EditFilter(TimeMedia &media, QWidget *parent) {
    CFilterDlg dialog(media, parent);
    if (const CModalGuard guard; dialog.exec() != QDialog::Accepted) {
        return false;
    }
    dialog.StoreIn(media);
    return true;
}
