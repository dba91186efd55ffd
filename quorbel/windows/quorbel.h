#pragma once

#include <QMainWindow>

#include "common/base/tick_timer.h"
#include "common/network/sp_client_port.h"
#include "common/widgets/later_question.h"
#include "quorbel/link/live_settings.h"
#include "quorbel/link/live_state.h"
#include "quorbel/link/panel_link.h"
#include "quorbel/widgets/skin_manager.h"
#include "quorbel/windows/get_ni_dlg.h"

/// The main window of the live panel. It owns all else, and with a password set it doesn't close without it.
class Quorbel : public QMainWindow, private PanelSocket {
public:
    Quorbel(const QString &settingsPath, int availableHeight);
    ~Quorbel() override;

    /// Starts the link anew. The first time, and when nobody answers, it asks for a network first.
    void Refresh();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    bool Bind(quint16 port) override;
    void Send(const QByteArray &datagram, const QHostAddress &to, quint16 port) override;
    void Warn(const QString &text);
    bool ChooseNetwork();
    QString NetworkAddress();
    void KeepServer();

    const QString settingsPath;
    CLiveSettings settings;
    CSkinManager skin;
    CSpClientPort desks{QStringLiteral("127.0.0.3")};
    CUdpEndpoint devices;
    bool hasNetwork = false;  ///< chosen since the start
    CPanelLink link{*this};
    CLiveState state{link};
    CTickTimer timer{[this](int elapsedMs) { link.Advance(elapsedMs); }, CTickClock(CTickClock::NowWithSleep)};
    CLaterQuestion warning;
};
