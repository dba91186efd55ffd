#pragma once

#include "tarvik/windows/desk_window.h"

struct FadeSide;

/// The window with the cross-fade, as the rest of the desk speaks to it.
class CFadingWindow : public CDeskWindow {
public:
    /// To the end of that list, unless it is there already.
    virtual void AddScene(CScene &scene, const FadeSide &side) = 0;
};
