#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"

namespace sorvane {

class CButton;
class CChoice;
class CDateTimeWnd;
class CParamsWnd;

/// The settings of a stand-alone device on three panes, with the buttons that read them, send them and restart it.
class CDeviceTab : public QWidget {
    Q_OBJECT

public:
    CDeviceTab(CRemote &remote, QWidget *parent);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void Refresh(bool discardEdits);
    bool Apply();
    void SetNeedsReboot(bool needs);

    CRemote &remote;
    CChoice *panes;
    CDateTimeWnd *clock;
    CParamsWnd *params;
    CButton *rebootButton;
    bool needsReboot = false;  ///< for what the user has changed
    bool wasOffline = true;
};

}  // namespace sorvane
