#include "common/windows/devices/network_choice.h"

#include <QApplication>

#include "common/base/texts.h"
#include "common/network/network_addresses.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/devices/get_ni_dlg.h"

QString ChooseNetworkInterface(const QString &title, QWidget *parent) {
    if (ListNetworkInterfaces().isEmpty()) {
        ShowError(parent, Translate(Text::Error), QStringLiteral("No Network Interface detected."));
        return {};
    }
    const CModalGuard guard;
    const bool isBusy = QApplication::overrideCursor();
    if (isBusy) {
        QApplication::setOverrideCursor(Qt::ArrowCursor);
    }
    CGetNiDlg dialog(title, parent);
    const bool isChosen = dialog.exec() == QDialog::Accepted;
    if (isBusy) {
        QApplication::restoreOverrideCursor();
    }
    return isChosen ? dialog.GetAddress() : QString();
}

LinkState OpenNetworkLink(QString &address, const QString &title, QWidget *parent,
                          const std::function<bool(const QString &)> &open) {
    if (!address.isEmpty() && open(address)) {
        return LinkState::Open;
    }
    const QString chosen = ChooseNetworkInterface(title, parent);
    if (chosen.isEmpty()) {
        return LinkState::Cancelled;
    }
    address = chosen;
    return open(chosen) ? LinkState::Open : LinkState::Failed;
}
