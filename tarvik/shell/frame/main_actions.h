#pragma once

#include <QAction>
#include <QMenu>
#include <array>
#include <functional>

#include "common/base/texts.h"

class QMainWindow;
class QToolBar;

/// The commands of the main window. The table in the body says where each stands and how it looks.
enum class Command {
    New,
    Open,
    RecentFiles,  // a menu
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

    /// Before Build.
    void Offer(Command command, std::function<void()> run);
    /// Fills menus and tool bar with what is offered. Widgets may then be added to the end of the tool bar.
    void Build();

    QAction &operator[](Command command) const { return *actions[size_t(command)]; }
    /// For a key with Ctrl: the command can ask, so as not to take that Ctrl for a wish of its own.
    void RunByKey(Command command);
    bool IsRunByKey() const { return isRunByKey; }
    QMenu &RecentFiles() const { return *recentFiles; }
    QToolBar &ToolBar() const { return *toolBar; }
    /// Only there while all that plays is blacked out; a click ends it.
    QAction &Blackout() const { return *blackout; }
    void ShowBlackout(bool on);

    /// Another text than that of the table, by its number: "Stop" in place of "Start".
    void SetText(Command command, Text text);
    void Retranslate();

private:
    static constexpr size_t kCommands = size_t(Command::Count);

    void BuildMenus();
    void BuildToolBar();
    void ApplySkin();
    void ColorToolBar();

    QMainWindow &window;
    std::array<QAction *, kCommands> actions{};  // of the window
    std::array<Text, kCommands> texts{};
    std::array<bool, kCommands> offered{};
    QVector<QMenu *> menus;  // in the order of their table; null for one without entries
    QMenu *recentFiles;
    QToolBar *toolBar;
    QAction *blackout;
    bool isRunByKey = false;
};
