/*
 * Builds the menus, the tool bar and the shortcuts of the main window from tables. The constructor
 * makes the actions, Offer marks and connects those the user may have, and Build then places only
 * these, so an offer made after it adds no entry. Texts and pictures are set in separate passes
 * that run again when a text or the theme changes. The blackout action stands outside the table,
 * but shares the warning colour of the tool bar with the DMX mute.
 */
#include "tarvik/shell/frame/main_actions.h"

#include <QMainWindow>
#include <QMenuBar>
#include <QScopedValueRollback>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

// Indexes kMenuRows and `menus`, so a new menu needs its row at the same position; kMenus is their
// number.
enum Menu { kFile, kImport, kTriggers, kEdit, kDisplay, kOptions, kHelp, kMenus };

struct MenuRow {
    Text text;
    int parent;  // -1 for the menu bar
};
// A parent is an index into this same table: Import and Triggers open from File, the others stand
// in the menu bar.
constexpr MenuRow kMenuRows[kMenus] = {{Text::File, -1}, {Text::Import, kFile}, {Text::Triggers, kFile},
                                       {Text::Edit, -1}, {Text::Display, -1},   {Text::Options, -1},
                                       {Text::Help, -1}};

/// How a command looks. Keys act at any time; those of `shownKey` are handled with the triggers, because they must not
/// act while a scene is edited.
struct Row {
    Command command;
    Menu menu;
    Text text;  // unless the name stands in `word`, the same in all languages
    const char *word = "";
    const char *key = "";
    const char *shownKey = "";
    bool checkable = false;
    // Without a picture the action gets no icon. The second one is for the checked state and may
    // be left out.
    SkinPicture picture = {}, checkedPicture = {};
    Text subject = {};  // stands before a text that says nothing alone
};

// Each command needs exactly one row: the constructor makes actions from these rows alone, and a
// command without one would leave a null pointer for operator[] to dereference. Within a menu the
// entries stand in this order, and a submenu stands where its first offered command comes.
const Row kRows[] = {
    {Command::New, kFile, Text::New, "", "Ctrl+N", "", false, Icon32::New},
    {Command::Open, kFile, Text::Open, "", "Ctrl+O", "", false, Icon32::Open},
    {Command::RecentFiles, kFile, Text::RecentProjects},
    {Command::Save, kFile, Text::Save, "", "Ctrl+S", "", false, Icon32::Save},
    {Command::SaveAs, kFile, Text::SaveAs, "", "Shift+Ctrl+S"},
    {Command::ImportPatch, kImport, Text::Patch},
    {Command::ImportScenes, kImport, Text::Scenes},
    {Command::OpenTriggers, kTriggers, Text::Open},
    {Command::SaveTriggers, kTriggers, Text::Save},
    {Command::ResetTriggers, kTriggers, Text::Default},
    {Command::ExportPatchCsv, kFile, Text::ExportPatchAsCsv},
    {Command::ExportPatchText, kFile, Text::ExportPatchAsText},
    {Command::PrintPatch, kFile, Text::PrintThePatch, "", "Ctrl+P"},
    {Command::Close, kFile, Text::Close, "", "Ctrl+Q"},

    {Command::AddScene, kEdit, Text::Add, "", "", "Ctrl+B", false, Icon32::Add},
    {Command::AddTrigger, kEdit, Text::AddTriggerButton, "", "", "Ctrl+T", false, Icon32::AddTrigger},
    {Command::ReleaseScenes, kEdit, Text::ReleaseAllScenes, "", "", "Ctrl+E", false, Icon48::ReleaseScenes},
    {Command::ReleaseEffects, kEdit, Text::ReleaseAllEffects, "", "", "Ctrl+F", false, Icon48::ReleaseEffects},
    {Command::ReleaseLive, kEdit, Text::ReleaseLiveActions, "", "", "Ctrl+L", false, Icon48::ReleaseLive},
    {Command::ReleaseCommands, kEdit, Text::ReleaseLiveCommands, "", "", "", false, Icon48::ReleaseCommands},
    {Command::ReleaseAll, kEdit, Text::ReleaseAll, "", "", "Ctrl+Y", false, Icon48::ReleaseAll},

    {Command::DmxMute, kDisplay, Text::DmxMute, "", "", "Ctrl+K", true, Icon32::DmxMute, Icon32::DmxMuted},
    {Command::DmxLevels, kDisplay, Text::DmxLevels, "", "", "Ctrl+D", true, Icon32::DmxLevels},
    {Command::StandAlone, kDisplay, Text::StandAloneMode, "", "", "", true, Icon64::StandAloneOff,
     Icon64::StandAloneOn},
    {Command::LivePanel, kDisplay, Text::LivePanel, "", "", "", true, Icon32::LivePanel},
    {Command::StayOnTop, kDisplay, Text::AlwaysOnTop, "", "", "", true},
    {Command::BeatOnOff, kDisplay, Text::TurnOnOff, "", "", "Ctrl+U", true, {}, {}, Text::Bpm},
    {Command::BeatWindow, kDisplay, Text::Bpm, "", "", "", false, Icon32::BeatOn},

    {Command::Options, kOptions, Text::Options},
    {Command::ShortCuts, kOptions, Text::Shortcuts},
    {Command::RemoteServer, kOptions, Text::StartSmartphonesServer},
    {Command::Link3D, kOptions, Text::Start3D},
    {Command::Sorvane, kOptions, {}, "Sorvane"},
    {Command::ShowIp, kOptions, {}, "IP"},
    {Command::UpdateSoftware, kOptions, Text::UpdateSoftware},

    {Command::Manual, kHelp, Text::Help},
    {Command::About, kHelp, Text::About},
};

