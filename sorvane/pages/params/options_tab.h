#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"
#include "sorvane/pages/controls/pictures.h"

namespace sorvane {

class CSwitchIconCtrl;
class CZuLineEdit;

/// Which pages the menu offers and how the scenes are laid out, behind a lock with a password.
class COptionsTab : public QWidget {
    Q_OBJECT

public:
    COptionsTab(CRemote &remote, QWidget *parent);

signals:
    void menusChanged();

private:
    /// Bound to its flag in the store.
    CSwitchIconCtrl *NewSwitch(Icon icon, const QString &name, bool &flag);
    QWidget *NewSwitches();
    void OnPwdStateChanged(bool on);
    void ApplyLock();

    CRemote &remote;
    CZuLineEdit *password;
    CSwitchIconCtrl *lockSwitch;
    QWidget *switches;
};

}  // namespace sorvane
