#pragma once

#include "tarvik/model/forward.h"

/// A scene that plays on a page, with the levels from which it fades. The page owns it, and the show lists those of all
/// pages in the order of their start.
class CPageScene {
public:
    /// Starts to fade from what the output shows now.
    CPageScene(CPage &page, CScene &scene);

    /// Takes what the playing scenes output, or what is edited when the scene is being edited.
    void CaptureLevels();
    void SetLevels(const Layer &levels);
    void ClearLevels();

    CPage *page;
    CScene *scene;
    Layer from;      // only the universes that the scene uses are kept up to date
    float seen = 1;  // how much of the scene its fades let through, 0 to 1
};
