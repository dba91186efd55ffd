#pragma once

#include "common/windows/timeline/time_line_host.h"

class CSceneTimeBlock;

/// What the blocks on the desk's scene lines do: each plays one scene of a page. A place of the time line has one
/// light, however it was reached.
class CSceneBlocks : public TimeLineBlocks {
public:
    void Play(const TimeLines &lines, const PlayStep &step) override;
    void Stop(const TimeLines &lines, CTimeBlock &block) override;

    std::unique_ptr<CTimeBlock> FromDrag(const QDropEvent &event) override;
    QColor ColorOf(const CTimeBlock &block) const override;
    void SetColors(const BlockColors &colors) override;
    QColor UsualColor() const override;
    QColor AskColor(const QColor &present, QWidget *parent) override;
    bool EditFilter(TimeMedia &media, QWidget *parent) override;

private:
    void Seek(const TimeLines &lines, const PlayStep &step);
    void TakeOver(const TimeLines &lines, const PlayStep &step);
    template <class IsReached>
    void Follow(const TimeLines &lines, IsReached isReached);

    std::vector<CSceneTimeBlock *> due;  // of one step; kept for its room
};
