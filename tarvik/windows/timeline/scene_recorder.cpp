#include "tarvik/windows/timeline/scene_recorder.h"

#include "common/windows/timeline/time_line_parts.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/timeline/scene_time_block.h"

namespace {

bool Plays(const CTimeBlock &block, const CScene &scene) {
    const CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block);
    return sceneBlock && sceneBlock->scene == &scene;
}

/// On the lowest line that has one.
template <class Matches>
CBlockSelection::Entry FindBlock(const TimeLines &lines, const CScene &scene, Matches matches) {
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
        for (const auto &block : (*line)->blocks) {
            if (Plays(*block, scene) && matches(*block)) {
                return {block.get(), line->get()};
            }
        }
    }
    return {};
}

}  // namespace

void RecordSceneStart(TimeLineParts &parts, CPage &page, CScene &scene) {
    CLineEditor &editor = parts.editor;
    const int now = parts.scale.Pos();
    // Effect scenes lie on no page, so a block couldn't name them.
    if (!parts.transport.RecordsScenes() || scene.IsEffectScene() ||
        FindBlock(editor.Lines(), scene, [now](const CTimeBlock &block) { return block.start == now; }).block) {
        return;
    }
    auto block = std::make_unique<CSceneTimeBlock>(&page, &scene);
    block->start = now;
    block->playing = true;
    CTimeLine &line = editor.FreeSceneLine(now, [&scene](const CTimeBlock &last) { return Plays(last, scene); });
    editor.events.Add({&editor.AddBlock(line, std::move(block)), false});
    editor.CommitSoon();
}

void RecordSceneStop(TimeLineParts &parts, const CScene &scene) {
    if (!parts.transport.RecordsScenes()) {
        return;
    }
    CLineEditor &editor = parts.editor;
    const int now = parts.scale.Pos(), limit = parts.scale.View().Length();
    const auto endsNow = [now](const CTimeBlock &block) { return block.stop == now; };
    const auto holdsNow = [now, limit](const CTimeBlock &block) { return block.IsActiveAt(now, limit); };
    const auto [block, line] = FindBlock(editor.Lines(), scene, holdsNow);
    if (!block || block->start == now || FindBlock(editor.Lines(), scene, endsNow).block) {
        return;
    }
    block->length = now - block->start;
    editor.UpdateLine(*line);
    editor.events.Add({block, true});
    editor.CommitSoon();
}
