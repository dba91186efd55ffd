/*
 * Lays out the stand-alone window: the lists of devices and scenes on the left, and the settings,
 * triggers and write bar on the right. The host's isCompact trait picks one of two right columns,
 * and the time line is added below for the full one. The parts share one CSaSession, which has to
 * outlive them. The tool bar acts on the session's scenes and takes its enabled states from them.
 */
#include "tarvik/windows/standalone/stand_alone_wnd.h"

#include <QAction>
#include <QSplitter>

#include "common/widgets/bars/title_strip.h"
#include "common/windows/standalone/calendar/sa_time_line.h"
#include "common/windows/standalone/sa_device_list.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/scenes/sa_table_wnd.h"
#include "common/windows/standalone/scenes/sa_triggers_wnd.h"
#include "common/windows/standalone/scenes/time_triggers_wnd.h"
#include "common/windows/standalone/tabs/sa_device_config_tab.h"
#include "common/windows/standalone/tabs/sa_device_options_tab.h"
#include "common/windows/standalone/tabs/sa_device_tabs.h"
#include "common/windows/standalone/writing/sa_write_bar.h"
#include "common/windows/triggers/calendar/calendar_days.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/standalone/areas/sa_device_areas_tab.h"
#include "tarvik/windows/standalone/sa_buttons.h"
#include "tarvik/windows/standalone/sa_dimmer_channels_dlg.h"

namespace {

constexpr int kListsWidth = 510, kDevicesHeight = 140, kTableHeight = 260, kCompactWidth = 400;
constexpr int kSplitterHandle = 6, kMargin = 4, kToolIconSize = 16;

using Numbers = CSaScenes::Numbers;

// One tool bar button as plain data. The function pointers take the scenes as an argument, since
// they can't capture a session.
struct Tool {
    SkinPicture picture;
    Text tip;
    void (*run)(CSaScenes &);
    bool (*isPossible)(const CSaScenes &);
};

// The numbering is a template argument so that each instance fits the plain function pointer in
// Tool, which has no room for a further value.
template <Numbers numbers>
void PatchAll(CSaScenes &scenes) {
    scenes.PatchAll(numbers, true);
}

bool HasAny(const CSaScenes &scenes) {
    return !scenes.All().empty();
}

// The order here is the order on the bar. The tests for moving a scene check Current() first, as
// there may be none, and are opposites of each other: a scene in the memory can only go up, one
// outside it only down. BuildToolBar keeps references to these entries, which works because the
// table lives as long as the program.
const Tool kTools[] = {
    {Icon32::EmptyMemory, Text::Clear, [](CSaScenes &scenes) { scenes.ClearMemory(); },
     [](const CSaScenes &scenes) { return !scenes.InMemory().empty(); }},
    {Icon32::Up, Text::Up, [](CSaScenes &scenes) { scenes.TakeOutOfMemory(); },
     [](const CSaScenes &scenes) { return scenes.Current() && *scenes.Current()->isInMemory; }},
    {Icon32::Down, Text::Down, [](CSaScenes &scenes) { scenes.PutIntoMemory(); },
     [](const CSaScenes &scenes) { return scenes.Current() && !*scenes.Current()->isInMemory; }},
    {Icon32::AllDown, Text::DropAllScenes, PatchAll<Numbers::None>, HasAny},
    {Icon16::ButtonTrigger, Text::DropScenesSetButtons, PatchAll<Numbers::Buttons>, HasAny},
    {Icon16::RemoteTrigger, Text::DropScenesSetRemote, PatchAll<Numbers::Remotes>, HasAny},
    {Icon16::ContactTrigger, Text::DropScenesSetContacts, PatchAll<Numbers::Contacts>, HasAny},
};

// Stacks an optional widget, the title strip and the list without gaps. The layout makes them
// children of the returned part, which then owns them.
QWidget *Titled(Text title, QWidget *list, QWidget *above = nullptr) {
    auto *strip = new CTitleWnd({});
    Form::Follow(strip, [=] { strip->SetTitle(Translate(title)); });
    auto *part = new QWidget;
    auto *column = new QVBoxLayout(part);
    column->setContentsMargins({});
    column->setSpacing(0);
    if (above) {
        column->addWidget(above);
    }
    column->addWidget(strip);
    column->addWidget(list);
    return part;
}

// The buttons go by position: the help for months, the warning about a stop in the next month, the
// help for weekdays.
CCalendarDays *NewExplainedDays() {
    return NewCalendarChecks({SaForm::HelpButton(Help::MonthlyTriggers),
                              SaForm::HelpButton(Help::StopsNextMonth, Text::Help, Pic::Warning),
                              SaForm::HelpButton(Help::DailyTriggers)});
}

}  // namespace

