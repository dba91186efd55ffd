#include "quorbel/windows/quorbel.h"

#include <QCloseEvent>
#include <QScrollArea>
#include <algorithm>

#include "common/base/password.h"
#include "common/base/texts.h"
#include "common/network/link_card.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/end_signals.h"
#include "quorbel/windows/connect_wnd.h"
#include "quorbel/windows/quorbel_wnd.h"

Quorbel::Quorbel(const QString &settingsFile, int availableHeight) : settingsPath(settingsFile) {
    setWindowTitle(QStringLiteral("Quorbel Remote"));
    QApplication::setWindowIcon(CSkinManager::Picture("Quorbel"));
    // The window itself takes the focus, so that Escape arrives in keyPressEvent; the scroll area
    // below is kept from taking it.
    setFocusPolicy(Qt::StrongFocus);
    LoadTranslations(QStringLiteral(":/Quorbel/Resources/"));
    SetLanguage(ChooseLanguage(QLocale::system().language()));
    settings.Load(settingsPath);
    settings.Save(settingsPath);  // a password may stand there in the clear
    // Done before statusChanged is connected below, so that restoring the servers doesn't run
    // through KeepServer.
    link.SetHome(settings.server, settings.standIn);

    auto *panel = new CQuorbelWnd(link, state, settings, availableHeight, this);
    auto *scroller = new QScrollArea;  // on a screen that has no room for all of it
    scroller->setFrameShape(QFrame::NoFrame);
    scroller->setFocusPolicy(Qt::NoFocus);
    scroller->setWidgetResizable(true);
    scroller->setWidget(panel);
    setCentralWidget(scroller);
    setFocus();
    connect(panel->connection, &CConnectWnd::refresh, this, &Quorbel::Refresh);
    // The port passed on tells the link which of the two sockets received the datagram.
    connect(&desks, &CSpClientPort::datagram, &link,
            [this](const QByteArray &data, const QHostAddress &from) { link.OnDatagram(data, from, kSpClientPort); });
    connect(&devices, &CUdpEndpoint::datagram, &link, [this](const QByteArray &data, const QHostAddress &from) {
        link.OnDatagram(data, from, kSpDeviceClientPort);
    });
    connect(&link, &CPanelLink::bindFailed, this,
            [this] { Warn(QStringLiteral("Cannot connect to the Network Interface")); });
    connect(&link, &CPanelLink::statusChanged, this, &Quorbel::KeepServer);
    connect(&link, &CPanelLink::refused, this, [this] { Warn(QStringLiteral("Number of users max exceeded")); });
}

Quorbel::~Quorbel() {
    // Child widgets would otherwise be deleted by the base class destructor, which runs after the
    // members of this class are gone.
    delete takeCentralWidget();  // it shows the members
}

void Quorbel::Refresh() {
    // If the user cancels the choice, nothing is restarted or saved, and the link goes on as it
    // was.
    if ((!hasNetwork || link.IsAlone()) && !ChooseNetwork()) {
        return;
    }
    link.Refresh();
    settings.Save(settingsPath);
    // Only once the window is up: the time that this takes must not count as a desk's silence.
    QTimer::singleShot(0, this, [this] { timer.Start(); });
}

bool Quorbel::ChooseNetwork() {
    CGetNiDlg dialog(ListNetworkInterfaces(), NetworkAddress(), isVisible() ? this : nullptr);
    const QString marked = dialog.Chosen().address;
    if (dialog.exec() != QDialog::Accepted) {
        return false;
    }
    const QString address = dialog.Chosen().address;
    // Settings are replaced only if none were stored or the user picked another entry than the one
    // marked at first. Accepting the dialog unchanged keeps the stored card, even if the mark
    // stood on a different address.
    if (!settings.network || address != marked) {  // the card of last time may only be late
        settings.network = {address, address, {}};
    }
    return hasNetwork = true;
}

/// Cards come and go, and a wireless one may have got another address.
QString Quorbel::NetworkAddress() {
    QString address = settings.network ? settings.network->address : QString();
    if (settings.network) {
        FollowCard(address, *settings.network, true);
    }
    return address;
}

void Quorbel::KeepServer() {
    const auto &home = link.Home();
    const auto standIn = link.StandIn();
    // The program is compared on its own besides the equality of the servers. Reading
    // settings.server there is sound, because the first test has already found it equal to a home
    // that exists.
    if (!(home == settings.server) || (home && home->program != settings.server->program) ||
        !(standIn == settings.standIn)) {
        settings.server = home;
        settings.standIn = standIn;
        settings.Save(settingsPath);
    }
}

bool Quorbel::Bind(quint16 port) {
    const QString address = NetworkAddress();
    const QVector<NetworkChoice> choices = ListNetworkChoices(ListNetworkInterfaces());
    const auto chosen = std::find_if(choices.begin(), choices.end(),
                                     [&address](const NetworkChoice &choice) { return choice.address == address; });
    const NetworkChoice &now = chosen == choices.end() ? choices.first() : *chosen;
    link.SetSearchAddress(QHostAddress(now.broadcast));
    // Both sockets are closed before IsFree is asked, so that the device port isn't found taken by
    // this window's own socket.
    desks.Close();
    devices.Close();
    const bool forDevices = port == kSpDeviceClientPort;
    // When the desk port is asked for, the device port is opened as an extra, and its failure
    // doesn't count in the result.
    if (!forDevices && link.HasDevice() && CUdpEndpoint::IsFree(kSpDeviceClientPort)) {
        devices.Open(now.address, kSpDeviceClientPort);
    }
    // For the desk port, the desk socket alone decides. For the device port, the device socket
    // must open, and the desk socket too if the link has a desk; without one it stays closed, and
    // Send then uses the device socket for everything.
    return (!forDevices || devices.Open(now.address, port)) &&
           ((forDevices && !link.HasDesk()) || desks.Open(now.address));
}

void Quorbel::Send(const QByteArray &datagram, const QHostAddress &to, quint16 port) {
    if (devices.IsOpen() && (port == kSpDevicePort || !desks.IsOpen())) {
        devices.Send(datagram, to, port);
    } else {
        desks.Send(datagram, to, port);
    }
}

void Quorbel::Warn(const QString &text) {
    const auto show = [this, text] {
        ShowWarning(this, Translate(Text::Error), text);
        return false;
    };
    warning.Ask(show, {});
}

void Quorbel::keyPressEvent(QKeyEvent *event) {
    // Key repeats are ignored, so that holding Escape down doesn't ask to close again and again.
    if (event->key() == Qt::Key_Escape && !event->isAutoRepeat()) {
        close();
    }
}

void Quorbel::closeEvent(QCloseEvent *event) {
    // The order matters: the password is asked for only if closing is guarded and the program
    // hasn't been told to end. A wrong or cancelled password leaves the event unaccepted, and the
    // window stays open.
    event->setAccepted(!settings.GuardsClosing() || IsToldToEnd() ||
                       AskPassword(this, QStringLiteral("Quorbel"), {},
                                   [this](const QString &typed) { return MatchesPassword(typed, settings.password); }));
}
