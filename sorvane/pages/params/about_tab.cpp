#include "sorvane/pages/params/about_tab.h"

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {
namespace {

QString ConnectionText(const std::optional<Peer> &peer) {
    if (!peer) {
        return CAboutTab::tr("No connected Device...");
    }
    if (!peer->isLocal) {
        return CAboutTab::tr("Connected to Server :\n#%1 - %2").arg(peer->serial, peer->address);
    }
    return peer->IsDevice() ? CAboutTab::tr("Connected to Device :\n#%1 - %2").arg(peer->serial, peer->address)
                            : CAboutTab::tr("Connected to Software :\n%1").arg(peer->address);
}

}  // namespace

CAboutTab::CAboutTab(const CSession &session, QWidget *parent) : QWidget(parent) {
    QLabel *connection = NewLabel(ConnectionText({}), 12, this);
    connect(&session, &CSession::connecting, this,
            [connection, &session] { connection->setText(ConnectionText(session.CurrentPeer())); });
    QLabel *logo = NewLabel({}, 12, this);
    logo->setPixmap(Scaled(Picture("Sorvane.png"), {OfWidth(0.45), OfWidth(0.45)}));
    setLayout(Column({kStretch, NewLabel(QStringLiteral("Sorvane\nV 1.22.02"), 20, this), connection, kStretch, logo,
                      kStretch, NewCaption(tr("Lighting suite\nTarvik, Grelmo, Sorvane and Quorbel"), this)},
                     Margin()));
}

}  // namespace sorvane
