#include "sorvane/pages/params/params_tab.h"

#include <QStackedWidget>

#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/tool_bar.h"
#include "sorvane/pages/message_wnd.h"
#include "sorvane/pages/params/about_tab.h"
#include "sorvane/pages/params/devices_tab.h"
#include "sorvane/pages/params/network_tab.h"
#include "sorvane/pages/params/options_tab.h"

namespace sorvane {

CParamsTab::CParamsTab(CRemote &link, CMessageWnd &messages, QWidget *parent)
    : QWidget(parent), remote(link), messages(messages), network(new CNetworkTab(remote, this)) {
    auto *devices = new CDevicesTab(remote, this);
    auto *options = new COptionsTab(remote, this);
    auto *bar = new CToolBar(kZones, &remote.session, this);
    auto *stack = new QStackedWidget(this);
    auto *choice = new CChoice(this);
    CButton *refresh = bar->AddButton(0, Icon::Refresh, tr("Search"));
    const auto add = [=](Icon icon, const QString &name, QWidget *page) {
        choice->Add(bar->AddButton(1 + stack->addWidget(page), icon, name), icon, Green(icon));
    };
    add(Icon::Devices, tr("Devices"), devices);
    add(Icon::Network, tr("Network"), network);
    add(Icon::Gear, tr("Options"), options);
    add(Icon::About, tr("About"), new CAboutTab(remote.session, this));
    setLayout(Column({bar, {Padded(Column({stack})), 1}}));

    connect(choice, &CChoice::chosen, this, [=](int index) {
        if (stack->widget(index) != network || !remote.store.isLocked) {
            stack->setCurrentIndex(index);
        }
        choice->Show(stack->currentIndex());
    });
    connect(refresh, &CButton::pressed, this, [=] {
        refresh->Flash(Icon::RefreshGreen);
        remote.discovery.RefreshAllNi();
    });
    connect(devices, &CDevicesTab::requested, this, &CParamsTab::Request);
    connect(network, &CNetworkTab::requested, this, &CParamsTab::Request);
    connect(options, &COptionsTab::menusChanged, this, &CParamsTab::menusChanged);
}

void CParamsTab::StoreEntries() {
    network->StoreEntries();
}

void CParamsTab::Request(SpKind request) {
    StoreEntries();
    CRelayAccount &account = remote.account;
    if (!account.Check(request)) {
        return;
    }
    const auto send = [&account, request, serial = remote.store.PlayedSerial()] { account.Send(request, serial); };
    const QString question = account.Question(request);
    question.isEmpty() ? send() : messages.ShowMessage(question, 18, send);
}

}  // namespace sorvane
