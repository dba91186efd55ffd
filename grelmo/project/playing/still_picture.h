#pragma once

#include "grelmo/project/output/frames.h"
#include "grelmo/project/playing/scene_renderer.h"

/// The light of scenes that had to leave a slot before a newer one had come in over them. It lies below the slot's
/// items, and stands still.
class CStillPicture {
public:
    explicit CStillPicture(const CMatrixLayout &layout);

    /// Lays the item over it as the item is seen now.
    void Add(CSceneRenderer &item);
    /// So that nothing is left of it once that much time has passed.
    void FadeOut(int elapsedMs, int remainingMs);
    void Paint(Frames &frames) const;

private:
    Frames own;  // transparent where nothing was
    QPainter::CompositionMode blendMode = QPainter::CompositionMode_SourceOver;
    bool isEmpty = true;
    double opacity = 1;
};
