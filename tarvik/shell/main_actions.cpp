/*
 * Builds the menus and the tool bar from fixed tables, with one action per command shared by both.
 * The constructor makes the actions, Offer marks those that this desk has and connects them, and
 * Build then places the marked ones, so offers have to come before it. Texts and icons are set
 * last, in passes of their own that can run again when a text or the theme changes.
 */
#include "tarvik/shell/main_actions.h"

#include <QMainWindow>
#include <QMenuBar>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

// Used as index into kMenuRows and menus, so a new menu needs its row at the same place there.
// kMenus is the count.
enum Menu { kFile, kImport, kTriggers, kEdit, kDisplay, kOptions, kHelp, kMenus };

struct MenuRow {
    int text;
    int parent;  // -1 for the menu bar
};
// The second row, {136, kFile}, is the import menu: its title is text 136 and it opens inside the
// file menu.
constexpr MenuRow kMenuRows[kMenus] = {{20, -1}, {136, kFile}, {209, kFile}, {67, -1}, {186, -1}, {146, -1}, {22, -1}};

using Strip = QPixmap (*)(int);

/// How a command looks. Keys act at any time; those of `shownKey` are handled with the triggers, because they must not
/// act while a scene is edited.
struct Row {
    Command command;
    Menu menu;
    int text;  // 0: the name stands in `word`, the same in all languages
    const char *word = "";
    const char *key = "";
    const char *shownKey = "";
    bool checkable = false;
    // Null for commands without a picture; ApplySkin leaves those alone.
    Strip strip = nullptr;
    // Places in the strip. With -1 a checked action keeps its normal picture; StandAlone changes
    // from 10 to 11.
    int picture = 0, checkedPicture = -1;
};

// The order of rows is the order in the menus. A submenu appears where its first offered command
// stands.
const Row kRows[] = {
    {Command::New, kFile, 6, "", "Ctrl+N", "", false, CSkinManager::Icon32, 1},
    {Command::Open, kFile, 7, "", "Ctrl+O", "", false, CSkinManager::Icon32, 42},
    {Command::RecentFiles, kFile, 746},
    {Command::Save, kFile, 8, "", "Ctrl+S", "", false, CSkinManager::Icon32, 43},
    {Command::SaveAs, kFile, 9, "", "Shift+Ctrl+S"},
    {Command::ImportPatch, kImport, 62},
    {Command::ImportScenes, kImport, 27},
    {Command::OpenTriggers, kTriggers, 7},
    {Command::SaveTriggers, kTriggers, 8},
    {Command::ResetTriggers, kTriggers, 58},
    {Command::ExportPatchCsv, kFile, 747},
    {Command::ExportPatchText, kFile, 748},
    {Command::PrintPatch, kFile, 267, "", "Ctrl+P"},
    {Command::Close, kFile, 10, "", "Ctrl+Q"},

    {Command::AddScene, kEdit, 39, "", "", "Ctrl+B", false, CSkinManager::Icon32, 10},
    {Command::AddTrigger, kEdit, 514, "", "", "Ctrl+T", false, CSkinManager::Icon32, 44},
    {Command::ReleaseScenes, kEdit, 416, "", "", "Ctrl+E", false, CSkinManager::Icon48, 14},
    {Command::ReleaseEffects, kEdit, 334, "", "", "Ctrl+F", false, CSkinManager::Icon48, 15},
    {Command::ReleaseLive, kEdit, 335, "", "", "Ctrl+L", false, CSkinManager::Icon48, 16},
    {Command::ReleaseCommands, kEdit, 651, "", "", "", false, CSkinManager::Icon48, 17},
    {Command::ReleaseAll, kEdit, 339, "", "", "Ctrl+Y", false, CSkinManager::Icon48, 18},

    {Command::DmxMute, kDisplay, 540, "", "", "Ctrl+K", true, CSkinManager::Icon32, 104},
    {Command::DmxLevels, kDisplay, 82, "", "", "Ctrl+D", true, CSkinManager::Icon32, 105},
    {Command::StandAlone, kDisplay, 190, "", "", "", true, CSkinManager::Icon64, 10, 11},
    {Command::LivePanel, kDisplay, 255, "", "", "", true, CSkinManager::Icon32, 109},
    {Command::StayOnTop, kDisplay, 173, "", "", "", true},
    {Command::BeatOnOff, kDisplay, 521, "", "", "Ctrl+U", true},
    {Command::BeatWindow, kDisplay, 642, "", "", "", false, CSkinManager::Icon32, 35},

    {Command::Options, kOptions, 146},
    {Command::ShortCuts, kOptions, 357},
    {Command::RemoteServer, kOptions, 536},
    {Command::Link3D, kOptions, 493},
    {Command::Sorvane, kOptions, 0, "Sorvane"},
    {Command::ShowIp, kOptions, 0, "IP"},
    {Command::UpdateSoftware, kOptions, 399},

    {Command::Manual, kHelp, 22},
    {Command::About, kHelp, 12},
};

/// Groups of the tool bar.
const std::vector<std::vector<Command>> kToolBar = {
    {Command::New, Command::Open, Command::Save},
    {Command::AddScene, Command::AddTrigger},
    {Command::ReleaseScenes, Command::ReleaseEffects, Command::ReleaseLive, Command::ReleaseCommands,
     Command::ReleaseAll},
    {Command::DmxMute, Command::DmxLevels, Command::StandAlone, Command::LivePanel},
};

