#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"

namespace sorvane {

class CMessageWnd;
class CNetworkTab;

/// The last page of the menu: peers, network, options and about. Requests for the relay are checked and confirmed here.
class CParamsTab : public QWidget {
    Q_OBJECT

public:
    CParamsTab(CRemote &remote, CMessageWnd &messages, QWidget *parent);
    /// What was typed on the network page goes into the store.
    void StoreEntries();

signals:
    void menusChanged();

private:
    void Request(SpKind request);

    CRemote &remote;
    CMessageWnd &messages;
    CNetworkTab *network;
};

}  // namespace sorvane
