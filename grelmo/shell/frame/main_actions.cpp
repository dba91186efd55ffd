/*
 * Builds the menus and the tool bar from tables. The constructor makes an action for each row,
 * Offer marks the commands that this program has and ties them to their functions, and Build puts
 * just those into menus and tool bar; so Offer has to come before Build. Texts are set apart from
 * that, in Retranslate, and can be renewed at any time. A menu stays invisible until something is
 * in it.
 */
#include "grelmo/shell/frame/main_actions.h"

#include <QMainWindow>
#include <QMenuBar>
#include <QToolBar>

#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/form.h"
#include "common/widgets/icon_sheet.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

using Menu = CMainActions::Menu;

// Retranslate pairs titles and menus by index, so the order must be that of Menu.
const Form::CCaption kMenuTitles[] = {Text::File, Text::Output, Text::View, Text::Tools, Text::Help};

struct Row {
    Command command;
    std::optional<Menu> menu;
    Form::CCaption name;
    const char *key = "";
    bool checkable = false;
};

// The order here is the order within each menu. A command needs a row to be offered at all, since
// actions are made only from rows. One without a menu, such as Dimmer, can appear only in the tool
// bar.
const Row kRows[] = {
    {Command::New, Menu::FileMenu, Text::New, "Ctrl+N"},
    {Command::AddMatrix, Menu::FileMenu, Text::Add},
    {Command::Open, Menu::FileMenu, Text::Open, "Ctrl+O"},
    {Command::Import, Menu::FileMenu, Text::Import},
    {Command::Save, Menu::FileMenu, Text::Save, "Ctrl+S"},
    {Command::SaveAs, Menu::FileMenu, Text::SaveAs, "Shift+Ctrl+S"},
    {Command::RecentFiles, Menu::FileMenu, Text::RecentProjects},
    {Command::Close, Menu::FileMenu, Text::Close, "Ctrl+Q"},
    {Command::DmxLevels, Menu::ViewMenu, Text::DmxLevels, "", true},
    {Command::Record, Menu::ViewMenu, Text::Record},
    {Command::Dimmer, {}, Text::Dimmer},
    {Command::Options, Menu::ToolsMenu, Text::Options},
    {Command::ShortCuts, Menu::ToolsMenu, Text::Shortcuts},
    {Command::EditProfile, Menu::ToolsMenu, Text::Profile},
    {Command::StandAlone, Menu::ToolsMenu, Text::StandAloneMode},
    {Command::RemoteServer, Menu::ToolsMenu, Text::StartSmartphonesServer},
    {Command::Sorvane, Menu::ToolsMenu, "Sorvane"},
    {Command::Manual, Menu::HelpMenu, Text::Help},
    {Command::ShowIp, Menu::HelpMenu, Text::IpAddress},
    {Command::About, Menu::HelpMenu, Text::About},
};

/// Of the File menu, also while an editor is open.
constexpr Command kAlways[] = {Command::Save, Command::SaveAs, Command::Close};

const std::pair<Command, SkinPicture> kTools[] = {
    {Command::New, Icon32::New},         {Command::Open, Icon32::Open},     {Command::Save, Icon32::Save},
    {Command::Import, Icon32::Import},   {Command::AddMatrix, Icon32::Add}, {Command::Options, Icon32::Options},
    {Command::Dimmer, Icon24::Intensity}};

}  // namespace

CMainActions::CMainActions(QMainWindow &mainWindow)
    : window(mainWindow), recentFiles(new QMenu(&window)), toolBar(new QToolBar(&window)) {
    for (QMenu *&menu : menus) {
        menu = window.menuBar()->addMenu(QString());
        // Shown by eventFilter as soon as the menu gets its first action.
        menu->menuAction()->setVisible(false);
        menu->installEventFilter(this);
    }
    for (const Row &row : kRows) {
        // The recent files are a submenu: its own action stands in for the command, so adding that
        // action adds the whole submenu.
        QAction *action = row.command == Command::RecentFiles ? recentFiles->menuAction()
                                                              : new QAction(static_cast<QObject *>(&window));
        action->setCheckable(row.checkable);
        action->setShortcut(QKeySequence(QString::fromLatin1(row.key)));
        action->setIconVisibleInMenu(false);
        actions[size_t(row.command)] = action;
    }
    toolBar->setObjectName(QStringLiteral("tools"));
    toolBar->setMovable(false);
    toolBar->setIconSize(kToolSize);
    window.addToolBar(toolBar);
    window.setContextMenuPolicy(Qt::NoContextMenu);  // Qt's own would take the tool bar away, and unlock the layout
}

void CMainActions::Offer(Command command, std::function<void()> run) {
    // The function may be empty; the command then appears, but picking it runs nothing from here.
    // Each call with a function adds a connection, so a second one for the same command would make
    // both run.
    offered[size_t(command)] = true;
    if (run) {
        connect(actions[size_t(command)], &QAction::triggered, this, std::move(run));
    }
}

void CMainActions::Build() {
    for (const Row &row : kRows) {
        if (!row.menu || !offered[size_t(row.command)]) {
            continue;
        }
        // Only reached for offered commands, so a command left out leaves no stray separator
        // behind.
        if (row.command == Command::Close || row.command == Command::DmxLevels) {
            menus[*row.menu]->addSeparator();
        }
        menus[*row.menu]->addAction(actions[size_t(row.command)]);
    }
    for (const auto &[command, picture] : kTools) {
        if (offered[size_t(command)]) {
            actions[size_t(command)]->setIcon(Centred(CSkinManager::Picture(picture), kToolSize));
            toolBar->addAction(actions[size_t(command)]);
        }
    }
    toolBar->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::ToolBar));
    UseToolButtonStyle(toolBar);
    Form::Follow(this, [this] { Retranslate(); });
}

void CMainActions::SetText(Command command, Text text) {
    // The Text is stored rather than its translation, so the choice survives a change of language.
    texts[size_t(command)] = text;
    Retranslate();
}

void CMainActions::Retranslate() {
    for (size_t i = 0; i < menus.size(); ++i) {
        menus[i]->setTitle(kMenuTitles[i]());
    }
    for (const Row &row : kRows) {
        QAction *action = actions[size_t(row.command)];
        const std::optional<Text> &text = texts[size_t(row.command)];
        action->setText(text ? Translate(*text) : row.name());
        // The tip keeps the row's name even when SetText has changed the action's text. With a key
        // it reads like "New (Ctrl+N)".
        action->setToolTip(
            *row.key ? QStringLiteral("%1 (%2)").arg(row.name(), action->shortcut().toString(QKeySequence::NativeText))
                     : row.name());
    }
}

void CMainActions::EnableFileActions(bool on) {
    for (const Row &row : kRows) {
        if (row.menu == FileMenu &&
            std::find(std::begin(kAlways), std::end(kAlways), row.command) == std::end(kAlways)) {
            actions[size_t(row.command)]->setEnabled(on);
        }
    }
    // The loop has also switched the submenu of recent files, whose row is in the File menu. This
    // has to follow it, to turn an empty one off again.
    recentFiles->setEnabled(on && !recentFiles->isEmpty());
}

bool CMainActions::eventFilter(QObject *watched, QEvent *event) {
    if (event->type() == QEvent::ActionAdded || event->type() == QEvent::ActionRemoved) {
        // The filter is installed on the menus alone, which makes this cast valid. Qt updates a
        // widget's list of actions before it sends the event, so the list already shows the new
        // state.
        auto *menu = static_cast<QMenu *>(watched);
        menu->menuAction()->setVisible(!menu->actions().isEmpty());
    }
    return false;
}
