#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"

namespace sorvane {

/// The list of peers, and the buttons that put the chosen one on the user's account at the relay and take it off.
class CDevicesTab : public QWidget {
    Q_OBJECT

public:
    CDevicesTab(CRemote &remote, QWidget *parent);

signals:
    void requested(SpKind request);
};

}  // namespace sorvane