/// Groups of the tool bar.
const std::vector<std::vector<Command>> kToolBar = {
    {Command::New, Command::Open, Command::Save},
    {Command::AddScene, Command::AddTrigger},
    {Command::ReleaseScenes, Command::ReleaseEffects, Command::ReleaseLive, Command::ReleaseCommands,
     Command::ReleaseAll},
    {Command::DmxMute, Command::DmxLevels, Command::StandAlone, Command::LivePanel},
};

// With a picture for the On state, Qt changes the icon by itself whenever the action is checked or
// unchecked.
QIcon IconOf(const Row &row) {
    QIcon icon(CSkinManager::Picture(row.picture));
    if (row.checkedPicture) {
        icon.addPixmap(CSkinManager::Picture(row.checkedPicture), QIcon::Normal, QIcon::On);
    }
    return icon;
}

}  // namespace

CMainActions::CMainActions(QMainWindow &mainWindow)
    : window(mainWindow),
      recentFiles(new QMenu(&window)),
      toolBar(new QToolBar(&window)),
      blackout(new QAction(&window)) {
    for (const Row &row : kRows) {
        const size_t index = size_t(row.command);
        // The recent files use the action of their own menu, so the entry opens a submenu where
        // others run a command.
        actions[index] = row.command == Command::RecentFiles ? recentFiles->menuAction()
                                                             : new QAction(static_cast<QObject *>(&window));
        actions[index]->setCheckable(row.checkable);
        // A copy, so that SetText can replace it while the table stays constant.
        texts[index] = row.text;
    }
    toolBar->setObjectName(QStringLiteral("tools"));
    toolBar->setMovable(false);
    window.setContextMenuPolicy(Qt::NoContextMenu);  // Qt's own would take the tool bar away
    toolBar->setIconSize({32, 32});
    toolBar->setToolButtonStyle(Qt::ToolButtonIconOnly);
    UseToolButtonStyle(toolBar);
    connect(&Theme(), &CTheme::changed, this, &CMainActions::ApplySkin);
    // The signal `toggled` also comes when code sets the check mark, so the colour follows both
    // clicks and setChecked.
    connect(&(*this)[Command::DmxMute], &QAction::toggled, this, &CMainActions::ColorToolBar);
    blackout->setCheckable(true);
    blackout->setVisible(false);
}

