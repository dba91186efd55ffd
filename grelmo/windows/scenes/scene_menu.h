#pragma once

#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_pictures.h"
#include "grelmo/windows/scenes/scenes_wnd.h"

class QAction;

/// Fills the menu of the panel's current scene. The entries outlive this object; each asks for its lock.
class CSceneMenu {
public:
    CSceneMenu(QMenu &menu, CScenesWnd &panel) : menu(menu), panel(panel) {}

    void AddTriggersAndPreview();
    void AddRenameAndDuplicate();
    void AddRemove();
    void AddBeatOrSound();
    void AddDisplay(CCustomColorButton &face);

private:
    /// Returns whether the project has changed.
    using Command = std::function<bool(CScenesWnd &, CMatrixScene &)>;

    QAction *Add(QMenu &to, SkinPicture icon, const QString &text, LockFeature lock, const Command &command);

    QMenu &menu;
    CScenesWnd &panel;
};
