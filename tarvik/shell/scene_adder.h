#pragma once

#include "tarvik/model/forward.h"

class CDeskWindows;
class QWidget;

/// The commands that add scenes and trigger buttons.
class CSceneAdder {
public:
    CSceneAdder(QWidget &window, CDeskWindows &windows) : window(window), windows(windows) {}

    void AddScene();
    void AddTrigger();
    void ConvertEffectToScene(CPage &page, CEffectScene &running);

private:
    QWidget &window;
    CDeskWindows &windows;
};
