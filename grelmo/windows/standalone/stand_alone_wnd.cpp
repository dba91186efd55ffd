/*
 * Lays out the stand-alone window and connects its tool bars, lists and tabs to the session.
 * Callbacks given to the session's Follow() show, hide or enable controls according to the current
 * device and the scenes. Virtual interfaces are added to and removed from the host, after which
 * the session has to list its devices again. Writing to a folder runs through WriteCards(), which
 * makes the folders, and ends in OnWritten(), which clears away those that stayed empty.
 */
#include "grelmo/windows/standalone/stand_alone_wnd.h"

#include <QDir>
#include <QToolBar>

#include "common/widgets/bars/tool_button_style.h"
#include "common/windows/standalone/calendar/sa_time_line.h"
#include "common/windows/standalone/sa_device_list.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/scenes/sa_table_wnd.h"
#include "common/windows/standalone/scenes/sa_triggers_wnd.h"
#include "common/windows/standalone/scenes/time_triggers_wnd.h"
#include "common/windows/standalone/tabs/sa_device_ms_tab.h"
#include "common/windows/standalone/tabs/sa_device_tabs.h"
#include "common/windows/standalone/writing/sa_write_bar.h"
#include "grelmo/windows/calendar/calendar_discs.h"
#include "grelmo/windows/standalone/mapper_sa_host.h"
#include "grelmo/windows/standalone/ms_help_dlg.h"
#include "grelmo/windows/standalone/panels/calendar_device_ctrl.h"
#include "grelmo/windows/standalone/panels/olsa_device_ctrl.h"
#include "grelmo/windows/standalone/panels/ombra_device_ctrl.h"

namespace {

constexpr int kListsWidth = 540, kTabsWidth = 620, kSpacing = 10, kToolIconSize = 16;

using Numbers = CSaScenes::Numbers;

// The action is a plain function pointer, so it can capture nothing and is handed the scenes when
// the tool is clicked.
struct SceneTool {
    SkinPicture picture;
    Text tip;
    void (*run)(CSaScenes &);
};

const SceneTool kSceneTools[] = {
    {Icon16::Remove, Text::Clear, [](CSaScenes &all) { all.ClearMemory(); }},
    {Icon16::Tick, Text::Select, [](CSaScenes &all) { all.PatchAll(Numbers::None, true); }},
    {Icon16::ButtonTrigger, Text::DropScenesSetButtons, [](CSaScenes &all) { all.PatchAll(Numbers::Buttons, false); }},
    {Icon16::RemoteTrigger, Text::DropScenesSetRemote, [](CSaScenes &all) { all.PatchAll(Numbers::Remotes, false); }},
    {Icon16::ContactTrigger, Text::DropScenesSetContacts,
     [](CSaScenes &all) { all.PatchAll(Numbers::Contacts, false); }},
};

QToolBar *NewToolBar() {
    auto *bar = new QToolBar;
    bar->setIconSize({kToolIconSize, kToolIconSize});
    bar->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::LightToolBar));
    return bar;
}

QAction *AddTool(QToolBar &bar, SkinPicture picture, Text tip, const std::function<void()> &run) {
    // The action starts without a text; the callback below sets the translated one. The button to
    // be styled exists only once the action is in the bar.
    QAction *action = bar.addAction(CSkinManager::Picture(picture), {}, &bar, run);
    Form::Follow(action, [=] { action->setText(Translate(tip)); });
    UseToolButtonStyle(bar.widgetForAction(action));
    return action;
}

QLayout *ListBelow(QToolBar *bar, QWidget *list) {
    list->setMinimumWidth(kListsWidth);
    // The height that the list would like is ignored, so a long list doesn't push the window
    // higher; it takes what the grid gives it.
    list->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    auto *column = new QVBoxLayout;
    column->setSpacing(0);
    column->addWidget(bar);
    column->addWidget(list);
    return column;
}

QWidget *Centred(QWidget *content) {
    auto *page = new QWidget;
    SaForm::Centre(page, Form::Row({content}));
    return page;
}

}  // namespace

CStandAloneWnd::CStandAloneWnd(CSaSession &shown, CMapperSaHost &mapper) : session(shown), host(mapper) {
    auto *lower = new QVBoxLayout;
    lower->addWidget(BuildSceneTabs());
    lower->addWidget(BuildWriteBar());

    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(kSpacing, kSpacing / 2, kSpacing, kSpacing / 2);
    grid->setSpacing(kSpacing);
    grid->addLayout(BuildDevices(), 0, 0);
    grid->addWidget(BuildDeviceTabs(), 0, 1);
    grid->addLayout(BuildScenes(), 1, 0);
    grid->addLayout(lower, 1, 1);
    grid->addWidget(new CSaTimeLine(session), 2, 0, 1, 2);
    grid->setColumnMinimumWidth(1, kTabsWidth);
    // Spare width goes to the lists and spare height to the row of the scenes. The tabs keep at
    // least their minimum width, and the calendar runs below both columns.
    grid->setColumnStretch(0, 1);
    grid->setRowStretch(1, 1);
}

