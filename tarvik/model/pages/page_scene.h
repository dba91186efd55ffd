#pragma once

#include "tarvik/model/forward.h"

/// A scene that plays on a page, with the levels from which it and its steps fade. The page owns it, and the show lists
/// those of all pages in the order of their start.
class CPageScene {
public:
    /// Starts to fade from what the output shows now.
    CPageScene(CPage &page, CScene &scene);
    static int NextStart();  // a place over all others

    /// The scene's next fade begins with what the playing scenes output, or with what is edited when the scene is being
    /// edited.
    void CaptureLevels();
    void SetLevels(const Layer &levels) { Keep(levels, from); }
    void SetStepLevels(const Layer &levels) { Keep(levels, stepFrom); }

    CPage *page;
    CScene *scene;
    int start;  // its place among all starts: later ones write over the levels of earlier ones
    // Only the universes that the scene uses are kept up to date.
    Layer from;      // the light when the scene began to fade in or out
    Layer stepFrom;  // what the scene itself showed when the fade of its current step began
    float seen;      // how much of the scene its fades let through, 0 to 1
    bool fadesIn;    // and so it also writes the light that it found

private:
    void Keep(const Layer &levels, Layer &kept) const;
};