void CMainActions::Offer(Command command, std::function<void()> run) {
    offered[size_t(command)] = true;
    if (run) {
        // The signal `triggered` comes from a click, a shortcut or trigger(), but not from
        // setChecked: code can show a state without running the command. An empty `run` offers the
        // entry without connecting anything.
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
    // Makes a menu when its first entry is placed, so one without offered commands stays null and
    // is never shown. A submenu asks for its parent first: if ImportPatch is the first command
    // offered, File is made and then Import inside it. It is a std::function because it calls
    // itself.
    const std::function<QMenu *(int)> menuAt = [&](int index) {
        if (!menus[index]) {
            const int parent = kMenuRows[index].parent;
            // The titles stay empty until Retranslate, which Build calls afterwards.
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
        if (row.command == Command::Save || row.command == Command::SaveAs) {
            window.addAction(actions[size_t(row.command)]);  // the keys of a hidden menu bar are dead
        }
    }
}

void CMainActions::BuildToolBar() {
    for (const auto &group : kToolBar) {
        // True when earlier groups have left something on the bar. The separator waits for the
        // first offered command of this group, so an empty group leaves none: with New and
        // ReleaseAll offered, but neither AddScene nor AddTrigger, a single separator stands
        // between the two.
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

void CMainActions::ShowBlackout(bool on) {
    // Visibility serves as the state, so repeated calls with the same value do nothing. The bar is
    // coloured by hand here, because the constructor connects only the mute to ColorToolBar.
    if (blackout->isVisible() != on) {
        blackout->setChecked(on);
        blackout->setVisible(on);
        ColorToolBar();
    }
}

void CMainActions::SetText(Command command, Text text) {
    texts[size_t(command)] = text;
    // Works before Build too: the list of menus is still empty then, and only the actions get
    // their texts.
    Retranslate();
}

void CMainActions::Retranslate() {
    blackout->setText(Translate(Text::Blackout));
    for (int i = 0; i < menus.size(); ++i) {
        if (menus[i]) {
            menus[i]->setTitle(Translate(kMenuRows[i].text));
        }
    }
    for (const Row &row : kRows) {
        QAction *action = actions[size_t(row.command)];
        // A `word` wins over the stored text, so SetText has no visible effect on rows that have
        // one.
        QString name = *row.word ? QString::fromLatin1(row.word) : Translate(texts[size_t(row.command)]);
        if (row.subject != Text()) {
            name = QStringLiteral("%1: %2").arg(Translate(row.subject), name);
        }
        // As Qt writes the others: "Strg+N".
        const QString key =
            QKeySequence(QString::fromLatin1(*row.key ? row.key : row.shownKey)).toString(QKeySequence::NativeText);
        // Qt menus draw what follows a tab in the column of the shortcuts. This way a `shownKey`
        // can be read there without being registered as a shortcut.
        action->setText(*row.shownKey ? name + '\t' + key : name);
        action->setToolTip(key.isEmpty() ? name : QStringLiteral("%1 (%2)").arg(name, key));
        // For rows with only a `shownKey` this is an empty sequence: Qt won't run them by key, and
        // whoever handles the key must do so.
        action->setShortcut(QKeySequence(QString::fromLatin1(row.key)));
    }
}

void CMainActions::RunByKey(Command command) {
    // Set only while trigger() runs, so slots that are called directly can see it. The former
    // value returns on any way out, also after a nested call.
    const QScopedValueRollback<bool> byKey(isRunByKey, true);
    (*this)[command].trigger();
}

void CMainActions::ApplySkin() {
    for (const Row &row : kRows) {
        if (row.picture) {
            actions[size_t(row.command)]->setIcon(IconOf(row));
            // The pictures are meant for the tool bar; the menus show text alone.
            actions[size_t(row.command)]->setIconVisibleInMenu(false);
        }
    }
    blackout->setIcon(CSkinManager::Picture(Icon48::BlackOutOn));
    ColorToolBar();
}

/// A stage that is kept dark must be seen from the other end of the room.
void CMainActions::ColorToolBar() {
    // Either one is enough, so the warning colour stays when the blackout ends while the mute is
    // still on.
    const bool isDark = (*this)[Command::DmxMute].isChecked() || blackout->isChecked();
    toolBar->setStyleSheet(CSkinManager::StyleSheet(isDark ? SkinSheet::ToolBarNoDmx : SkinSheet::ToolBar));
}
