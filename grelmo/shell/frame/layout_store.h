#pragma once

#include <QString>
#include <vector>

#include "grelmo/windows/mapper_window.h"

class CMainActions;
class OLDockWidget;
class QAction;
class QMainWindow;

/// The docks of the main window, and their arrangement in the files beside the program.
class CLayoutStore : public CMapperWindow {
public:
    static constexpr const char *kLiveLayout = "Live.lay3";

    CLayoutStore(QMainWindow &window, CMainActions &commands);

    /// Layouts know it by its object name. It gets its entry in the View menu.
    void AddDock(OLDockWidget &dock);

    void SaveLayout(const QString &file) const;
    /// A file that is missing or no layout gives the default one.
    void LoadLayout(const QString &file);

    void OptionsChanged() override;

private:
    OLDockWidget *Find(const char *name) const;
    void ApplyDefaultLayout();
    void LockLayout(bool lock);

    QMainWindow &window;
    CMainActions &commands;
    std::vector<OLDockWidget *> docks;
    std::vector<QAction *> entries;  // of the docks, in the View menu
    bool isLocked = false;
};
