#pragma once

#include "grelmo/project/playing/scene_renderer.h"
#include "grelmo/project/timeline/time_line_set.h"

// The blocks that only the mapper's time lines have, as a window shows and plays them.

class CTransitionTimeBlock;

/// Plays a scene on a selection.
class CSceneTimeBlock : public CTimeBlock {
public:
    CSceneTimeBlock(CMatrixScene *scene, const SelectionAreas &areas, const TimeBlockData &times = {0, -1, -1, {}});

    std::unique_ptr<CTimeBlock> Clone() const override;
    void UpdateText() override;
    bool IsEmpty() const override { return !scene; }
    bool PlaysSame(const CTimeBlock &other) const override;
    void GoOnFor(CTimeBlock &other) override;
    /// The scene plays on through the transitions that touch the block.
    bool IsOutside(int time) const override;
    /// The block's start, or that of the transition that brings it in.
    int Entry() const;
    /// Of the blocks that play the same without a gap: the scene keeps its place through all of them.
    const CSceneTimeBlock &First() const;

    /// Null for the other kinds.
    static CSceneTimeBlock *From(CTimeBlock &block);
    static const CSceneTimeBlock *From(const CTimeBlock &block) { return From(const_cast<CTimeBlock &>(block)); }

    /// Copies of the block share it, so that undo points are cheap: change it only when the matrices have changed.
    CMatrixSelection &Selection() const { return *selection; }
    /// For this block alone.
    void SetAreas(const SelectionAreas &areas);

    CMatrixScene *scene;                                            // null after it was removed
    PlayItemId item = 0;                                            // that it has started
    CTransitionTimeBlock *incoming = nullptr, *outgoing = nullptr;  // see LinkBlocks
    CSceneTimeBlock *before = nullptr;  // plays the same up to the start of this one; linked, too

private:
    std::shared_ptr<CMatrixSelection> selection;
};

/// Leads from the scene block that ends at its start to the one that starts at its end.
class CTransitionTimeBlock : public CTimeBlock {
public:
    explicit CTransitionTimeBlock(CTransition *transition, const TimeBlockData &times = {0, -1, -1, {}});

    std::unique_ptr<CTimeBlock> Clone() const override;
    void UpdateText() override;
    bool IsEmpty() const override { return !transition; }

    /// Null for the other kinds.
    static CTransitionTimeBlock *From(CTimeBlock &block);
    static const CTransitionTimeBlock *From(const CTimeBlock &block) { return From(const_cast<CTimeBlock &>(block)); }

    CTransition *transition;  // the project's, but it takes as long as the block; null after it was removed
    CSceneTimeBlock *sceneBefore = nullptr, *sceneAfter = nullptr;  // see LinkBlocks
};

/// A stretch of the time line that a stand-alone device gets as a scene.
class CSaTimeBlock : public CTimeBlock, public SaSettings {
public:
    explicit CSaTimeBlock(const QString &name = {}, const TimeBlockData &times = {0, -1, -1, {}});

    std::unique_ptr<CTimeBlock> Clone() const override;
    void UpdateText() override { label = name; }

    QString name;  // not stored
};

/// Ties the scene and transition blocks of a line that touch each other. After every change of the line; copies of
/// blocks are without links.
void LinkBlocks(CTimeLine &line);

// Between the project's tracks and the window's lines. Stand-alone blocks are named by their place.
std::unique_ptr<CTimeLine> MakeTimeLine(const CTimeLineTrack &track);
CTimeLineTrack MakeTrack(const CTimeLine &line);