QLayout *CStandAloneWnd::BuildDevices() {
    QToolBar *bar = NewToolBar();
    AddTool(*bar, Icon16::Add, Text::Add, [this] { AddVirtualDevice(); });
    QAction *remove = AddTool(*bar, Icon16::Remove, Text::Remove, [this] { RemoveVirtualDevice(); });
    // The layout would give the bar a parent only later. A widget without one becomes a window of
    // its own when setVisible(true) is called on it.
    bar->setParent(this);
    session.Follow(bar, [=] {
        const DeviceRef &device = session.devices.Current();
        // The bar also shows when there is no device at all, or the first virtual one could not be
        // added. Only Remove is disabled then.
        bar->setVisible(!device || device->isVirtual);
        remove->setEnabled(device != nullptr);
    });
    return ListBelow(bar, new CSaDeviceList(session));
}

QLayout *CStandAloneWnd::BuildScenes() {
    QToolBar *bar = NewToolBar();
    for (const SceneTool &tool : kSceneTools) {
        // The tool can be captured by reference because the table lasts as long as the program.
        AddTool(*bar, tool.picture, tool.tip, [this, &tool] { tool.run(session.scenes); });
    }
    session.Follow(bar, [=] { bar->setEnabled(!session.scenes.All().empty()); });
    return ListBelow(bar, new CSaTableWnd(session, CSaSceneModel::All));
}

QWidget *CStandAloneWnd::BuildDeviceTabs() {
    auto *tabs = new CSaDeviceTabs(session);
    tabs->rolesTab->grid->addWidget(CMSHelpDlg::NewButton(), 0, 2, Qt::AlignLeft);
    return tabs;
}

QWidget *CStandAloneWnd::BuildSceneTabs() {
    auto *tabs = new QTabWidget;
    tabs->setObjectName("scene tabs");
    const auto add = [tabs](QWidget *page, Text title) {
        // addTab() runs once, while the callback is being created, and the callback keeps the
        // index it returned. The titles are set by that index, so a tab inserted later in front of
        // others would mix them up.
        Form::Follow(tabs, [=, index = tabs->addTab(page, {})] { tabs->setTabText(index, Translate(title)); });
    };
    add(BuildPanels(), Text::Device);
    add(new CSaTriggersWnd(session), Text::Triggers);
    auto *days = new CCalendarDiscs(SaForm::HelpButton(Help::MonthlyTriggers), SaForm::HelpButton(Help::DailyTriggers));
    add(new CTimeTriggersWnd(session, days), Text::TimeTriggers);
    add(Centred(new CCalendarDeviceCtrl(session)), Text::ScheduleActivation);
    return tabs;
}

QWidget *CStandAloneWnd::BuildPanels() {
    auto *page = new QWidget;
    auto *olsa = new OLSADeviceCtrl(session);
    auto *ombra = new COMBRADeviceCtrl(session);
    SaForm::Centre(page, Form::Row({olsa, ombra}));
    // Both panels are made at once and stay; the choice of a device only changes which of them is
    // visible.
    session.Follow(page, [=] {
        const DeviceRef &device = session.devices.Current();
        olsa->setVisible(OLSADeviceCtrl::IsPanelOf(device));
        ombra->setVisible(IsOmbra(device));
    });
    return page;
}

QWidget *CStandAloneWnd::BuildWriteBar() {
    auto *bar = new CSaWriteBar(session, {SaWriteChoice::Config, SaWriteChoice::ArtNet});
    // The target is left out because WriteCards() passes its own.
    bar->writeToFolder = [this, bar](const QString &folder, SaTarget) { WriteCards(*bar->writer, folder); };
    connect(bar->writer, &CSaWriter::finished, this, &CStandAloneWnd::OnWritten);
    return bar;
}

// Virtual interfaces

void CStandAloneWnd::AddVirtualDevice() {
    host.offline.Add();
    session.devices.Relist();
    // The new interface is expected at the end of the fresh list: with three before, the list has
    // four and index 3 is chosen. Relist() has to come first for this.
    session.devices.Choose(session.devices.List().size() - 1);
    session.SetModified();
}

void CStandAloneWnd::RemoveVirtualDevice() {
    // This has to be read before the removal, as Config() belongs to the current device, which is
    // the one that goes.
    const bool wasMaster = !session.devices.Config().slave;
    host.offline.Remove(session.devices.Current());
    session.devices.Relist();
    // Without the master only slaves may be left, so one of the remaining devices has to take the
    // role. If a slave went, the roles stay as they are.
    if (wasMaster) {
        session.devices.KeepOneMaster();
    }
    session.SetModified();
}

// Cards

void CStandAloneWnd::WriteCards(CSaWriter &writer, const QString &folder) {
    // Each virtual interface gets a folder of its own below the chosen one, and connected ones are
    // passed over. With two virtual interfaces and one connected, two cards are written. Without
    // virtual ones, the current device's card goes straight into the chosen folder.
    std::vector<CSaWriter::CardFile> files;
    for (const DeviceRef &device : session.devices.List()) {
        if (device->isVirtual) {
            // The folder is noted before the write starts, so that OnWritten() can remove it if
            // nothing was put there.
            newFolders += MakeCardFolder(folder, *device);
            files.push_back({device, newFolders.last()});
        }
    }
    if (files.empty()) {
        files.push_back({session.devices.Current(), folder});
    }
    writer.WriteFiles(files, SaTarget::ArtNet, folder);
}

void CStandAloneWnd::OnWritten(bool isSuccess) {
    // Cards are the mapper's only way to give an interface scenes that fit a changed configuration.
    if (host.EndRender() && isSuccess) {
        session.devices.allowsConfigOnly = true;
    }
    // The exchange empties the list as well, so the next write starts with none of these folders.
    for (const QString &folder : std::exchange(newFolders, {})) {
        QDir().rmdir(folder);  // if it has stayed empty
    }
}
