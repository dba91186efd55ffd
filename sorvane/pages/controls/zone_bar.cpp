#include "sorvane/pages/controls/zone_bar.h"

#include "sorvane/pages/controls/look.h"

namespace sorvane {

QPixmap ZonePicture(const CDataStore &store, const ZoneCustom &look, int number, bool isCurrent) {
    if (!store.Applies(look)) {
        return Picture(Nth(isCurrent ? Icon::Zone1Green : Icon::Zone1, number));
    }
    return isCurrent ? Tinted(Picture(look.icon), kOnColor) : Picture(look.icon);
}

CZoneBar::CZoneBar(const CDataStore &store, const CSession &session, QWidget *parent)
    : CToolBar(kZones, &session, parent), store(store) {
    for (int zone = 0; zone < kZones; ++zone) {
        CButton *button = buttons[size_t(zone)] = AddButton(zone, Icon::None, tr("Zone %1").arg(zone + 1));
        button->EnableEditButton();
        connect(button, &CButton::pressed, this, [this, zone] { emit zonePressed(zone); });
        connect(button, &CButton::editButton, this, [this, zone] { emit editArea(zone); });
    }
}

void CZoneBar::ShowZones(int count, int current) {
    for (int zone = 0; zone < kZones; ++zone) {
        CButton &button = *buttons[size_t(zone)];
        button.SetPixmap(zone < count ? ZonePicture(store, store.GetZone(zone), zone, zone == current) : QPixmap());
        button.SetChosen(zone == current);
    }
}

}  // namespace sorvane
