/*
 * Turns one live start or stop of a scene into blocks at the cursor. The time is read once, in the
 * constructor, so a recorder fits a single event. A start ends the block shown in the same areas
 * and appends a transition and the new scene; a stop ends the scene's blocks and brings back what
 * lies below. Each change ends in UpdateLine and CommitSoon.
 */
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
            // Each match replaces the one before, so this gives the highest only as long as
            // ForEachItem runs from bottom to top. Items that don't match are passed over, even if
            // they lie higher.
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
    // The entry counts as showing, the end doesn't. A block with an open end lasts until `limit`.
    return block.Entry() <= now && now < std::min(block.EndOr(limit), limit);
}

/// Trigger buttons play on selections of their own.
void CSceneRecorder::RecordStart(CMatrixScene &scene) {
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
    // It is already recorded here, so a repeated start adds nothing.
    if (shown.block && shown.block->scene == &scene) {
        return;
    }
    // Calling End instead would fail for a block without a transition: its start equals `now`, and
    // it has no `incoming` to shorten.
    if (shown.block && shown.block->Entry() == now) {  // it was never seen
        shown.block->scene = &scene;
        shown.block->UpdateText();
        editor.UpdateLine(*shown.line);
        return editor.CommitSoon();
    }
    const auto playsScene = [&scene](const CTimeBlock &last) {
        return last.kind == CTimeBlock::Scene && CSceneTimeBlock::From(last)->scene == &scene;
    };
    CTimeLine &line = shown.block ? *shown.line : editor.FreeSceneLine(now, playsScene);
    if (shown.block) {
        End(*shown.block);
    }
    // As an argument, AddTransition runs before AddScene, so the transition precedes its scene in
    // the line and also supplies its start.
    CTimeBlock &added = AddScene(line, scene, where, AddTransition(line));
    editor.UpdateLine(line);
    editor.events.Add({&added, false});
    editor.CommitSoon();
}

void CSceneRecorder::RecordStop(const CMatrixScene &scene) {
    const auto isScene = [&scene](const CSceneRenderer &item) { return &item.scene == &scene; };
    const auto hasEnded = [&](const CSceneTimeBlock &block) {
        // Blocks entered at this very moment are left out, because End needs an entry before
        // `now`.
        return block.scene == &scene && block.Entry() != now && IsShowing(block) &&
               !FindStaying(project.playSlots, block.Selection(), isScene);
    };
    // Searched afresh each time, since the body adds blocks to the lines. It comes to an end
    // because End moves the block's end to `now`, where IsShowing no longer counts it.
    for (Found ended = Find(hasEnded); ended.block; ended = Find(hasEnded)) {
        const auto [block, line] = ended;
        End(*block);
        // Added even if nothing lies below; the scene then goes out through the transition.
        const int next = AddTransition(*line);
        // What lay below comes to light again.
        if (CSceneRenderer *below = FindStaying(project.playSlots, block->Selection(), std::not_fn(isScene))) {
            AddScene(*line, below->scene, block->Selection(), next);
        }
        editor.UpdateLine(*line);
        editor.events.Add({block, true});
        editor.CommitSoon();
    }
}

/// A transition that is still bringing it in is cut short.
void CSceneRecorder::End(CSceneTimeBlock &block) const {
    // With a transition from 1000 to 3000 and `now` at 1800, the block's start moves from 3000 to
    // 1799, the transition shrinks to 799 and the block gets a length of 1.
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
    // With `now` at 5000 and a duration of 2000 the next block starts at 7000; without a
    // transition it starts at 5000.
    return now + transition->duration;
}

CTimeBlock &CSceneRecorder::AddScene(CTimeLine &line, CMatrixScene &scene, const SelectionAreas &areas,
                                     int start) const {
    // The length stays at -1, since it is unknown until a later End sets it.
    CTimeBlock &block =
        *line.blocks.emplace_back(std::make_unique<CSceneTimeBlock>(&scene, areas, TimeBlockData{start, -1, -1, {}}));
    block.playing = true;
    return block;
}
