/*
 * Turns stored track records into time line blocks that play a scene of a page, and back again.
 * MakeTimeLine() builds the blocks from records, a block works out its label and natural length
 * from the page and scene it points to, and MakeTrack() copies those pointers into records. A null
 * page or scene makes a block empty, and label and length allow for that.
 */
#include "tarvik/model/timeline/scene_time_block.h"

#include "common/effects/play_speed.h"
#include "common/timeline/tracks.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/scene.h"

CSceneTimeBlock::CSceneTimeBlock(CPage *page, CScene *scene) : CTimeBlock(Scene), page(page), scene(scene) {
    CSceneTimeBlock::UpdateText();
}

CSceneTimeBlock::CSceneTimeBlock(const CTimeBlockData &data)
    : CTimeBlock(Scene, data), page(data.page), scene(data.scene), holdsAtEnd(data.holdsAtEnd) {
    CSceneTimeBlock::UpdateText();
}

// isRecorded is left out, so a copy of a block that is being recorded starts with it false.
CSceneTimeBlock::CSceneTimeBlock(const CSceneTimeBlock &other)
    : CTimeBlock(other), page(other.page), scene(other.scene), holdsAtEnd(other.holdsAtEnd) {}

std::unique_ptr<CSceneTimeBlock> CSceneTimeBlock::New(CPage &page, CScene &scene) {
    auto block = std::make_unique<CSceneTimeBlock>(&page, &scene);
    // At another speed, or with a scene that holds its last levels, the length stays as the base
    // class set it.
    if (!scene.HoldsAtEnd() && scene.speed == kNormalPlaySpeed) {
        block->length = block->NaturalLength();
    }
    return block;
}

std::unique_ptr<CTimeBlock> CSceneTimeBlock::Clone() const {
    // The copy constructor is protected, so std::make_unique couldn't reach it.
    return std::unique_ptr<CTimeBlock>(new CSceneTimeBlock(*this));
}

void CSceneTimeBlock::UpdateText() {
    label = page && scene ? page->name + " - " + scene->name : QStringLiteral("EMPTY");
}

int CSceneTimeBlock::NaturalLength() const {
    // IsEmpty() comes first because the later tests dereference scene. -1 stands for no natural
    // end; a scene that holds gives it only if this block holds too.
    if (IsEmpty() || isRecorded || scene->loops == 0 || (holdsAtEnd && scene->HoldsAtEnd())) {
        return -1;
    }
    return scene->PlayEndTime();
}

CSceneTimeBlock *CSceneTimeBlock::From(CTimeBlock &block) {
    return block.kind == Scene ? static_cast<CSceneTimeBlock *>(&block) : nullptr;
}

std::unique_ptr<CTimeLine> MakeTimeLine(const CTimeLineTrack &track) {
    return LineFromTrack(track,
                         [](const CTimeBlockData &record, int) { return std::make_unique<CSceneTimeBlock>(record); });
}

CTimeLineTrack MakeTrack(const CTimeLine &line) {
    return TrackFromLine<CTimeBlockData>(line, [](const CTimeBlock &block) {
        CTimeBlockData record;
        if (const CSceneTimeBlock *sceneBlock = CSceneTimeBlock::From(block)) {
            record.page = sceneBlock->page;
            record.scene = sceneBlock->scene;
            record.holdsAtEnd = sceneBlock->holdsAtEnd;
            // The empty test must precede GoesOn(), which is called through the page pointer. A
            // block that isn't playing is never marked off.
            record.isOff = block.playing && !sceneBlock->IsEmpty() && !record.page->GoesOn(*record.scene);
        }
        return record;
    });
}
