/*
 * Turns what is started and stopped by hand into blocks at the cursor while the transport records
 * scenes. RecordSceneStart adds a block marked as playing and recorded, RecordSceneStop gives it
 * its length, or removes it when it began at that same moment, and EndRecording clears the marks
 * that are left. Added and ended blocks are also noted in the editor's events, and the changes are
 * handed to CommitSoon.
 */
#include "tarvik/windows/timeline/scene_recorder.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "common/windows/timeline/time_line_parts.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/timeline/scene_time_block.h"

namespace {

bool Plays(const CTimeBlock &block, const CScene &scene) {
    const CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block);
    return sceneBlock && sceneBlock->scene == &scene;
}

bool IsRecorded(const CTimeBlock &block) {
    const CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block);
    return sceneBlock && sceneBlock->isRecorded;
}

/// Blocks that began at this moment and end with it.
bool RemoveTaps(CLineEditor &editor, const CScene &scene, int now) {
    bool hasAny = false;
    // The recorded mark keeps blocks that were placed in another way from being removed, even if
    // they start at this moment with the same scene.
    const auto isTap = [&](const CTimeBlock &block) {
        return Plays(block, scene) && IsRecorded(block) && block.start == now;
    };
    // Has to run before RemoveBlocks, while the blocks can still be found in the lines.
    ForEachBlock(editor.Lines(), [&](CTimeBlock &block) {
        if (isTap(block)) {
            hasAny = true;
            block.playing = false;
        }
    });
    if (hasAny) {
        editor.RemoveBlocks(isTap);
    }
    return hasAny;
}

}  // namespace

void RecordSceneStart(TimeLineParts &parts, CPage &page, CScene &scene) {
    CLineEditor &editor = parts.editor;
    const int now = parts.scale.Pos();
    // Effect scenes lie on no page, so a block couldn't name them.
    if (!parts.transport.RecordsScenes() || scene.IsEffectScene()) {
        return;
    }
    // A block of this scene that starts right here already stands for the start, so a second one
    // would only double it.
    bool isThere = false;
    ForEachBlock(editor.Lines(),
                 [&](const CTimeBlock &block) { isThere |= Plays(block, scene) && block.start == now; });
    if (isThere) {
        return;
    }
    auto block = std::make_unique<CSceneTimeBlock>(&page, &scene);
    block->start = now;
    block->playing = block->isRecorded = true;
    block->holdsAtEnd = scene.HoldsAtEnd();
    CTimeLine &line = editor.FreeSceneLine(now, [&scene](const CTimeBlock &last) { return Plays(last, scene); });
    // The event needs the address from AddBlock's result, since `block` is null once it has been
    // moved.
    editor.events.Add({&editor.AddBlock(line, std::move(block)), false});
    editor.CommitSoon();
}

void RecordSceneStop(TimeLineParts &parts, const CScene &scene) {
    if (!parts.transport.RecordsScenes()) {
        return;
    }
    CLineEditor &editor = parts.editor;
    const int now = parts.scale.Pos(), limit = parts.scale.View().Length();
    const bool wasTapped = RemoveTaps(editor, scene, now);
    // A scene that fades out by itself ends when it has.
    const int fadeMs = std::max(scene.fadeOutElapsed, 0);
    std::vector<CTimeBlock *> ended;
    for (const auto &line : editor.Lines()) {
        const size_t before = ended.size();
        for (const auto &block : line->blocks) {
            if (Plays(*block, scene) && block->start < now && block->IsActiveAt(now, limit)) {
                // The block ends where the fade began: with a start at 2000, a stop noticed at
                // 5000 and 800 of fade elapsed, the length is 2200 and the end 4200. A fade that
                // takes up all the time since the start still leaves one time step.
                block->length = std::max(now - fadeMs - block->start, kTimeStepMs);
                CSceneTimeBlock::From(*block)->isRecorded = false;
                ended.push_back(block.get());
            }
        }
        // Lines on which nothing ended needn't be updated.
        if (ended.size() > before) {
            editor.UpdateLine(*line);
        }
    }
    for (CTimeBlock *block : ended) {
        editor.events.Add({block, true});
    }
    if (wasTapped || !ended.empty()) {
        editor.CommitSoon();
    }
}

void EndRecording(TimeLineParts &parts) {
    bool wereOpen = false;
    ForEachBlock(parts.editor.Lines(), [&wereOpen](CTimeBlock &block) {
        if (CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block)) {
            // `|=` evaluates its right side even when `wereOpen` is already true, so the marks of
            // all scene blocks are cleared. A short-circuiting `||` would stop at the first.
            wereOpen |= std::exchange(sceneBlock->isRecorded, false);
        }
    });
    if (wereOpen) {
        parts.editor.Refresh();
    }
}
