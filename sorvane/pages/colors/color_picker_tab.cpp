/*
 * Holds one current zone and ties the zone bar, the colour switch, the colour views and the
 * command panel to it. What the user moves goes to remote.zones together with currentArea. The
 * changed signal from there leads to ApplyArea, which fills the controls from the stored state
 * again. SelectArea and RefreshAreas keep the zone among those that the device has.
 */
#include "sorvane/pages/colors/color_picker_tab.h"

#include "sorvane/pages/colors/color_circle.h"
#include "sorvane/pages/colors/color_views.h"
#include "sorvane/pages/colors/command_wnd.h"
#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/slider_ctrl.h"
#include "sorvane/pages/controls/zone_bar.h"

namespace sorvane {

// Members are made in the order of the header: whiteFader comes out of views, which must exist by
// then.
CColorPickerTab::CColorPickerTab(CRemote &link, QWidget *parent)
    : QWidget(parent),
      remote(link),
      zoneBar(new CZoneBar(remote.store, remote.session, this)),
      colorSwitch(new CSwitchIconCtrl(ControlSize(), tr("Colour on"), this)),
      views(new CColorViews(this)),
      whiteFader(views->AddWhiteFader()),
      commands(new CCommandWnd(remote.zones, this)) {
    views->addWidget(commands);
    auto *choice = new CChoice(this);
    // CChoice numbers the buttons in the order of these calls, and the number goes straight to
    // setCurrentIndex. So they must match the pages: wheel 0, faders 1, commands 2.
    QLayout *head = Row({colorSwitch, choice->Add(Icon::Wheel, tr("Wheel")), choice->Add(Icon::Channels, tr("Faders")),
                         choice->Add(Icon::Commands, tr("Commands")), views->Viewer()},
                        Margin() / 2);
    setLayout(Column({zoneBar, {Padded(Column({head, {views, 1}}, Margin())), 1}}));

    connect(choice, &CChoice::chosen, views, &QStackedWidget::setCurrentIndex);
    connect(zoneBar, &CZoneBar::zonePressed, this, &CColorPickerTab::SelectArea);
    connect(zoneBar, &CZoneBar::editArea, this, &CColorPickerTab::editArea);
    connect(views, &CColorViews::colorChanged, this, &CColorPickerTab::SendColor);
    connect(whiteFader, &CSliderCtrl::valueChanged, this, &CColorPickerTab::OnWhiteFader);
    connect(colorSwitch, &CSwitchCtrl::stateChanged, this,
            [this](bool on) { on ? SwitchOn() : remote.zones.SwitchColorOff(currentArea); });
    connect(&remote.scenes, &CSceneBoard::tilesChanged, this, &CColorPickerTab::RefreshAreas);
    connect(&remote.zones, &CZoneControls::changed, this, &CColorPickerTab::ApplyArea);
    SelectArea(0);
}

/// Until a device has told its scenes, it may have all zones.
bool CColorPickerTab::HasArea(int zone) const {
    // With two zones and some tiles, zone 1 is accepted and zone 2 refused.
    return zone < remote.scenes.ZoneCount() || remote.scenes.Tiles().isEmpty();
}

void CColorPickerTab::SelectArea(int zone) {
    if (!HasArea(zone)) {
        return;
    }
    currentArea = zone;
    ApplyArea();
    RefreshAreas();
    emit areaChanged(zone);
}

void CColorPickerTab::RefreshAreas() {
    if (!HasArea(currentArea)) {
        // This can't go round in circles: SelectArea(0) either returns at once or comes back here
        // with a zone that passes the test.
        return SelectArea(0);  // another device, with fewer of them
    }
    zoneBar->ShowZones(remote.scenes.ZoneCount(), currentArea);
}

void CColorPickerTab::ApplyArea() {
    const SpColor &color = remote.zones.Color(currentArea);
    colorSwitch->SetState(color.on);
    views->SetColor({color.r, color.g, color.b});
    // Without a white of its own, the zone shows its HSV value, the largest of red, green and
    // blue: 200 for (200, 100, 0). It is read back from the views, so they must be set first.
    whiteFader->SetValue(color.rgbw ? color.w : views->GetColor().value());
    commands->ShowZone(currentArea);
}

void CColorPickerTab::SendColor() {
    // Hands the stored white back, so that a new colour leaves it as it was.
    remote.zones.SetColor(currentArea, views->GetColor(), remote.zones.Color(currentArea).w);
}

void CColorPickerTab::SwitchOn() {
    const SpColor &color = remote.zones.Color(currentArea);
    // Black with a white of 40 on an RGBW zone still gives light, so that is sent as it stands.
    if (views->GetColor() == Qt::black && !(color.rgbw && color.w > 0)) {
        views->SetBrightness(255);  // a desk begins with black, and switching that on would darken the stage
    } else {
        SendColor();
    }
}

void CColorPickerTab::OnWhiteFader(int value) {
    if (remote.zones.Color(currentArea).rgbw) {
        remote.zones.SetColor(currentArea, views->GetColor(), value);
    } else {
        views->SetBrightness(value);
    }
}

}  // namespace sorvane
