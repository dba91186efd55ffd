#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"
#include "sorvane/pages/controls/pictures.h"

class QComboBox;

namespace sorvane {

class CButton;
class CSwitchIconCtrl;
class CZuLineEdit;

/// How peers are reached: on the local network, by interface or by address, and through the relay with an account.
class CNetworkTab : public QWidget {
    Q_OBJECT

public:
    CNetworkTab(CRemote &remote, QWidget *parent);

    /// Copies the fields into the store. Half an address must not be used, so this isn't done while they are typed.
    void StoreEntries();

signals:
    void requested(SpKind request);

private:
    CButton *NewRequestButton(Icon icon, const QString &name, SpKind request);
    void LayOut(CButton *refresh);
    void SetWay(bool &way, bool &other, bool on);
    void ShowInterfaces();
    void ShowStates();

    CRemote &remote;
    QComboBox *interfaces;
    CSwitchIconCtrl *lanSwitch, *internetSwitch;
    CZuLineEdit *address, *relay, *login, *password, *mail;
    CButton *askAddress, *validate, *create, *remove, *passwordLost;
};

}  // namespace sorvane
