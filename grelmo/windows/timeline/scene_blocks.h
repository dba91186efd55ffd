#pragma once

#include "common/windows/timeline/time_line_host.h"
#include "grelmo/project/timeline/block_player.h"

class CTimeLinePane;

/// What the blocks on the mapper's scene lines do, for one pane.
class CSceneBlocks : public TimeLineBlocks {
public:
    /// The pane needn't be built yet.
    CSceneBlocks(CProject &project, CTimeLinePane &pane) : player(project), pane(pane) {}

    void Play(const TimeLines &lines, const PlayStep &step) override { player.Play(lines, step); }
    void Stop(const TimeLines &lines, CTimeBlock &block) override;

    std::unique_ptr<CTimeBlock> FromDrag(const QDropEvent &event) override;
    void FillSceneMenu(QMenu &menu) override;
    QColor ColorOf(const CTimeBlock &block) const override;
    void SetColors(const BlockColors &colors) override;
    QColor UsualColor() const override;
    QColor AskColor(const QColor &present, QWidget *parent) override;
    bool EditFilter(TimeMedia &media, QWidget *parent) override;

    /// Makes the areas of the current block the project's current selection.
    void ShowAreas() const;

    CBlockPlayer player;

private:
    void TakeAreas();

    CTimeLinePane &pane;
};