CStandAloneWnd::CStandAloneWnd(CSaSession &shown) : session(shown) {
    const bool isCompact = session.host.traits.isCompact;
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    grid->setSpacing(kSplitterHandle);
    grid->addWidget(BuildLists(), 0, 0);
    grid->addLayout(isCompact ? BuildCompactColumn() : BuildFullColumn(), 0, 1);
    grid->setColumnStretch(0, 1);
    grid->setRowStretch(0, 1);
    // The compact window reserves a width for its right column; the full one adds the time line
    // across both columns, in a row that doesn't stretch.
    if (isCompact) {
        grid->setColumnMinimumWidth(1, kCompactWidth);
    } else {
        grid->addWidget(new CSaTimeLine(session), 1, 0, 1, 2);
    }
}

QWidget *CStandAloneWnd::BuildLists() {
    auto *splitter = new QSplitter(Qt::Vertical);
    splitter->setHandleWidth(kSplitterHandle);
    splitter->setChildrenCollapsible(false);
    splitter->setMinimumWidth(kListsWidth);
    // Ignored keeps the height hint of the three lists out of the layout, so they take whatever
    // height the window has.
    splitter->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    splitter->addWidget(Titled(Text::Devices, new CSaDeviceList(session)));
    splitter->addWidget(Titled(Text::DeviceScenes, new CSaTableWnd(session, CSaSceneModel::Outside)));
    splitter->addWidget(Titled(Text::Memory, new CSaTableWnd(session, CSaSceneModel::Memory), BuildToolBar()));
    // QSplitter uses these as weights when the height differs: twice the total gives about 280,
    // 520 and 520 pixels.
    splitter->setSizes({kDevicesHeight, kTableHeight, kTableHeight});
    return splitter;
}

QWidget *CStandAloneWnd::BuildToolBar() {
    auto *bar = new CSkinToolBar;
    bar->setIconSize({kToolIconSize, kToolIconSize});
    for (const Tool &tool : kTools) {
        // The action is the context object of the handlers, while the bar owns the action. The
        // tool is captured by reference, not copied.
        QAction *action = bar->addAction(QString(), this, [this, &tool] { tool.run(session.scenes); });
        Form::Follow(action, [action, &tool] {
            action->setIcon(CSkinManager::Picture(tool.picture));
            action->setToolTip(Translate(tool.tip));
        });
        // Evaluates the tool's condition again when the session reports a change, so a button
        // follows the current scene and the contents of the memory.
        session.Follow(action, [this, action, &tool] { action->setEnabled(tool.isPossible(session.scenes)); });
    }
    return bar;
}

QLayout *CStandAloneWnd::BuildFullColumn() {
    auto *tabs = new CSaDeviceTabs(session);
    connect(tabs->optionsTab->dimmerButton, &QPushButton::clicked, this, &CStandAloneWnd::EditDimmerChannels);
    // The zones tab exists only for hosts that use areas, and this is decided once, while the
    // window is built.
    if (session.host.UsesAreas()) {
        tabs->Add(new CSaDeviceAreasTab(session), Text::Zones, [] { return CSkinManager::Picture(Icon16::Zones); });
    }
    auto *triggers = new QHBoxLayout;
    triggers->addWidget(new CSaTriggersWnd(session));
    triggers->addWidget(new CTimeTriggersWnd(session, NewExplainedDays()), 1);

    auto *column = new QVBoxLayout;
    column->addWidget(tabs);
    column->addWidget(new CSaButtons(session), 0, Qt::AlignHCenter);
    // The triggers get the spare height; within their row, the time triggers get the spare width.
    column->addLayout(triggers, 1);
    column->addWidget(BuildWriteBar());
    return column;
}

// Shows the config and options tabs directly below each other instead of in a tab control, and
// leaves out the scene buttons, the time triggers and the zones.
QLayout *CStandAloneWnd::BuildCompactColumn() {
    auto *options = new CSaDeviceOptionsTab(session);
    connect(options->dimmerButton, &QPushButton::clicked, this, &CStandAloneWnd::EditDimmerChannels);
    auto *column = new QVBoxLayout;
    column->addWidget(new CSaDeviceConfigTab(session));
    column->addWidget(options);
    column->addWidget(new CSaTriggersWnd(session));
    // Takes up the spare height, so the write bar stays at the bottom.
    column->addStretch(1);
    column->addWidget(BuildWriteBar());
    return column;
}

QWidget *CStandAloneWnd::BuildWriteBar() {
    using Choice = SaWriteChoice;
    return new CSaWriteBar(session,
                           {Choice::Config, Choice::Memory, Choice::InternalCard, Choice::Card, Choice::ArtNet});
}

// Both columns connect their dimmer button to this. The result of Run needs no check, because the
// dialog's accept has already handed changed marks to the show, and on Cancel its working copy
// simply goes with it.
void CStandAloneWnd::EditDimmerChannels() {
    CSaDimmerChannelsDlg dialog(this);
    SaForm::Run(dialog);
}
