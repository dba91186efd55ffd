/*
 * Makes a row for each link, whose switch acts at once, while server ports, the start option and
 * serial ports wait for Apply. AddLink turns a Link into widgets and adds a function to
 * refreshers; Refresh runs these to bring switch, interface and status picture in line with the
 * program. A switch calls the link's setOn and then refreshes the whole page, so that it shows
 * what really came of it. The server's row and group are made only if the host has a server.
 */
#include "grelmo/windows/options/network_page.h"

#include <QCheckBox>
#include <QGridLayout>

#include "common/widgets/numbers/switch_ctrl.h"
#include "common/windows/options/links/interface_row.h"
#include "common/windows/options/links/serial_box.h"
#include "common/windows/options/links/server_ports.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kHighestPort = 65535;
constexpr QSize kSwitchSize(48, 24);

}  // namespace

// host is declared before serial in the class, so it is already set when serial is made from it.
CNetworkPage::CNetworkPage(const OptionsHost &optionsHost) : host(optionsHost), serial(new CSerialBox(host.serial)) {
    auto &addresses = GetOptions()->localAddresses;
    DmxSettings &dmx = GetOptions()->dmx;
    auto *grid = new QGridLayout;
    const auto addOutput = [this, grid](const Form::CCaption &name, Connection connection, QString &address,
                                        bool &isOn) {
        AddLink(grid, {name, connection, address, [&isOn] { return isOn; },
                       [this, connection, &isOn](bool on) {
                           isOn = on;
                           host.networks.Switched(connection, on);
                       }});
    };
    addOutput(Text::Devices, Connection::Network, addresses.devices, dmx.devices);
    addOutput(Text::ArtNet, Connection::ArtNet, addresses.artNet, dmx.artNet);
    addOutput("sACN", Connection::Sacn, addresses.sacn, dmx.sacn);
    QVBoxLayout *column = Form::Stack(this, {Form::Group(Text::Network, grid), serial});

    if (RemoteServer *server = host.remoteServer) {
        AddLink(grid, {Text::Smartphones, Connection::RemoteServer, addresses.remoteServer,
                       [server] { return server->IsRunning(); },
                       [this, server](bool on) {
                           // Applied first, so that the server starts with the ports now typed in.
                           // serverPorts is still null while this row is made, but NewServerGroup
                           // sets it before the page can be used.
                           serverPorts->Apply();
                           server->SetRunning(on);
                       }});
        column->insertWidget(1, NewServerGroup());
    }
}

void CNetworkPage::AddLink(QGridLayout *grid, const Link &link) {
    auto *onOff = new CSwitchCtrl(CSkinManager::Picture(CommonPicture::SwitchOn),
                                  CSkinManager::Picture(CommonPicture::SwitchOff), kSwitchSize, {});
    auto *status = new QLabel;
    auto *interfaces = new CInterfaceRow(link.address, status);
    // Taken before the widgets are added, as the first of them raises the count.
    const int row = grid->rowCount();
    grid->addWidget(Form::Label(link.name), row, 0);
    grid->addWidget(onOff, row, 1);
    grid->addWidget(interfaces, row, 2, Qt::AlignRight);
    grid->setColumnStretch(2, 1);

    // Copies link, since the caller's is a temporary; the copy's address still refers to the
    // stored option.
    refreshers.push_back([this, link, onOff, status, interfaces] {
        onOff->SetState(link.isOn());
        interfaces->Refresh();
        status->setPixmap(host.statusPicture(link.connection));
    });
    connect(onOff, &CSwitchCtrl::stateChanged, this, [this, link](bool on) {
        link.setOn(on);
        Refresh();
    });
}

QWidget *CNetworkPage::NewServerGroup() {
    auto &server = GetOptions()->remoteServer;
    serverPorts = new CServerPorts(server.serverPort, server.clientPort, kHighestPort);
    startsServer = Form::CheckBox(Text::StartServerAtStart, server.startsWithProgram);
    auto *column = new QVBoxLayout;
    column->addWidget(serverPorts);
    column->addWidget(startsServer);
    return Form::Group(Text::Smartphones, column);
}

void CNetworkPage::Refresh() {
    for (const auto &refresh : refreshers) {
        refresh();
    }
}

void CNetworkPage::Apply() {
    // Both pointers are set together, so one test covers the check box too.
    if (serverPorts) {
        serverPorts->Apply();
        GetOptions()->remoteServer.startsWithProgram = startsServer->isChecked();
    }
    serial->Apply();
}

std::vector<const QWidget *> CNetworkPage::WaitingParts() const {
    if (!serverPorts) {
        return {serial};
    }
    return {serverPorts, startsServer, serial};
}
