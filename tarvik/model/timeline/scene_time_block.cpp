#include "tarvik/model/timeline/scene_time_block.h"

#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/scene.h"

CSceneTimeBlock::CSceneTimeBlock(CPage *page, CScene *scene) : CTimeBlock(Scene), page(page), scene(scene) {
    CSceneTimeBlock::UpdateText();
}

CSceneTimeBlock::CSceneTimeBlock(const CTimeBlockData &data)
    : CTimeBlock(Scene, data), page(data.page), scene(data.scene) {
    CSceneTimeBlock::UpdateText();
}

CSceneTimeBlock::CSceneTimeBlock(const CSceneTimeBlock &other)
    : CTimeBlock(other), page(other.page), scene(other.scene) {
    CSceneTimeBlock::UpdateText();
}

std::unique_ptr<CTimeBlock> CSceneTimeBlock::Clone() const {
    return std::unique_ptr<CTimeBlock>(new CSceneTimeBlock(*this));
}

void CSceneTimeBlock::UpdateText() {
    label = page && scene ? page->name + " - " + scene->name : QStringLiteral("EMPTY");
}
