#include "common/windows/devices/network_links.h"

#include <QApplication>
#include <QHostAddress>
#include <QTimer>

#include "common/network/link_card.h"
#include "common/network/network_addresses.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/devices/get_ni_dlg.h"
#include "common/windows/shell/error_icons.h"

namespace {

constexpr int kLookMs = 1000;

/// Open when there is another address to try.
LinkState AskForAddress(QString &address, LinkCard &card, const QString &title, QWidget *parent) {
    const CModalGuard guard;
    const bool isBusy = QApplication::overrideCursor();
    if (isBusy) {
        QApplication::setOverrideCursor(Qt::ArrowCursor);
    }
    CGetNiDlg dialog(title, parent);
    QTimer arrival;
    QObject::connect(&arrival, &QTimer::timeout, &dialog, [&] {
        FollowCard(address, card, true);
        if (HasLocalAddress(address)) {
            dialog.done(CGetNiDlg::Arrived);
        }
    });
    if (!address.isEmpty() && !HasLocalAddress(address)) {
        arrival.start(kLookMs);
    }
    const int answer = dialog.exec();
    if (isBusy) {
        QApplication::restoreOverrideCursor();
    }
    const QString chosen = dialog.GetAddress();
    const bool isNobodyThere = answer == CGetNiDlg::NobodyThere;
    const bool isWithoutNetwork = isNobodyThere && QHostAddress(chosen).isLoopback();
    if (answer == QDialog::Accepted || (isNobodyThere && (address.isEmpty() || !isWithoutNetwork))) {
        if (!dialog.HasChoice() || (isNobodyThere && !address.isEmpty())) {
            card.address = chosen;  // it only stands in: the user's choice comes first when it is back
        }
        address = chosen;
    }
    return answer == QDialog::Rejected ? LinkState::Cancelled : isWithoutNetwork ? LinkState::Failed : LinkState::Open;
}

}  // namespace

LinkState OpenNetworkLink(QString &address, LinkCard &card, const QString &title, QWidget *parent,
                          const std::function<bool(const QString &)> &open) {
    FollowCard(address, card, true);
    if (!address.isEmpty() && open(address)) {
        return LinkState::Open;
    }
    if (const LinkState answer = AskForAddress(address, card, title, parent); answer != LinkState::Open) {
        return answer;
    }
    FollowCard(address, card, false);
    return open(address) ? LinkState::Open : LinkState::Failed;
}

LinkState CNetworkLinks::Open(const Link &link) {
    QWidget *parent = QApplication::activeModalWidget() ? QApplication::activeModalWidget() : &window;
    const LinkState state = OpenNetworkLink(link.address, link.card, link.title, parent, link.open);
    if (state != LinkState::Cancelled) {
        errors.Error(link.connection, state == LinkState::Failed);
    }
    if (link.changed) {
        addresses.Follow(link.connection, link.address, link.card, [this, link](bool isHere) {
            const bool isOpen = isHere && link.open(link.address);
            errors.Error(link.connection, !isOpen);
            link.changed(isOpen);
        });
    }
    return state;
}
