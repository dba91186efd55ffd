/*
 * Joins a colour window to a slider for each channel. The colour lives in the CColorWnd alone: a
 * moved slider reads all levels from it, changes its own and writes them back with notification.
 * The window's signal then leads to ShowColor, which sets the sliders and tells the owner, so
 * changes from either side take the same way.
 */
#include "grelmo/widgets/colors/color_picker.h"

#include <QBoxLayout>

#include "grelmo/widgets/colors/color_areas.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"

namespace {

constexpr int kMargin = 10, kSliderSpacing = 2;
constexpr int kWidthWithoutSliders = 286;
constexpr QRgb kUltraviolet = 0xC8BEE6;

// The order must be that of kChannels, as both index the sliders. Red, green and blue share one
// flag and so come and go together.
enum { kRed, kGreen, kBlue, kWhite, kHot, kUv };
constexpr struct {
    quint8 OLColor::*level;
    bool ColorChannels::*edited;
    const char *name;
} kChannels[] = {
    {&OLColor::red, &ColorChannels::rgb, "red"},
    {&OLColor::green, &ColorChannels::rgb, "green"},
    {&OLColor::blue, &ColorChannels::rgb, "blue"},
    {&OLColor::white, &ColorChannels::white, "white"},
    {&OLColor::hotWhite, &ColorChannels::hotWhite, "hot white"},
    {&OLColor::uv, &ColorChannels::uv, "ultraviolet"},
};

}  // namespace

OLColorPicker::OLColorPicker(const ColorChannels &channels, QWidget *parent)
    : QWidget(parent), colorWnd(new CColorWnd(channels, this)) {
    auto *sliderRow = new QHBoxLayout;
    sliderRow->setSpacing(kSliderSpacing);
    for (const auto &channel : kChannels) {
        CVSliderCtrl *slider = sliders.emplace_back(new CVSliderCtrl(this));
        slider->setObjectName(channel.name);
        slider->SetRange(0, 255);
        sliderRow->addWidget(slider);
        connect(slider, &CVSliderCtrl::valueChanged, this, [this, level = channel.level](int value) {
            // A value that the window already has ends here, so that showing a colour on the
            // sliders doesn't set it again.
            if (OLColor levels = colorWnd->GetFullColor(); levels.*level != value) {
                levels.*level = quint8(value);
                colorWnd->SetFullColor(levels, true);
            }
        });
    }
    sliders[kRed]->Slider().SetColorKind(SliderColor::Red);
    sliders[kGreen]->Slider().SetColorKind(SliderColor::Green);
    sliders[kBlue]->Slider().SetColorKind(SliderColor::Blue);
    sliders[kHot]->Slider().SetCustomColor(QColor(kHotWhite).lighter());
    sliders[kUv]->Slider().SetCustomColor(QColor(kUltraviolet));

    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    row->setSpacing(kMargin);
    row->addLayout(sliderRow);
    row->addWidget(colorWnd, 1);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);

    connect(colorWnd, &CColorWnd::colorChanged, this, &OLColorPicker::ShowColor);
    // Needs all the sliders, and gives them their first values: the window reported its start
    // colour before anything was connected.
    SetConfig(channels);
}

void OLColorPicker::SetConfig(ColorChannels channels) {
    // With no channel at all, red, green and blue are edited. Their three sliders then make the
    // minimum width 286 + 3 * (kSliderThickness + 2).
    channels.rgb |= !channels.white && !channels.hotWhite && !channels.uv;
    colorWnd->SetOptions(channels);
    int width = kWidthWithoutSliders;
    for (size_t i = 0; i < sliders.size(); ++i) {
        const bool shown = channels.*kChannels[i].edited;
        sliders[i]->setVisible(shown);
        width += shown ? kSliderThickness + kSliderSpacing : 0;
    }
    if (channels.hotWhite) {
        sliders[kWhite]->Slider().SetCustomColor(QColor(kColdWhite).lighter());
    } else {
        sliders[kWhite]->Slider().SetColorKind(SliderColor::White);
    }
    setMinimumWidth(width);
    // A channel that is no longer edited reads as 0, so its slider drops to 0. The owner asked for
    // this change and gets no signal.
    ShowColor(false);
}

void OLColorPicker::ShowColor(bool notify) {
    const OLColor levels = colorWnd->GetFullColor();
    for (size_t i = 0; i < sliders.size(); ++i) {
        sliders[i]->SetValue(levels.*kChannels[i].level, false);
    }
    if (notify) {
        emit fullColorChanged(levels);
    }
}

CColorPicker::CColorPicker(QWidget *parent) : OLColorPicker(ColorChannels(), parent) {
    connect(this, &OLColorPicker::fullColorChanged, this, [this] { emit colorChanged(GetColor()); });
}
