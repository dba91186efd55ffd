/*
 * Shows one of three panes for a device's clock, its node settings, and its name and address, with
 * a tool bar to read, apply and restart. Refresh asks the device for what the current pane shows,
 * and the answers arrive as signals of remote.device. Edits of the node settings land in
 * remote.device at once, and Apply sends them. needsReboot remembers whether a change still waits
 * for a restart, which the power icon shows.
 */
#include "sorvane/pages/device/device_tab.h"

#include <QStackedWidget>

#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/tool_bar.h"
#include "sorvane/pages/device/config_wnd.h"
#include "sorvane/pages/device/date_time_wnd.h"
#include "sorvane/pages/device/params_wnd.h"

namespace sorvane {
namespace {

// The values are the indexes of the panes in the stack, so their order has to match that of the
// addWidget and Add calls in the constructor.
enum Pane { kClockPane, kNodePane, kParamsPane };

}  // namespace

CDeviceTab::CDeviceTab(CRemote &link, QWidget *parent)
    : QWidget(parent),
      remote(link),
      panes(new CChoice(this)),
      clock(new CDateTimeWnd(this)),
      params(new CParamsWnd(remote, this)) {
    auto *bar = new CToolBar(kZones, &remote.session, this);
    CButton *refresh = bar->AddButton(0, Icon::Refresh, tr("Read again"));
    rebootButton = bar->AddButton(3, Icon::Power, tr("Restart the device"));
    CButton *apply = bar->AddButton(4, Icon::Check, tr("Apply"));
    auto *config = new CConfigWnd(remote.device, this);
    auto *stack = new QStackedWidget(this);
    for (QWidget *pane : std::initializer_list<QWidget *>{clock, config, params}) {
        stack->addWidget(pane);
    }
    QLayout *head = Row({panes->Add(Icon::DateTime, tr("Clock")), panes->Add(Icon::Outputs, tr("Mode and ports")),
                         panes->Add(Icon::Gear, tr("Name and address"))},
                        Margin() / 2);
    setLayout(Column({bar, {Padded(Column({head, {stack, 1}}, Margin())), 1}}));

    connect(panes, &CChoice::chosen, this, [this, stack](int pane) {
        stack->setCurrentIndex(pane);
        Refresh(false);
    });
    connect(refresh, &CButton::pressed, this, [this, refresh] {
        refresh->Flash(Icon::RefreshGreen);
        Refresh(true);
    });
    connect(rebootButton, &CButton::pressed, this, [this] {
        const bool isSent = remote.device.Reboot();
        rebootButton->Flash(isSent ? Icon::PowerGreen : Icon::Cross);
        // A restart that was sent settles the wait; after a failed one the mark stays as it was.
        SetNeedsReboot(needsReboot && !isSent);
    });
    connect(apply, &CButton::pressed, this, [this, apply] { apply->Flash(Apply() ? Icon::CheckGreen : Icon::Cross); });
    connect(config, &CConfigWnd::reboot, this, [this] { SetNeedsReboot(true); });
    connect(params, &CParamsWnd::addressEdited, this, [this] { SetNeedsReboot(true); });
    connect(&remote.device, &CDeviceSettings::clockReported, clock, &CDateTimeWnd::SetDateTime);
    // The flag itself stays; the call redraws the icon, which also depends on IsNodeKnown.
    connect(&remote.device, &CDeviceSettings::nodeChanged, this, [this] { SetNeedsReboot(needsReboot); });
    connect(&remote.session, &CSession::connecting, this, &CDeviceTab::Refresh);
    connect(&remote.session, &CSession::statusChanged, this, [this] {
        // exchange returns the former state and stores the new one, so this holds just on the step
        // from offline to online. wasOffline starts as true, which makes the first connection
        // count as such a step.
        if (std::exchange(wasOffline, remote.session.IsOffline()) && !wasOffline) {
            Refresh(false);
        }
    });
}

void CDeviceTab::showEvent(QShowEvent *) {
    // Refresh asks the device nothing while the tab is hidden, so the current pane is read on
    // showing.
    Refresh(false);
}

void CDeviceTab::Refresh(bool discardEdits) {
    CDeviceSettings &device = remote.device;
    if (discardEdits) {
        device.DiscardEdits();
    }
    SetNeedsReboot(needsReboot && !discardEdits);
    params->ShowPeer(discardEdits);
    if (!isVisible() || !remote.session.IsDevice() || remote.session.IsOffline()) {
        return;
    }
    panes->Current() == kClockPane ? device.AskClock() : device.AskNode();
    if (panes->Current() == kParamsPane) {
        device.AskName();
    }
}

bool CDeviceTab::Apply() {
    switch (panes->Current()) {
        case kClockPane:
            return remote.device.SetClock(clock->GetDateTime());
        case kNodePane:
            return remote.device.SendNode();
        default: {
            // A device that hasn't told its address can still get a name.
            const bool isAddressSent = !remote.device.IsNodeKnown() || remote.device.SendNode();
            // SetName stands first, so the name goes out even when the address could not be sent,
            // though the result is false then.
            return remote.device.SetName(params->TakeName()) && isAddressSent;
        }
    }
}

void CDeviceTab::SetNeedsReboot(bool needs) {
    needsReboot = needs;
    const bool showsDefaults = panes->Current() == kNodePane && !remote.device.IsNodeKnown();
    rebootButton->SetIcon(needsReboot || showsDefaults ? Icon::PowerNeeded : Icon::Power);
}

}  // namespace sorvane
