#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"

class QLabel;

namespace sorvane {

class CSwitchIconCtrl;
class CZuLineEdit;

/// The name and the address of a device, and whether it drives its slaves. The address is part of the node settings
/// and travels with them.
class CParamsWnd : public QWidget {
    Q_OBJECT

public:
    CParamsWnd(CRemote &remote, QWidget *parent);

    /// Shows what the discovery told. A name that is being typed stays unless `discardEdits`.
    void ShowPeer(bool discardEdits);
    /// The name to send, which is no longer an edit then.
    QString TakeName();

signals:
    void addressEdited();

private:
    void ShowName(const QString &name);
    void ShowAddress();
    void ShowMasterSignal(bool signal);

    CRemote &remote;
    CSwitchIconCtrl *dhcp, *masterSwitch;
    CZuLineEdit *nameEdit, *address, *mask;
    QLabel *picture;
};

}  // namespace sorvane
