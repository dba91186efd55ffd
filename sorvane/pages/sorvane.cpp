/*
 * Assembles the main window, a stack of menu pages and editors above the menu bar, and moves
 * between them. ShowMenuPage turns the current menu into a page, and the signals of the pages open
 * the editors. Choosing a menu or closing the window goes through AskToKeep while an editor has
 * changes. Settings are loaded before the pages are built and saved on destruction; Start begins
 * the discovery and the timer.
 */
#include "sorvane/pages/sorvane.h"

#include <QCloseEvent>
#include <QStackedWidget>

#include "common/widgets/message_box.h"
#include "common/widgets/program/end_signals.h"
#include "sorvane/link/store/settings_file.h"
#include "sorvane/pages/channels/channels_tab.h"
#include "sorvane/pages/colors/color_picker_tab.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/device/device_tab.h"
#include "sorvane/pages/editors/edit_channel_tab.h"
#include "sorvane/pages/editors/edit_scene_tab.h"
#include "sorvane/pages/editors/edit_zone_tab.h"
#include "sorvane/pages/menu_bar.h"
#include "sorvane/pages/message_wnd.h"
#include "sorvane/pages/params/params_tab.h"
#include "sorvane/pages/scenes/scenes_tab.h"
#include "sorvane/pages/scenes/time_line_tab.h"

