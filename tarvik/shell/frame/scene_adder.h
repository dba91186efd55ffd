#pragma once

#include "tarvik/model/forward.h"

class CDeskWindows;
class QWidget;

/// The commands that add scenes and trigger buttons.
class CSceneAdder {
public:
    CSceneAdder(QWidget &window, CDeskWindows &windows) : window(window), windows(windows) {}

    /// A scene, or an effect scene while the window shows those. Ctrl held over a click: into its editor.
    void AddScene(bool isClicked = true);
    void AddTrigger();
    void ConvertEffectToScene(CPage &page, CEffectScene &running);

private:
    bool CanAdd() const;
    /// False when the user cancelled.
    bool AskAndAdd(CPage &page, const CEffectScene *running);
    void ButtonsChanged();

    QWidget &window;
    CDeskWindows &windows;
};
