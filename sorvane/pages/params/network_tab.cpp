#include "sorvane/pages/params/network_tab.h"

#include <QComboBox>

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/button.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/params/status_label.h"

namespace sorvane {

CNetworkTab::CNetworkTab(CRemote &link, QWidget *parent)
    : QWidget(parent),
      remote(link),
      interfaces(NewComboBox(tr("Network interface"), 16, this)),
      lanSwitch(new CSwitchIconCtrl(ControlSize(), Icon::Lan, tr("Local network"), this)),
      internetSwitch(new CSwitchIconCtrl(ControlSize(), Icon::Internet, tr("Internet"), this)),
      address(new CZuLineEdit(tr("Server address"), 16, this)),
      relay(new CZuLineEdit(tr("Relay server"), 16, this)),
      login(new CZuLineEdit(tr("Login"), 16, this)),
      password(new CZuLineEdit(tr("Password"), 16, this)),
      mail(new CZuLineEdit(tr("E-mail"), 16, this)),
      askAddress(new CButton(Icon::Check, ControlSize(), tr("Ask this address"), this)),
      validate(NewRequestButton(Icon::Check, tr("Check the account"), SpKind::CheckAccount)),
      create(NewRequestButton(Icon::Add, tr("Create the account"), SpKind::CreateAccount)),
      remove(NewRequestButton(Icon::Remove, tr("Remove the account"), SpKind::RemoveAccount)),
      passwordLost(NewRequestButton(Icon::Question, tr("Password lost"), SpKind::PasswordLost)) {
    CDataStore &store = remote.store;
    CDiscovery &discovery = remote.discovery;
    address->AcceptAddressesOnly();
    address->setText(store.peerAddress);
    relay->setText(store.relayAddress);
    login->setText(store.account.login);
    password->setEchoMode(QLineEdit::PasswordEchoOnEdit);
    password->setText(store.account.password);
    mail->setText(store.account.mail);
    auto *refresh = new CButton(Icon::Refresh, ControlSize(), tr("Read the interfaces again"), this);
    LayOut(refresh);

    connect(interfaces, qOverload<int>(&QComboBox::activated), &discovery, &CDiscovery::ChooseInterface);
    connect(refresh, &CButton::pressed, this, [refresh, &discovery] {
        refresh->Flash(Icon::RefreshGreen);
        discovery.RefreshInterfaces();
        discovery.RefreshCurNi();
    });
    connect(askAddress, &CButton::pressed, this, [this] {
        askAddress->Flash(address->hasAcceptableInput() ? Icon::CheckGreen : Icon::Cross);
        if (address->hasAcceptableInput()) {
            remote.discovery.UpdateSingleIp();
        }
    });
    connect(lanSwitch, &CSwitchCtrl::stateChanged, this,
            [this, &store](bool on) { SetWay(store.lan, store.internet, on); });
    connect(internetSwitch, &CSwitchCtrl::stateChanged, this,
            [this, &store](bool on) { SetWay(store.internet, store.lan, on); });
    for (CZuLineEdit *field : {login, password, mail}) {
        connect(field, &QLineEdit::textChanged, this, &CNetworkTab::ShowStates);
    }
    connect(&discovery, &CDiscovery::starting, this, &CNetworkTab::StoreEntries);
    connect(&discovery, &CDiscovery::interfacesChanged, this, &CNetworkTab::ShowInterfaces);
    connect(&remote.session, &CSession::connecting, this, [this] { address->ShowText(remote.store.peerAddress); });
    ShowStates();
}

CButton *CNetworkTab::NewRequestButton(Icon icon, const QString &name, SpKind request) {
    auto *button = new CButton(icon, ControlSize(), name, this);
    connect(button, &CButton::pressed, this, [=] {
        button->Flash(Green(icon));
        emit requested(request);
    });
    return button;
}

void CNetworkTab::LayOut(CButton *refresh) {
    const auto field = [](Icon icon, QWidget *editor, CButton *button) {
        QBoxLayout *row = IconRow(icon, editor);
        row->addWidget(button);
        return row;
    };
    setLayout(Column({lanSwitch->NamedRow(),
                      field(Icon::Network, interfaces, refresh),
                      field(Icon::Address, address, askAddress),
                      kStretch,
                      internetSwitch->NamedRow(),
                      field(Icon::Forwarded, relay, validate),
                      field(Icon::Login, login, create),
                      field(Icon::Password, password, remove),
                      field(Icon::Mail, mail, passwordLost),
                      {new CStatusLabel(remote, this), 1}},
                     Margin()));
}

void CNetworkTab::StoreEntries() {
    CDataStore &store = remote.store;
    if (address->hasAcceptableInput() || address->text().isEmpty()) {
        store.peerAddress = address->text();
    }
    store.relayAddress = relay->text().trimmed();
    store.account = {login->text(), password->text(), mail->text()};
}

/// One of the two ways is always on.
void CNetworkTab::SetWay(bool &way, bool &other, bool on) {
    way = on;
    other = other || !on;
    ShowStates();
    remote.discovery.RefreshInterfaces();
    remote.discovery.RefreshAllNi();
}

void CNetworkTab::ShowInterfaces() {
    interfaces->clear();
    for (const NetworkInterface &interface : remote.discovery.Interfaces()) {
        interfaces->addItem(interface.display);
    }
    interfaces->setCurrentIndex(remote.discovery.ChosenInterface());
}

void CNetworkTab::ShowStates() {
    const CDataStore &store = remote.store;
    lanSwitch->SetState(store.lan);
    internetSwitch->SetState(store.internet);
    address->setEnabled(store.lan);
    askAddress->setEnabled(store.lan);
    askAddress->SetIcon(store.lan ? Icon::Check : Icon::CheckGrey);
    for (QWidget *part : std::initializer_list<QWidget *>{relay, login, password, mail, create, remove, passwordLost}) {
        part->setEnabled(store.internet);
    }
    const bool hasLogin = store.internet && !login->text().isEmpty();
    const bool hasAccount = hasLogin && !password->text().isEmpty();
    validate->SetIcon(hasAccount ? Icon::Check : Icon::CheckGrey);
    create->SetIcon(hasAccount && mail->text().contains('@') ? Icon::Add : Icon::AddGrey);
    remove->SetIcon(hasAccount ? Icon::Remove : Icon::RemoveGrey);
    passwordLost->SetIcon(hasLogin ? Icon::Question : Icon::QuestionGrey);
}

}  // namespace sorvane
