/*
 * Asks for a network interface in a modal dialog, which a timer closes when the awaited address
 * turns up. OpenNetworkLink tries the stored address first, asks only when it is empty or fails,
 * and tries the answer once. The answer is stored before it is tried, so it stays even if it can't
 * be opened.
 */
#include "common/windows/devices/network_choice.h"

#include <QApplication>
#include <QTimer>

#include "common/base/texts.h"
#include "common/network/network_addresses.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/devices/get_ni_dlg.h"

namespace {

// QDialog has 0 for Rejected and 1 for Accepted, so 2 is mistaken for neither.
constexpr int kArrived = 2;  // beside the dialog's own answers
constexpr int kLookMs = 1000;

}  // namespace

QString ChooseNetworkInterface(const QString &title, QWidget *parent, const QString &awaited) {
    if (ListNetworkInterfaces().isEmpty()) {
        ShowError(parent, Translate(Text::Error), Translate(Text::NoNetworkInterface));
        return {};
    }
    const CModalGuard guard;
    const bool isBusy = QApplication::overrideCursor();
    if (isBusy) {
        QApplication::setOverrideCursor(Qt::ArrowCursor);
    }
    CGetNiDlg dialog(title, parent);
    QTimer arrival;
    QObject::connect(&arrival, &QTimer::timeout, &dialog, [&] {
        if (HasLocalAddress(awaited)) {
            dialog.done(kArrived);
        }
    });
    // Looking for an address that is here already would answer the question after a second, before
    // the user could choose.
    if (!HasLocalAddress(awaited)) {
        arrival.start(kLookMs);
    }
    const int answer = dialog.exec();
    if (isBusy) {
        QApplication::restoreOverrideCursor();
    }
    return answer == kArrived ? awaited : answer == QDialog::Accepted ? dialog.GetAddress() : QString();
}

LinkState OpenNetworkLink(QString &address, const QString &title, QWidget *parent,
                          const std::function<bool(const QString &)> &open) {
    if (!address.isEmpty() && open(address)) {
        return LinkState::Open;
    }
    const QString chosen = ChooseNetworkInterface(title, parent, address);
    if (chosen.isEmpty()) {
        return LinkState::Cancelled;
    }
    address = chosen;
    return open(chosen) ? LinkState::Open : LinkState::Failed;
}
