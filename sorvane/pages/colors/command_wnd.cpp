/*
 * Turns four buttons and two percent faders into commands for one zone. Presses and moves go to
 * the zone controls with the current zone, and nothing is redrawn here at that moment. ShowZone
 * does that, from the stored command, when the owner calls it.
 */
#include "sorvane/pages/colors/command_wnd.h"

#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/slider_ctrl.h"

namespace sorvane {
namespace {

CButton *NewCommand(Icon icon, const QString &name, QWidget *parent) {
    auto *button = new CButton(icon, OfWidth(0.12), name, parent);
    // CButton has fixed itself to a square. This lifts the upper limit of the height only, so the
    // tile can grow with its column but not shrink below the icon.
    button->setMaximumHeight(QWIDGETSIZE_MAX);
    button->setFixedWidth(OfWidth(0.28));
    button->ShowName();
    return button;
}

CSliderCtrl *NewPercentFader(Icon icon, const QString &name, QWidget *parent) {
    auto *fader = new CSliderCtrl(OfWidth(0.15), SliderColor::Grey, name, parent, true);
    fader->SetRange(0, 100);
    fader->SetHead(Picture(icon), name);
    // The head is there to name the fader, so its button takes no presses.
    fader->IconButton()->setEnabled(false);
    return fader;
}

void ShowSwitch(CButton &button, Icon icon, bool on) {
    button.SetIcon(on ? Green(icon) : icon);
    button.SetChosen(on);
}

}  // namespace

CCommandWnd::CCommandWnd(CZoneControls &controls, QWidget *parent)
    : QWidget(parent),
      zones(controls),
      white(NewCommand(Icon::White, tr("White"), this)),
      blackOut(NewCommand(Icon::BlackOut, tr("Black-out"), this)),
      next(NewCommand(Icon::Next, tr("Next"), this)),
      pause(NewCommand(Icon::Pause, tr("Pause"), this)),
      dimmer(NewPercentFader(Icon::Dimmer, tr("Dimmer"), this)),
      speed(NewPercentFader(Icon::Speed, tr("Speed"), this)) {
    next->SetHeldIcon(Icon::NextGreen);
    // The two faders share equally what width the buttons leave.
    setLayout(Row({Column({white, blackOut, next, pause}, Margin()), {dimmer, 1}, {speed, 1}}, Margin()));
    // The new state is the opposite of the stored one, not of what the button shows. The zone is
    // read at the press, so one connection serves whichever zone is current.
    connect(white, &CButton::pressed, this, [this] { zones.SetWhite(zone, !zones.Command(zone).white); });
    connect(blackOut, &CButton::pressed, this, [this] { zones.SetBlackOut(zone, !zones.Command(zone).blackOut); });
    // Next has no lasting state to show, hence the green icon while it is held instead of
    // ShowSwitch.
    connect(next, &CButton::pressed, this, [this] { zones.Next(zone); });
    connect(pause, &CButton::pressed, this, [this] { zones.SetPause(zone, !zones.Command(zone).hold); });
    connect(dimmer, &CSliderCtrl::valueChanged, this, [this](int percent) { zones.SetDimmer(zone, percent); });
    connect(speed, &CSliderCtrl::valueChanged, this, [this](int percent) { zones.SetSpeed(zone, percent); });
}

void CCommandWnd::ShowZone(int newZone) {
    zone = newZone;
    const SpCommand &command = zones.Command(zone);
    ShowSwitch(*white, Icon::White, command.white);
    ShowSwitch(*blackOut, Icon::BlackOut, command.blackOut);
    ShowSwitch(*pause, Icon::Pause, command.hold);
    dimmer->SetValue(command.dim);
    speed->SetValue(command.speed);
}

}  // namespace sorvane
