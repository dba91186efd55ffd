#pragma once

#include <functional>

#include "grelmo/project/output/universe_store.h"
#include "grelmo/project/playing/play_slots.h"

class CProject;

/// Renders a stretch of a time line into the frames of a stand-alone show. They follow from the time line alone: what
/// plays rests meanwhile, and no frame is painted before all its pictures are there. The levels that the project has
/// for the outputs stay as they are. Nobody else may let the project play meanwhile, or take anything out of it.
class CSaFrameRenderer {
public:
    /// Lets the project play the blocks at that time; -1 lies before all of them.
    using Seek = std::function<void(int ms)>;

    CSaFrameRenderer(CProject &project, Seek seek, int startMs);
    /// What played before goes on.
    ~CSaFrameRenderer();
    Q_DISABLE_COPY(CSaFrameRenderer)

    /// Doesn't wait: false while pictures of the frame are being made. Call it again then.
    bool RenderNext();
    /// Of the frame that was rendered last; null for a universe that doesn't exist.
    const quint8 *LevelsOf(int universe) const;

private:
    void Privately(const std::function<void()> &play);
    void ReleaseAll();
    /// Puts the project's slots aside, or back.
    void ExchangeSlots();
    void PlayAhead();
    bool FetchPictures();

    CProject &project;
    const Seek seek;
    int timeMs;
    size_t stage = 0;  ///< of the next frame
    LevelBank levels{};
    CPlaySlots resting;
    CTransition *restingTransition = nullptr;  // the project's playing one
};
