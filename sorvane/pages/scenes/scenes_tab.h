#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"

namespace sorvane {

class CPageTitle;
class CSceneList;
class CScrollParent;
class CZoneBar;

/// The first page: the zones, the name of the current one, and its tiles.
class CScenesTab : public QWidget {
    Q_OBJECT

public:
    CScenesTab(CRemote &remote, QWidget *parent);

    /// Ignores zones that the peer doesn't have, and all while they are merged.
    void SelectArea(int zone);

signals:
    void areaChanged(int zone);
    void editArea(int zone);
    void editButton(const sorvane::ButtonKey &key);

private:
    void Refresh();

    CRemote &remote;
    CZoneBar *zoneBar;
    CPageTitle *title;
    CSceneList *list;
    CScrollParent *scrollArea;
    int currentArea = 0;
};

}  // namespace sorvane
