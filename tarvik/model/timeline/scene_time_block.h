#pragma once

#include "common/timeline/blocks.h"
#include "tarvik/model/timeline/time_line_set.h"

/// A scene of a page on a shown time line.
class CSceneTimeBlock : public CTimeBlock {
public:
    CSceneTimeBlock(CPage *page, CScene *scene);
    /// For the user. It is as long as the scene, if that ends by itself; else its length is left open.
    static std::unique_ptr<CSceneTimeBlock> New(CPage &page, CScene &scene);
    explicit CSceneTimeBlock(const CTimeBlockData &data);

    std::unique_ptr<CTimeBlock> Clone() const override;
    void UpdateText() override;
    int NaturalLength() const override;
    bool IsEmpty() const override { return !page || !scene; }
    bool PlaysSame(const CTimeBlock &other) const override { return From(other) && From(other)->scene == scene; }

    /// Null for the other kinds.
    static CSceneTimeBlock *From(CTimeBlock &block);
    static const CSceneTimeBlock *From(const CTimeBlock &block) { return From(const_cast<CTimeBlock &>(block)); }

    CPage *page = nullptr;  // not owned; both null for an empty block
    CScene *scene = nullptr;
    bool holdsAtEnd = false;  // as CTimeBlockData has it
    bool isRecorded = false;  // right now: it lasts until its scene ends

protected:
    CSceneTimeBlock(const CSceneTimeBlock &other);
};

// Between the show's tracks and the window's lines.
std::unique_ptr<CTimeLine> MakeTimeLine(const CTimeLineTrack &track);
CTimeLineTrack MakeTrack(const CTimeLine &line);
