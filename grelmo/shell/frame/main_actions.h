#pragma once

#include <QObject>
#include <array>
#include <functional>
#include <optional>

#include "common/base/texts.h"

class QAction;
class QMainWindow;
class QMenu;
class QToolBar;

/// The commands of the main window. The table in the body says where each stands and how it looks.
enum class Command {
    New,
    AddMatrix,
    Open,
    Import,
    Save,
    SaveAs,
    RecentFiles,  // a menu
    Close,
    DmxLevels,
    Record,
    Dimmer,
    Options,
    ShortCuts,
    EditProfile,
    StandAlone,
    RemoteServer,
    Sorvane,
    Manual,
    ShowIp,
    About,
    Count
};

/// All actions of the main window, in its menus and its tool bar. An action exists from the start, but the user only
/// sees it once somebody offers the command, and a menu only while it has entries.
class CMainActions : public QObject {
public:
    enum Menu { FileMenu, OutputMenu, ViewMenu, ToolsMenu, HelpMenu, kMenus };

    static constexpr QSize kToolSize{32, 32};

    explicit CMainActions(QMainWindow &window);

    /// Before Build.
    void Offer(Command command, std::function<void()> run);
    /// Fills menus and tool bar with what is offered, behind what others have put into the menus.
    void Build();

    QAction &operator[](Command command) const { return *actions[size_t(command)]; }
    QMenu &MenuAt(Menu menu) const { return *menus[menu]; }
    QMenu &RecentFiles() const { return *recentFiles; }
    QToolBar &ToolBar() const { return *toolBar; }

    /// In place of its usual name.
    void SetText(Command command, Text text);
    /// Those that replace the project, or add to it.
    void EnableFileActions(bool on);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    static constexpr size_t kCommands = size_t(Command::Count);

    void Retranslate();

    QMainWindow &window;
    std::array<QAction *, kCommands> actions{};  // of the window
    std::array<bool, kCommands> offered{};
    std::array<std::optional<Text>, kCommands> texts{};
    std::array<QMenu *, kMenus> menus{};
    QMenu *recentFiles;
    QToolBar *toolBar;
};
