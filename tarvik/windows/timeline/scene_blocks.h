#pragma once

#include "common/windows/timeline/time_line_host.h"

class CSceneTimeBlock;

/// What the blocks on the desk's scene lines do: each plays one scene of a page.
class CSceneBlocks : public TimeLineBlocks {
public:
    void Play(const TimeLines &lines, const PlayStep &step) override;
    void Stop(const TimeLines &lines, CTimeBlock &block) override;

    std::unique_ptr<CTimeBlock> FromDrag(const QDropEvent &event) override;
    QColor ColorOf(const CTimeBlock &block) const override;
    bool Recolor(const CBlockSelection &selection, bool useDefault, QWidget *parent) override;
    bool EditFilter(TimeMedia &media, QWidget *parent) override;

private:
    std::vector<CSceneTimeBlock *> due;  // of one step; kept for its room
};
