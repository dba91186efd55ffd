#pragma once

#include <QAction>
#include <QMenu>
#include <functional>
#include <memory>
#include <vector>

class QMainWindow;
class QToolBar;

/// The commands of the main window, menu by menu. The table in the body says how each looks.
enum class Command {
    New,
    Open,
    RecentFiles,
    Save,
    SaveAs,
    ImportPatch,
    ImportScenes,
    OpenTriggers,
    SaveTriggers,
    ResetTriggers,
    ExportPatchCsv,
    ExportPatchText,
    PrintPatch,
    Close,
    AddScene,
    AddTrigger,
    ReleaseScenes,
    ReleaseEffects,
    ReleaseLive,
    ReleaseCommands,
    ReleaseAll,
    DmxMute,
    DmxLevels,
    StandAlone,
    LivePanel,
    StayOnTop,
    BeatOnOff,
    BeatWindow,
    Options,
    ShortCuts,
    RemoteServer,
    Link3D,
    Sorvane,
    ShowIp,
    UpdateSoftware,
    Manual,
    About,
    Count
};

/// All actions of the main window, in its menus and its tool bar. An action exists from the start, but the user only
/// sees it once somebody offers the command: what the desk can't do yet has no entry.
class CMainActions : public QObject {
    Q_OBJECT

public:
    explicit CMainActions(QMainWindow &window);
    ~CMainActions() override;

    /// Before Build.
    void Offer(Command command, std::function<void()> run);
    /// Fills menus and tool bar with what is offered. Widgets may then be added to the end of the tool bar.
    void Build();

    QAction &operator[](Command command) const { return *actions[size_t(command)]; }
    QMenu &RecentFiles() const { return *recentFiles; }
    QToolBar &ToolBar() const { return *toolBar; }

    /// Another text than that of the table, by its number: "Stop" in place of "Start".
    void SetText(Command command, int text);
    void Retranslate();

private:
    struct Row;
    static const std::vector<Row> &Rows();
    QString TextOf(Command command) const;
    void SetPictures();

    QMainWindow &window;
    std::vector<QAction *> actions;  // of the window
    std::vector<int> texts;
    std::vector<bool> offered;
    std::vector<std::pair<QMenu *, int>> menus;  // with the number of their text
    std::unique_ptr<QMenu> recentFiles;
    QToolBar *toolBar;
};
