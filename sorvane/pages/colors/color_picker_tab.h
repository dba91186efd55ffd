#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"

namespace sorvane {

class CColorViews;
class CCommandWnd;
class CSliderCtrl;
class CSwitchIconCtrl;
class CZoneBar;

/// The live controls of one zone: its colour on a wheel or on faders, and its commands.
class CColorPickerTab : public QWidget {
    Q_OBJECT

public:
    CColorPickerTab(CRemote &remote, QWidget *parent);
    void SelectArea(int zone);

signals:
    void areaChanged(int zone);
    void editArea(int zone);

private:
    bool HasArea(int zone) const;
    void RefreshAreas();
    void ApplyArea();
    void SendColor();
    void SwitchOn();
    void OnWhiteFader(int value);

    CRemote &remote;
    int currentArea = 0;
    CZoneBar *zoneBar;
    CSwitchIconCtrl *colorSwitch;
    CColorViews *views;
    CSliderCtrl *whiteFader;  ///< the brightness, where a zone has no white of its own
    CCommandWnd *commands;
};

}  // namespace sorvane
