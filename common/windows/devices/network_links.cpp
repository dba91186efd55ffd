/*
 * Opens links at their stored address, asks for another when that fails, and keeps the error icons
 * and the address watch in step with the result. CNetworkLinks::Open goes through OpenNetworkLink,
 * which tries the address, asks in AskForAddress and tries once more. The address and the card are
 * references into the settings, so what one step changes is what the next one and later calls
 * start from.
 */
#include "common/windows/devices/network_links.h"

#include <QApplication>
#include <QHostAddress>
#include <QTimer>

#include "common/base/texts.h"
#include "common/network/link_card.h"
#include "common/network/network_addresses.h"
#include "common/network/udp_endpoint.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/devices/get_ni_dlg.h"
#include "common/windows/shell/error_icons.h"

namespace {

constexpr int kLookMs = 1000;

/// Open when there is another address to try.
LinkState AskForAddress(QString &address, LinkCard &card, const QString &title, QWidget *parent) {
    const CModalGuard guard;
    // A busy cursor of the whole program would lie over the dialog too, so an arrow covers it
    // until exec returns.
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
    // When nobody answers and an address is stored, a loopback answer changes nothing and gives
    // Failed, while another answer becomes the address and gives Open. Without a stored address
    // even loopback is taken over, but the result is still Failed.
    const bool isNobodyThere = answer == CGetNiDlg::NobodyThere;
    const bool isWithoutNetwork = isNobodyThere && QHostAddress(chosen).isLoopback();
    if (answer == QDialog::Accepted || (isNobodyThere && (address.isEmpty() || !isWithoutNetwork))) {
        // The address still holds the earlier choice here, so this test has to come before the
        // assignment below.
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

namespace {

/// True, and told, when another program has the link's own port. Another address is no way out of that, and the link
/// follows no address either: at the next one it could be faster than the other program.
bool IsTaken(const CNetworkLinks::Link &link) {
    const bool isTaken = link.ownPort != 0 && CUdpEndpoint::IsInUse(link.address, quint16(link.ownPort));
    if (isTaken) {
        PostWarning(link.title + '\n' + Translate(Text::PortIsTaken).arg(link.ownPort));
    }
    return isTaken;
}

}  // namespace

LinkState CNetworkLinks::Open(const Link &link) {
    // An open modal window blocks the main one, so the question has to belong to it.
    QWidget *parent = QApplication::activeModalWidget() ? QApplication::activeModalWidget() : &window;
    bool isTaken = false;
    LinkState state = OpenNetworkLink(link.address, link.card, link.title, parent, [&](const QString &address) {
        // True ends the questions, whether the link is open or its port is taken; isTaken then
        // turns the second case into Failed.
        return link.open(address) || (isTaken = IsTaken(link));
    });
    state = isTaken ? LinkState::Failed : state;
    if (state != LinkState::Cancelled) {
        errors.Error(link.connection, state == LinkState::Failed);
    }
    if (isTaken) {
        addresses.Forget(link.connection);
    } else if (link.changed) {
        // The callback keeps its own copy of link, as it runs long after Open has returned. The
        // address and card in that copy are still references, so the settings have to live as long
        // as the link is followed.
        addresses.Follow(link.connection, link.address, link.card, [this, link](bool isHere) {
            const bool isOpen = isHere && link.open(link.address);
            if (isHere && !isOpen && IsTaken(link)) {
                addresses.Forget(link.connection);
            }
            errors.Error(link.connection, !isOpen);
            link.changed(isOpen);
        });
    }
    return state;
}