namespace sorvane {

Sorvane::Sorvane(const QString &path, int availableHeight) : settingsPath(path) {
    // Comes first because pages read the store while they are built.
    LoadSettings(remote.store, settingsPath);
    setWindowTitle(QStringLiteral("Sorvane"));
    setWindowIcon(Picture("Sorvane.png"));
    setFixedSize(FitPagesToScreen(availableHeight));
    setFocusPolicy(Qt::ClickFocus);  // a touch beside a field ends the typing

    // The order matters from here on: BuildPages needs the messages and the menu bar, and
    // BuildEditors connects to the pages.
    messages = new CMessageWnd(this);
    pages = std::make_unique<QStackedWidget>(this);
    menuBar = new CMenuBar(remote, this);
    BuildPages();
    BuildEditors();
    setLayout(Column({{pages.get(), 1}, menuBar}));
    // menuChanged isn't connected yet, so this neither opens a page nor sends a Tab; the page is
    // shown by the next call.
    menuBar->SelectFirstVisibleMenu();
    ShowMenuPage();
    keeper.Start([this] { keeper.Keep(settingsPath, SettingsOf(remote.store)); });

    connect(menuBar, &CMenuBar::menuChanged, this, &Sorvane::OnMenuChanged);
    connect(menuBar, &CMenuBar::currentPressed, this, &Sorvane::OpenMenuPage);
    connect(&remote.session, &CSession::refused, this, &Sorvane::WarnOfRefusal);
    connect(&remote.session, &CSession::statusChanged, this, [this] {
        // The warning goes away by itself once the session is no longer refused.
        if (refusal && !remote.session.IsRefused()) {
            refusal->close();
        }
    });
    connect(&remote.session, &CSession::connecting, this, [this] {
        // The next peer may be a device where the last was a program, and the two have different
        // pages under this menu.
        if (menuBar->Current() == kPeerMenu) {
            ShowMenuPage();
        }
    });
}

Sorvane::~Sorvane() {
    // The keeper stops before the last save, and what was typed on the network page enters the
    // store before that is written.
    keeper.Stop();
    params->StoreEntries();
    SaveSettings(remote.store, settingsPath);
}

void Sorvane::Start() {
    remote.discovery.RefreshInterfaces();
    remote.discovery.Start();
    timer.Start();
}

void Sorvane::BuildPages() {
    pages->addWidget(scenes = new CScenesTab(remote, this));
    pages->addWidget(colors = new CColorPickerTab(remote, this));
    pages->addWidget(channels = new CChannelsTab(remote, this));
    pages->addWidget(timeLine = new CTimeLineTab(remote, this));
    pages->addWidget(device = new CDeviceTab(remote, this));
    pages->addWidget(params = new CParamsTab(remote, *messages, this));
    // Both pages report their zone here, so switching between scenes and colors stays on the same
    // one.
    const auto takeArea = [this](int zone) { currentArea = zone; };
    connect(scenes, &CScenesTab::areaChanged, this, takeArea);
    connect(colors, &CColorPickerTab::areaChanged, this, takeArea);
    connect(params, &CParamsTab::menusChanged, menuBar, &CMenuBar::Refresh);
}

void Sorvane::BuildEditors() {
    auto *sceneEditor = new CEditSceneTab(remote, this);
    auto *zoneEditor = new CEditZoneTab(remote, this);
    auto *channelEditor = new CEditChannelTab(remote, this);
    for (CEditorTab *editor : std::initializer_list<CEditorTab *>{sceneEditor, zoneEditor, channelEditor}) {
        pages->addWidget(editor);
        // A finished editor goes straight back to the menu page, without the question of
        // AskToKeep.
        connect(editor, &CEditorTab::finished, this, &Sorvane::ShowMenuPage);
    }
    // An editor that couldn't load what was asked for isn't shown, and the current page stays.
    const auto open = [this](QWidget *editor, bool isLoaded) {
        if (isLoaded) {
            ShowPage(editor);
        }
    };
    // Captured by value, as the local pointers and `open` are used after this function has
    // returned.
    const auto editZone = [=](int zone) { open(zoneEditor, zoneEditor->LoadZone(zone)); };
    connect(scenes, &CScenesTab::editArea, this, editZone);
    connect(colors, &CColorPickerTab::editArea, this, editZone);
    connect(scenes, &CScenesTab::editButton, this,
            [=](const ButtonKey &key) { open(sceneEditor, sceneEditor->LoadScene(key)); });
    connect(channels, &CChannelsTab::editPage, this,
            [=](int page) { open(zoneEditor, zoneEditor->LoadChannelPage(page)); });
    connect(channels, &CChannelsTab::editChannel, this, [=](int page, int slot) {
        channelEditor->LoadChannel(page, slot);
        ShowPage(channelEditor);
    });
}

void Sorvane::OnMenuChanged(int menu) {
    // Exit has no page and isn't reported to the peer, so it returns before both.
    if (menu == kExitMenu) {
        return ConfirmExit();
    }
    OpenMenuPage();
    remote.session.Send(SpKind::Tab, SpObject({SpMember("tab", menu)}));
}

void Sorvane::OpenMenuPage() {
    AskToKeep([this] { ShowMenuPage(); });
}

CEditorTab *Sorvane::ChangedEditor() const {
    // The cast gives null for the menu pages, which have nothing to keep.
    auto *editor = qobject_cast<CEditorTab *>(pages->currentWidget());
    return editor && editor->IsChanged() ? editor : nullptr;
}

void Sorvane::AskToKeep(const std::function<void()> &leave) {
    CEditorTab *editor = ChangedEditor();
    if (!editor) {
        return leave();
    }
    // Both are copied, since the caller's `leave` may be gone when the answer comes. `keep` stores
    // the changes before leaving; `leave` alone drops them.
    const auto keep = [editor, leave] {
        editor->Keep();
        leave();
    };
    messages->ShowMessage(tr("Do you want to save your changes?"), 18, keep, leave);
}

void Sorvane::ShowMenuPage() {
    const Menu menu = menuBar->Current();
    if (menu == kScenesMenu) {
        // The page may last have shown another zone than currentArea, so it is brought there
        // before it is seen.
        scenes->SelectArea(currentArea);
    } else if (menu == kColorsMenu) {
        colors->SelectArea(currentArea);
    }
    // Indexed by the menu's value, so the order has to follow the Menu enumeration.
    QWidget *const byMenu[] = {scenes, colors, channels, remote.session.IsDevice() ? device : timeLine, params};
    ShowPage(byMenu[menu]);
}

void Sorvane::ShowPage(QWidget *page) {
    setFocus();  // else the page's first field would get it, and with it a keyboard on the screen
    pages->setCurrentWidget(page);
}

void Sorvane::keyPressEvent(QKeyEvent *event) {
    // Holding the key down asks only once.
    if (event->key() == Qt::Key_Escape && !event->isAutoRepeat()) {
        ConfirmExit();
    }
}

void Sorvane::ConfirmExit() {
    messages->ShowMessage(tr("EXIT"), 50, [this] { close(); });
}

void Sorvane::closeEvent(QCloseEvent *event) {
    CEditorTab *editor = ChangedEditor();
    // Without a changed editor the event stays accepted and the window closes.
    if (editor && IsToldToEnd()) {
        editor->Keep();  // nobody may be there to answer
    } else if (editor) {
        event->ignore();
        AskToKeep([this] {
            // Has to come before close(): with a menu page in front, the second closeEvent finds
            // no changed editor and lets the window go. Otherwise dropped changes would be asked
            // about again.
            ShowMenuPage();
            close();
        });
    }
}

void Sorvane::WarnOfRefusal() {
    // Further refusals while the box is open add no second one. show() doesn't block, so the
    // session goes on and can close the box.
    if (!refusal) {
        refusal = new CMessageBox(QMessageBox::Warning, tr("Error"), tr("Number of users max exceeded"),
                                  QMessageBox::Ok, this);
        refusal->setAttribute(Qt::WA_DeleteOnClose);
        refusal->show();
    }
}

}  // namespace sorvane
