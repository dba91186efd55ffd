/*
 * Keeps one colour in the circle and copies it to the three faders and the capsule. A moved fader
 * first writes to the circle, and FollowCircle then feeds all the others from there, so the circle
 * decides what the colour is. SetColor takes the same way but emits nothing itself.
 */
#include "sorvane/pages/colors/color_views.h"

#include "sorvane/pages/colors/color_circle.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/slider_ctrl.h"

namespace sorvane {
namespace {

CSliderCtrl *NewFader(SliderColor color, const QString &name, QWidget *parent) {
    return new CSliderCtrl(OfWidth(0.15), color, name, parent);
}

}  // namespace

CColorViews::CColorViews(QWidget *parent)
    : QStackedWidget(parent),
      circle(new CColorCircle(this)),
      viewer(new CColorViewer({2 * ControlSize(), ControlSize()}, parent)),
      faders{NewFader(SliderColor::Red, tr("Red"), this), NewFader(SliderColor::Green, tr("Green"), this),
             NewFader(SliderColor::Blue, tr("Blue"), this)},
      faderRow(Row({faders[0], faders[1], faders[2]})) {
    addWidget(circle);
    addWidget(sorvane::Panel(faderRow, this));
    connect(circle, &CColorCircle::colorChanged, this, [this](const QColor &color) {
        // Faders and capsule are brought into step first, so a listener finds them up to date.
        FollowCircle();
        emit colorChanged(color);
    });
    for (CSliderCtrl *fader : faders) {
        connect(fader, &CSliderCtrl::valueChanged, this, [this] {
            SetColor({faders[0]->GetValue(), faders[1]->GetValue(), faders[2]->GetValue()});
            emit colorChanged(GetColor());
        });
    }
    FollowCircle();
}

QColor CColorViews::GetColor() const {
    return circle->GetColor();
}

void CColorViews::SetColor(const QColor &color) {
    circle->SetColor(color);
    FollowCircle();
}

void CColorViews::SetBrightness(int value) {
    circle->SetBrightness(value);
}

CSliderCtrl *CColorViews::AddWhiteFader() {
    CSliderCtrl *fader = NewFader(SliderColor::Grey, tr("White level"), this);
    // The row already lies in the second page, so the fader appears there after blue. It isn't in
    // the array, so FollowCircle never moves it.
    faderRow->addWidget(fader);
    return fader;
}

void CColorViews::FollowCircle() {
    const QColor color = GetColor();
    faders[0]->SetValue(color.red());
    faders[1]->SetValue(color.green());
    faders[2]->SetValue(color.blue());
    viewer->SetColor(color);
}

}  // namespace sorvane
