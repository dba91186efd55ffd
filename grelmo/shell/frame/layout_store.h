#pragma once

#include <QSize>
#include <QString>
#include <vector>

#include "grelmo/windows/mapper_window.h"

class CMainActions;
class CSettingsKeeper;
class OLDockWidget;
class QAction;
class QMainWindow;

/// The docks of the main window, and their arrangement in the files beside the program.
class CLayoutStore : public CMapperWindow {
public:
    static constexpr const char *kLiveLayout = "Live.lay3";
    static constexpr const char *kStandAloneLayout = "StandAlone.lay3";

    CLayoutStore(QMainWindow &window, CMainActions &commands);

    /// Layouts know it by its object name. It gets its entry in the View menu.
    void AddDock(OLDockWidget &dock);

    /// It shows in the stand-alone layout and in no other, whatever the files say.
    void SetStandAloneDock(OLDockWidget &dock);

    /// Into the file that was loaded last.
    void SaveLayout() const;
    /// Hands the layout over if it has changed since the last call.
    void Keep(CSettingsKeeper &keeper);
    /// A file that is missing or no layout gives the default one.
    void LoadLayout(const QString &file);

    void OptionsChanged() override;

private:
    struct Layout {
        QString file;
        QByteArray state;
        std::vector<std::pair<bool, QSize>> docks;  // whether they are there

        bool operator==(const Layout &other) const;
        void Write() const;
    };

    Layout Present() const;
    OLDockWidget *Find(const char *name) const;
    void ApplyDefaultLayout();
    void ApplyLiveLayout();
    void ApplyStandAloneLayout();
    bool IsStandAlone() const { return standAloneDock && loaded == kStandAloneLayout; }
    void LockLayout(bool lock);

    QMainWindow &window;
    CMainActions &commands;
    std::vector<OLDockWidget *> docks;
    std::vector<QAction *> entries;  // of the docks, in the View menu
    OLDockWidget *standAloneDock = nullptr;
    QString loaded = kLiveLayout;
    bool isLocked = false;
    Layout kept;
};
