#pragma once

#include "common/timeline/blocks.h"
#include "tarvik/model/timeline/time_line_set.h"

/// A scene of a page on a shown time line.
class CSceneTimeBlock : public CTimeBlock {
public:
    CSceneTimeBlock(CPage *page, CScene *scene);
    explicit CSceneTimeBlock(const CTimeBlockData &data);

    std::unique_ptr<CTimeBlock> Clone() const override;
    void UpdateText() override;

    CPage *page = nullptr;  // not owned; both null for an empty block
    CScene *scene = nullptr;

protected:
    CSceneTimeBlock(const CSceneTimeBlock &other);
};
