#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"

namespace sorvane {

/// The page for single DMX channels: their grid or the user's own faders, under a switch for all of them.
class CChannelsTab : public QWidget {
    Q_OBJECT

public:
    CChannelsTab(CRemote &remote, QWidget *parent);

signals:
    void editPage(int page);
    void editChannel(int page, int slot);
};

}  // namespace sorvane
