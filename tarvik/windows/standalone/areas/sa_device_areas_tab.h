#pragma once

#include "tarvik/windows/standalone/areas/sa_areas_ctrl.h"

class CSaSession;

/// The areas of the open show among the tabs of an interface. A double click, or its menu, opens their editor.
class CSaDeviceAreasTab : public CSaAreasCtrl {
public:
    explicit CSaDeviceAreasTab(CSaSession &session);

protected:
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    void Edit();

    CSaSession &session;
};
