#pragma once

#include "sorvane/link/control/scene_board.h"
#include "sorvane/pages/controls/tool_bar.h"

namespace sorvane {

/// The picture of a zone or of a page of faders: the user's, or else its number.
QPixmap ZonePicture(const CDataStore &store, const ZoneCustom &look, int number, bool isCurrent);

/// The tool bar of the pages that work on one zone: a button for each zone that the peer has.
class CZoneBar : public CToolBar {
    Q_OBJECT

public:
    CZoneBar(const CDataStore &store, const CSession &session, QWidget *parent);
    void ShowZones(int count, int current);

signals:
    void zonePressed(int zone);
    void editArea(int zone);

private:
    const CDataStore &store;
    std::array<CButton *, kZones> buttons;
};

}  // namespace sorvane
