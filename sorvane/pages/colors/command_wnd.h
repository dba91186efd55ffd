#pragma once

#include <QWidget>

#include "sorvane/link/control/zone_controls.h"

namespace sorvane {

class CButton;
class CSliderCtrl;

/// White, black-out, next and pause of a zone, beside its faders for dimmer and speed.
class CCommandWnd : public QWidget {
    Q_OBJECT

public:
    CCommandWnd(CZoneControls &zones, QWidget *parent);
    /// Also after its commands have changed.
    void ShowZone(int newZone);

private:
    CZoneControls &zones;
    int zone = 0;
    CButton *white, *blackOut, *next, *pause;
    CSliderCtrl *dimmer, *speed;
};

}  // namespace sorvane
