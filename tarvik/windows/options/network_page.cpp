/*
 * Shows the desk's network links with their state, and starts or stops the 3D link and the
 * smartphone server. NewLinkColumn and NewSwitch each add a function to `refreshers`, and Refresh
 * runs them all to bring icons and captions up to date. Running states are asked for each time and
 * not kept. Switches act at once, while ports, the start option and the serial box wait for Apply.
 */
#include "tarvik/windows/options/network_page.h"

#include "common/devices/device_manager.h"
#include "common/network/artnet_manager.h"
#include "common/windows/options/links/interface_row.h"
#include "common/windows/options/links/serial_box.h"
#include "common/windows/options/links/server_ports.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr int kHighestPort = 10000;

// There may be no manager at all, which counts as closed.
bool IsArtNetOpen() {
    const CArtNetManager *manager = GetMainWnd().Links().ArtNet();
    return manager && manager->IsOpen();
}

QLayout *NewPortsNotice() {
    auto *sign = new QLabel;
    sign->setPixmap(CSkinManager::Picture(Icon32::Warning));
    auto *words = new QLabel;
    Form::Follow(words, [words] {
        words->setText(Translate(Text::PortsCanChange) + '\n' + Translate(Text::OtherPortsWarning));
    });
    words->setWordWrap(true);
    QHBoxLayout *row = Form::Row({sign, words});
    row->setStretchFactor(words, 1);
    return row;
}

}  // namespace

CNetworkPage::CNetworkPage(const DeskEngine &engine)
    : serverPorts(
          new CServerPorts(GetOptions()->remoteServer.serverPort, GetOptions()->remoteServer.clientPort, kHighestPort)),
      startsServer(Form::CheckBox(Text::StartServerAtStart, GetOptions()->startSpServer)),
      serial(new CSerialBox(engine.serial)) {
    COptionsStore &options = *GetOptions();
    auto &addresses = options.localAddresses;
    // The null pointer says that a new address leaves no restart flag. The function keeps its own
    // copy of `engine`, since it runs long after the constructor's argument may be gone.
    QGroupBox *devices =
        Form::Group(Text::Devices, NewLinkColumn({addresses.devices, nullptr, Icon32::NetworkOn, Icon32::NetworkOff,
                                                  [engine] { return engine.devices.IsNetworkSocketOpen(); }}));
    QGroupBox *artNet = Form::Group(Text::ArtNet, NewLinkColumn({addresses.artNet, &options.restartArtNet,
                                                                 Icon32::ArtNetOn, Icon32::ArtNetOff, IsArtNetOpen}));
    SwitchedLink &visualiser = GetMainWnd().Visualiser();
    QVBoxLayout *column3D = NewLinkColumn({addresses.link3D, &options.restart3DLink, Icon32::VisualiserOn,
                                           Icon32::VisualiserOff, [&visualiser] { return visualiser.IsRunning(); }});
    column3D->addWidget(NewSwitch(visualiser, Text::Start3D, Text::Stop3D));

    Form::Stack(this, {devices, artNet, Form::Group("3D", column3D), NewServerGroup(), serial});
    // Comes after stacking, because showing a widget that has no parent yet would open it as a
    // window. The group is hidden rather than left out, and its refresher goes on running.
    devices->setVisible(GetBranding().ethernet);
    // The status pictures are set as pixmaps, which don't change with the theme by themselves.
    connect(&Theme(), &CTheme::changed, this, &CNetworkPage::Refresh);
}

QVBoxLayout *CNetworkPage::NewLinkColumn(const Link &link) {
    auto *status = new QLabel;
    auto *row = new CInterfaceRow(link.address, status);
    if (link.needsRestart) {
        // Choosing an address only leaves the flag; the link isn't restarted here. `link` is
        // copied, but its pointer still leads to the option.
        connect(row, &CInterfaceRow::addressChosen, this, [link] { *link.needsRestart = true; });
    }
    // The status label gets its first picture from here too, so the page needs one Refresh before
    // it shows a state.
    refreshers.push_back([row, status, link] {
        row->Refresh();
        status->setPixmap(CSkinManager::Picture(link.isRunning() ? link.runningIcon : link.stoppedIcon));
    });
    auto *column = new QVBoxLayout;
    column->addWidget(row, 0, Qt::AlignHCenter);
    return column;
}

QPushButton *CNetworkPage::NewSwitch(SwitchedLink &link, Text start, Text stop) {
    // The caption names what a press will do: a running link shows the stop text.
    const auto caption = [&link, start, stop] { return Translate(link.IsRunning() ? stop : start); };
    QPushButton *button = Form::Button(caption);
    refreshers.push_back([button, caption] { button->setText(caption()); });
    connect(button, &QPushButton::clicked, this, [this, &link] {
        // The server is told apart by its address. Its port fields normally wait for Apply, but a
        // start must use what they show now; a stop leaves them waiting.
        if (&link == &GetMainWnd().RemoteServer() && !link.IsRunning()) {
            serverPorts->Apply();
        }
        link.SetRunning(!link.IsRunning());
        // Asks for the state again instead of assuming it, so a link that didn't start still
        // offers to start.
        Refresh();
    });
    return button;
}

QWidget *CNetworkPage::NewServerGroup() {
    COptionsStore &options = *GetOptions();
    SwitchedLink &server = GetMainWnd().RemoteServer();
    // As with the devices, no restart flag goes with this address.
    QVBoxLayout *column = NewLinkColumn({options.localAddresses.remoteServer, nullptr, Icon32::RemoteOn,
                                         Icon32::RemoteOff, [&server] { return server.IsRunning(); }});
    column->addWidget(serverPorts);
    column->addLayout(NewPortsNotice());
    column->addLayout(
        Form::Row({NewSwitch(server, Text::StartSmartphonesServer, Text::StopSmartphonesServer), startsServer}));
    return Form::Group(Text::Smartphones, column);
}

void CNetworkPage::Refresh() {
    for (const auto &refresh : refreshers) {
        refresh();
    }
}

// Writes the same three parts that WaitingParts lists; a new waiting control belongs in both.
void CNetworkPage::Apply() {
    serverPorts->Apply();
    GetOptions()->startSpServer = startsServer->isChecked();
    serial->Apply();
}

std::vector<const QWidget *> CNetworkPage::WaitingParts() const {
    return {serverPorts, startsServer, serial};
}
