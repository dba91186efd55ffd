/*
 * Builds the page for channels: a tool bar with the master switch over a stack of two views, the
 * grid and the custom faders. Both views work on the same levels of the remote, so a change in one
 * reaches the other through their changed signal. Requests to edit a page or a fader are passed on
 * as signals of this tab.
 */
#include "sorvane/pages/channels/channels_tab.h"

#include <QStackedWidget>

#include "sorvane/pages/channels/channels_grid.h"
#include "sorvane/pages/channels/channels_grid_tab.h"
#include "sorvane/pages/channels/custom_channels_tab.h"
#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/tool_bar.h"

namespace sorvane {

CChannelsTab::CChannelsTab(CRemote &remote, QWidget *parent) : QWidget(parent) {
    auto *bar = new CToolBar(kZones, &remote.session, this);
    auto *master = new CSwitchIconCtrl(ControlSize(), tr("All channels"), bar);
    // Placed by hand, centred in the height of the bar.
    master->move(Margin() / 2, (BarHeight() - ControlSize()) / 2);
    auto *choice = new CChoice(this);
    // The index of the choice selects the view, so these must be added in the same order as the
    // widgets of the stack.
    choice->Add(bar->AddButton(2, Icon::Grid, tr("Channel grid")), Icon::Grid, Icon::GridGreen);
    choice->Add(bar->AddButton(3, Icon::Channels, tr("Custom channels")), Icon::Channels, Icon::ChannelsGreen);

    CChannelLevels &levels = remote.channels;
    auto *views = new QStackedWidget(this);
    auto *gridTab = new CChannelsGridTab(new CChannelsGrid(levels, this), this);
    gridTab->setContentsMargins(QMargins() + Margin() / 2);
    auto *customTab = new CCustomChannelsTab(remote, this);
    views->addWidget(gridTab);
    views->addWidget(customTab);
    setLayout(Column({bar, {views, 1}}));

    connect(choice, &CChoice::chosen, views, &QStackedWidget::setCurrentIndex);
    connect(master, &CSwitchCtrl::stateChanged, &levels, &CChannelLevels::SetMaster);
    // Levels can be switched elsewhere too, so the switch follows them.
    connect(&levels, &CChannelLevels::changed, master, [master, &levels] { master->SetState(levels.IsMasterOn()); });
    connect(customTab, &CCustomChannelsTab::editPage, this, &CChannelsTab::editPage);
    connect(customTab, &CCustomChannelsTab::editChannel, this, &CChannelsTab::editChannel);
}

}  // namespace sorvane
