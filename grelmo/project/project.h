#pragma once

#include "grelmo/project/layout/shapes.h"
#include "grelmo/project/output/frames.h"
#include "grelmo/project/output/universe_store.h"
#include "grelmo/project/project_content.h"

/// The mapper's document. GUI thread only.
class CProject {
public:
    CMatrixLayout &Layout() { return content.layout; }
    /// After matrices were added, resized or patched anew.
    void UpdateMatrices() { frames.Fit(content.layout); }

    ProjectContent content;
    CUniverseStore universes;
    Frames frames;
    CShapes shapes;
};
