#include "quorbel/windows/quorbel.h"

#include <QCloseEvent>

#include "common/base/password.h"
#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "quorbel/windows/connect_wnd.h"
#include "quorbel/windows/get_ni_dlg.h"
#include "quorbel/windows/quorbel_wnd.h"

Quorbel::Quorbel(const QString &path) : settingsPath(path) {
    setWindowTitle(QStringLiteral("Quorbel Remote"));
    QApplication::setWindowIcon(CSkinManager::Picture("Quorbel"));
    setFocusPolicy(Qt::StrongFocus);
    LoadTranslations(QStringLiteral(":/Quorbel/Resources/"));
    SetLanguage(ChooseLanguage(QLocale::system().language()));
    settings.Load(settingsPath);

    auto *panel = new CQuorbelWnd(link, state, settings, this);
    setCentralWidget(panel);
    setFocus();
    connect(panel->connection, &CConnectWnd::refresh, this, &Quorbel::Refresh);
    connect(&endpoint, &CUdpEndpoint::datagram, &link, &CPanelLink::OnDatagram);
    connect(&link, &CPanelLink::bindFailed, this,
            [this] { Warn(QStringLiteral("Cannot connect to the Network Interface")); });
    connect(&link, &CPanelLink::refused, this, [this] { Warn(QStringLiteral("Number of users max exceeded")); });
}

Quorbel::~Quorbel() {
    settings.Save(settingsPath);
    delete takeCentralWidget();  // it shows the members
}

void Quorbel::Refresh() {
    if (!localAddress) {
        CGetNiDlg dialog(ListNetworkInterfaces(), isVisible() ? this : nullptr);
        if (dialog.exec() != QDialog::Accepted) {
            return;
        }
        localAddress = dialog.Chosen().address;
        link.SetSearchAddress(QHostAddress(dialog.Chosen().broadcast));
    }
    link.Refresh();
    // Only once the window is up: the time that this takes must not count as a desk's silence.
    QTimer::singleShot(0, this, [this] { timer.Start(); });
}

bool Quorbel::Bind(quint16 port) {
    return endpoint.Open(*localAddress, port);
}

void Quorbel::Send(const QByteArray &datagram, const QHostAddress &to, quint16 port) {
    endpoint.Send(datagram, to, port);
}

void Quorbel::Warn(const QString &text) {
    const auto show = [this, text] {
        ShowWarning(this, Translate(Text::Error), text);
        return false;
    };
    warning.Ask(show, {});
}

void Quorbel::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Escape && !event->isAutoRepeat()) {
        close();
    }
}

void Quorbel::closeEvent(QCloseEvent *event) {
    event->setAccepted(!settings.GuardsClosing() ||
                       AskPassword(this, QStringLiteral("Quorbel"), {},
                                   [this](const QString &typed) { return MatchesPassword(typed, settings.password); }));
}
