/*
 * Shows one colour on a wheel, four sliders and an on/off button. The wheel holds the colour: a
 * moved slider writes its component into the wheel, and the wheel's signal writes the levels back
 * to the sliders and, unless it is quiet, reports them. SetState runs the other way, from a given
 * state into the controls. What the user does goes out through Report, which sets the icon and
 * then emits the signal.
 */
#include "quorbel/widgets/color_preset_ctrl.h"

#include <QCheckBox>

#include "common/base/texts.h"
#include "common/network/sp_messages.h"
#include "common/widgets/colors/color_wheel.h"
#include "common/widgets/sliders/spin_slider.h"
#include "quorbel/widgets/skin_manager.h"

namespace {

constexpr WheelLook kWideWheel{120, Met::MediumMargin, {310, 260}, Pic::ColorWheel};
constexpr int kWidths[] = {520, 580}, kSmallWidths[] = {364, 412};  // without and with white
constexpr int kManualWhite = 0, kAutomaticWhite = 1;

constexpr const char *kSliderNames[] = {"red", "green", "blue", "white"};
constexpr std::pair<QColor, QColor> kSliderColors[] = {{{255, 166, 176}, {255, 58, 74}},
                                                       {{176, 255, 150}, {102, 255, 64}},
                                                       {{152, 176, 255}, {80, 112, 255}},
                                                       {{255, 255, 255}, {220, 220, 220}}};

}  // namespace

CColorPresetCtrl::CColorPresetCtrl(bool isSmall, QWidget *parent)
    : QWidget(parent),
      widths(isSmall ? kSmallWidths : kWidths),
      circle(new CColorWheelCtrl(isSmall ? kColorWheel : kWideWheel, this)),
      onOffButton(new QPushButton(circle)),
      autoWhiteCheck(new QCheckBox(Translate(Text::AutomaticWhite), this)) {
    onOffButton->setIconSize({24, 24});
    onOffButton->setGeometry(0, 0, 32, 32);
    onOffButton->setFocusPolicy(Qt::NoFocus);
    onOffButton->setToolTip(Translate(Text::TurnOnOff));
    connect(onOffButton, &QPushButton::pressed, this, &CColorPresetCtrl::Switch);
    connect(circle, &CColorWheelCtrl::colorChanged, this, [this](const Rgbw &color, bool quiet) {
        ShowLevels(color);
        if (!quiet) {
            Report(true);
        }
    });
    // The flag stays as it is; the call lets the white slider and the wheel's white mode follow
    // the box.
    connect(autoWhiteCheck, &QCheckBox::toggled, this, [this] { SetWChannel(wChannel); });

    auto *row = new QHBoxLayout;
    row->setSpacing(0);
    for (size_t i = 0; i < sliders.size(); ++i) {
        sliders[i] = new CSliderCtrl({}, {}, false, this, isSmall ? CSliderCtrl::Narrow : CSliderCtrl::Wide);
        sliders[i]->setObjectName(kSliderNames[i]);
        sliders[i]->SetColors(kSliderColors[i].first, kSliderColors[i].second);
        // The index doubles as the wheel's component number, so the order of the sliders must
        // agree with it, and with the levels in ShowLevels.
        connect(sliders[i], &CSliderCtrl::valueChanged, this, [this, i](int value) { OnSliderMoved(int(i), value); });
        row->addWidget(sliders[i]);
    }
    auto *column = new QVBoxLayout;
    column->setSpacing(6);
    column->addLayout(row);
    column->addWidget(autoWhiteCheck);
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(10, 10, 10, 10);
    layout->addWidget(circle);
    layout->addStretch();
    layout->addLayout(column);
    // Comes last because SetWChannel reaches for the white slider, which is null until the loop
    // above has run.
    SetState({});
}

void CColorPresetCtrl::SetState(const SpColor &color) {
    // First, because it puts the wheel in the right white mode before the colour arrives, and sets
    // the flag read below.
    SetWChannel(color.rgbw);
    SetColorOn(color.on);
    const Rgbw levels{quint8(color.r), quint8(color.g), quint8(color.b), quint8(color.w)};
    circle->SetColor(levels, true);
    if (wChannel) {  // the desk's white, even where ours would be automatic
        circle->SetComponent(CColorWheelCtrl::White, color.w);
        ShowLevels(levels);
    }
}

void CColorPresetCtrl::SetColorOn(bool on) {
    colorOn = on;
    onOffButton->setIcon(CSkinManager::Picture(on ? Icon48::ColorOn : Icon48::ColorOff));
}

void CColorPresetCtrl::SetWChannel(bool on) {
    wChannel = on;
    const bool isAutomatic = autoWhiteCheck->isChecked();
    sliders.back()->setVisible(on);
    sliders.back()->setEnabled(!isAutomatic);
    autoWhiteCheck->setVisible(on);
    circle->SetWhiteMode(on, isAutomatic ? kAutomaticWhite : kManualWhite);
    // The flag is the index: false takes the first width, 520 or 364, and true the second, 580 or
    // 412, with room for the white slider.
    setFixedWidth(widths[on]);
}

void CColorPresetCtrl::ShowLevels(const Rgbw &color) {
    const quint8 levels[] = {color.red, color.green, color.blue, color.white};
    for (size_t i = 0; i < sliders.size(); ++i) {
        // Otherwise a level shown here could come back through OnSliderMoved and be reported as
        // the user's choice.
        const QSignalBlocker quiet(sliders[i]);
        sliders[i]->SetValue(levels[i]);
    }
}

void CColorPresetCtrl::OnSliderMoved(int component, int value) {
    // While the wheel is held its colour wins: the slider's value is not written into it, and the
    // report below carries what the wheel has.
    if (!circle->IsPressed()) {
        circle->SetComponent(CColorWheelCtrl::Component(component), value);
    }
    Report(true);
}

void CColorPresetCtrl::Switch() {
    // From off and black, the wheel is set to full white, not quietly, so its own signal updates
    // the sliders and reports. Otherwise the colour stays and just the switch flips: off with red
    // at 10 reports the same red as on.
    if (!colorOn && circle->Color() == Rgbw()) {
        circle->SetColor({255, 255, 255, 0}, false);  // a desk begins with black, which would darken the stage
    } else {
        Report(!colorOn);
    }
}

void CColorPresetCtrl::Report(bool on) {
    // Before the signal, so that a receiver which answers with SetColorOn has the last word.
    SetColorOn(on);
    emit colorChanged(circle->Color(), on);
}
