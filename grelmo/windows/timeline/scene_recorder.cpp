#include "grelmo/windows/timeline/scene_recorder.h"

#include "common/windows/timeline/time_line_parts.h"
#include "grelmo/project/project.h"

namespace {

/// The highest item there that isn't on its way out, if it matches.
template <class Matches>
CSceneRenderer *FindStaying(const CPlaySlots &playSlots, const CMatrixSelection &selection, Matches matches) {
    CSceneRenderer *found = nullptr;
    playSlots.ForEachItem([&](CSceneRenderer &item) {
        if (item.state == CSceneRenderer::State::Playing && !item.IsStill() && item.Selection().IsSame(selection) &&
            matches(item)) {
            found = &item;
        }
    });
    return found;
}

}  // namespace

CSceneRecorder::CSceneRecorder(TimeLineParts &parts, CProject &project)
    : editor(parts.editor), project(project), now(parts.scale.Pos()), limit(parts.scale.View().Length()) {}

/// The last one.
template <class Matches>
CSceneRecorder::Found CSceneRecorder::Find(Matches matches) const {
    Found found;
    for (const auto &line : editor.Lines()) {
        for (const auto &any : line->blocks) {
            if (CSceneTimeBlock *block = CSceneTimeBlock::From(*any); block && matches(*block)) {
                found = {block, line.get()};
            }
        }
    }
    return found;
}

/// Also while its transition is still bringing it in.
bool CSceneRecorder::IsShowing(const CSceneTimeBlock &block) const {
    return block.Entry() <= now && now < std::min(block.EndOr(limit), limit);
}

/// Trigger buttons play on selections of their own.
void CSceneRecorder::RecordStart(CMatrixScene &scene) {
    RecordStop(scene);  // nobody is told what it puts out on one selection and leaves on another
    project.playSlots.ForEachItem([&](const CSceneRenderer &item) {
        if (&item.scene == &scene && item.state == CSceneRenderer::State::Playing && !item.IsStill() &&
            project.playSlots.IsOnTop(item)) {
            RecordStartOn(scene, item.Selection());
        }
    });
}

void CSceneRecorder::RecordStartOn(CMatrixScene &scene, const CMatrixSelection &where) {
    const Found shown =
        Find([&](const CSceneTimeBlock &block) { return IsShowing(block) && block.Selection().IsSame(where); });
    if (shown.block && shown.block->scene == &scene) {
        return;
    }
    if (shown.block && shown.block->Entry() == now) {  // it was never seen
        shown.block->scene = &scene;
        shown.block->UpdateText();
        editor.UpdateLine(*shown.line);
        return editor.CommitSoon();
    }
    CTimeLine &line = shown.block ? *shown.line : FreeLine(now, scene);
    if (shown.block) {
        End(*shown.block);
    }
    CTimeBlock &added = AddScene(line, scene, where, AddTransition(line));
    editor.UpdateLine(line);
    editor.events.Add({&added, false});
    editor.CommitSoon();
}

/// That of the scene, and of others that were recorded and have gone.
void CSceneRecorder::RecordStop(const CMatrixScene &scene) {
    const auto hasEnded = [&](const CSceneTimeBlock &block) {
        const bool mayEnd = block.scene == &scene || (block.scene && block.playing && !block.item);
        return mayEnd && block.Entry() != now && IsShowing(block) &&
               !FindStaying(project.playSlots, block.Selection(),
                            [&block](const CSceneRenderer &item) { return &item.scene == block.scene; });
    };
    for (Found ended = Find(hasEnded); ended.block; ended = Find(hasEnded)) {
        CSceneTimeBlock *const block = ended.block;
        End(*block);
        const CSceneRenderer *const below = FindStaying(
            project.playSlots, block->Selection(),
            [&](const CSceneRenderer &item) { return &item.scene != block->scene && &item.scene != &scene; });
        CTimeLine &line = below ? LayOver(below->scene, *block, *ended.line) : *ended.line;
        AddTransition(line);
        editor.UpdateLine(line);
        editor.events.Add({block, true});
        editor.CommitSoon();
    }
}

/// What lay below comes to light again at its old place, under all that has started since. So it plays through on the
/// line, and the block that covered it moves to another one, which is returned.
CTimeLine &CSceneRecorder::LayOver(CMatrixScene &below, CSceneTimeBlock &block, CTimeLine &line) const {
    const int entry = block.Entry();
    const auto stays = [&block](const auto &any) { return any.get() != &block && any.get() != block.incoming; };
    const auto moved = std::stable_partition(line.blocks.begin(), line.blocks.end(), stays);
    std::vector<std::unique_ptr<CTimeBlock>> upper(std::make_move_iterator(moved),
                                                   std::make_move_iterator(line.blocks.end()));
    line.blocks.erase(moved, line.blocks.end());

    const auto wasCovered = [&](const auto &any) {
        const CSceneTimeBlock *const scene = CSceneTimeBlock::From(*any);
        return scene && scene->scene == &below && scene->stop == entry && scene->Selection().IsSame(block.Selection());
    };
    const auto covered = std::find_if(line.blocks.begin(), line.blocks.end(), wasCovered);
    if (covered != line.blocks.end()) {
        (*covered)->length = -1;
        (*covered)->playing = true;
    } else {  // it was playing before the recording began
        AddScene(line, below, block.Selection(), std::max(entry - 1, 0));
    }
    editor.UpdateLine(line);
    CTimeLine &other = FreeLine(entry, *block.scene);
    std::move(upper.begin(), upper.end(), std::back_inserter(other.blocks));
    return other;
}

/// If possible one that the scene had before.
CTimeLine &CSceneRecorder::FreeLine(int ms, const CMatrixScene &scene) const {
    return editor.FreeSceneLine(ms, [&scene](const CTimeBlock &last) {
        const CSceneTimeBlock *const block = CSceneTimeBlock::From(last);
        return block && block->scene == &scene;
    });
}

/// A transition that is still bringing it in is cut short.
void CSceneRecorder::End(CSceneTimeBlock &block) const {
    if (block.start >= now) {
        block.start = now - 1;
        block.incoming->length = block.start - block.incoming->start;
    }
    block.length = now - block.start;
}

/// Returns when the next block starts.
int CSceneRecorder::AddTransition(CTimeLine &line) const {
    CTransition *const transition = project.choices.Transition();
    if (!transition || transition->duration <= 0) {
        return now;
    }
    line.blocks.push_back(
        std::make_unique<CTransitionTimeBlock>(transition, TimeBlockData{now, -1, transition->duration, {}}));
    return now + transition->duration;
}

CTimeBlock &CSceneRecorder::AddScene(CTimeLine &line, CMatrixScene &scene, const SelectionAreas &areas,
                                     int start) const {
    CTimeBlock &block =
        *line.blocks.emplace_back(std::make_unique<CSceneTimeBlock>(&scene, areas, TimeBlockData{start, -1, -1, {}}));
    block.playing = true;
    return block;
}