// Only for rows with a strip, which is called here without a test.
QIcon IconOf(const Row &row) {
    QIcon icon(row.strip(row.picture));
    if (row.checkedPicture >= 0) {
        icon.addPixmap(row.strip(row.checkedPicture), QIcon::Normal, QIcon::On);
    }
    return icon;
}

}  // namespace

CMainActions::CMainActions(QMainWindow &mainWindow)
    : window(mainWindow), recentFiles(new QMenu(&window)), toolBar(new QToolBar(&window)) {
    for (const Row &row : kRows) {
        const size_t index = size_t(row.command);
        // Commands that aren't offered get an action too, so SetText and Retranslate needn't ask.
        // The action of RecentFiles belongs to its menu and opens it as a submenu.
        actions[index] = row.command == Command::RecentFiles ? recentFiles->menuAction()
                                                             : new QAction(static_cast<QObject *>(&window));
        actions[index]->setCheckable(row.checkable);
        // A copy that SetText may change, as the rows are constant.
        texts[index] = row.text;
    }
    toolBar->setObjectName(QStringLiteral("tools"));
    toolBar->setMovable(false);
    window.setContextMenuPolicy(Qt::NoContextMenu);  // Qt's own would take the tool bar away
    toolBar->setIconSize({32, 32});
    toolBar->setToolButtonStyle(Qt::ToolButtonIconOnly);
    UseToolButtonStyle(toolBar);
    connect(&Theme(), &CTheme::changed, this, &CMainActions::ApplySkin);
}

void CMainActions::Offer(Command command, std::function<void()> run) {
    offered[size_t(command)] = true;
    // Without a function the command is still placed, but nothing is connected here.
    if (run) {
        connect(actions[size_t(command)], &QAction::triggered, this, std::move(run));
    }
}

void CMainActions::Build() {
    BuildMenus();
    BuildToolBar();
    Retranslate();
    ApplySkin();
}

void CMainActions::BuildMenus() {
    menus.fill(nullptr, kMenus);
    // Makes a menu when its first command needs it, so one without offered commands never shows.
    // The parent comes first through the same function: asking for kImport makes kFile if it isn't
    // there yet.
    const std::function<QMenu *(int)> menuAt = [&](int index) {
        if (!menus[index]) {
            const int parent = kMenuRows[index].parent;
            menus[index] = parent < 0 ? window.menuBar()->addMenu(QString()) : menuAt(parent)->addMenu(QString());
        }
        return menus[index];
    };
    for (const Row &row : kRows) {
        if (!offered[size_t(row.command)]) {
            continue;
        }
        if (row.command == Command::Close) {
            menuAt(row.menu)->addSeparator();
        }
        menuAt(row.menu)->addAction(actions[size_t(row.command)]);
    }
}

void CMainActions::BuildToolBar() {
    for (const auto &group : kToolBar) {
        // True only when the bar already has something. The separator waits for the first offered
        // command, so a group without any leaves no double line, and the bar doesn't begin with
        // one.
        bool isFirst = !toolBar->actions().isEmpty();
        for (const Command command : group) {
            if (!offered[size_t(command)]) {
                continue;
            }
            if (isFirst) {
                toolBar->addSeparator();
                isFirst = false;
            }
            toolBar->addAction(actions[size_t(command)]);
        }
    }
    window.addToolBar(toolBar);
}

void CMainActions::SetText(Command command, int text) {
    texts[size_t(command)] = text;
    // Goes over all texts, as the tool tip has to change together with the name.
    Retranslate();
}

void CMainActions::Retranslate() {
    for (int i = 0; i < menus.size(); i++) {
        if (menus[i]) {
            menus[i]->setTitle(Translate(kMenuRows[i].text));
        }
    }
    for (const Row &row : kRows) {
        QAction *action = actions[size_t(row.command)];
        const int text = texts[size_t(row.command)];
        const QString name = text ? Translate(text) : QString::fromLatin1(row.word);
        const QString key = QString::fromLatin1(*row.key ? row.key : row.shownKey);
        // Qt shows what follows the tab in the shortcut column of a menu. AddScene thus reads as
        // having Ctrl+B, while its real shortcut below stays empty and the key is left to the
        // triggers. For rows with `key`, Qt adds the shortcut itself.
        action->setText(*row.shownKey ? name + '\t' + key : name);
        action->setToolTip(key.isEmpty() ? name : QStringLiteral("%1 (%2)").arg(name, key));
        action->setShortcut(QKeySequence(QString::fromLatin1(row.key)));
    }
}

void CMainActions::ApplySkin() {
    for (const Row &row : kRows) {
        if (row.strip) {
            // Made again at each change of theme, because the strips give the pictures of the
            // current skin.
            actions[size_t(row.command)]->setIcon(IconOf(row));
            // Pictures are for the tool bar; in the menus the same actions show text only.
            actions[size_t(row.command)]->setIconVisibleInMenu(false);
        }
    }
    toolBar->setStyleSheet(CSkinManager::StyleSheet(3));
}
