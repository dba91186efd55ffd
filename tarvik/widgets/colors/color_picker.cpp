/*
 * Lets the user edit one colour in several ways that stay in step. The wheel holds the current
 * colour, and no second copy is kept here. Sliders and preset cells write to it through SetColor,
 * and its colorChanged signal leads to OnWheelChanged, which moves the sliders and, unless the
 * change is quiet, tells the outside. The saved bar also works the other way: a save request
 * copies the wheel's colour to the cell and to the settings.
 */
#include "tarvik/widgets/colors/color_picker.h"

#include <QBoxLayout>
#include <QPainter>
#include <iterator>

#include "common/widgets/colors/color_preset_bar.h"
#include "common/widgets/colors/color_wheel.h"
#include "common/widgets/frame.h"
#include "common/widgets/sliders/spin_slider.h"
#include "tarvik/widgets/colors/saved_colors.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

// The index in this table is the component number used throughout: names, slider colours and the
// sliders array follow the same order, so a change of order must be made in all of them.
constexpr quint8 Rgbw::*kComponents[] = {&Rgbw::red, &Rgbw::green, &Rgbw::blue, &Rgbw::white};
constexpr const char *kSliderNames[] = {"red", "green", "blue", "white"};
constexpr QRgb kSliderColors[][2] = {
    {0xFFFF3A4A, 0xFFFFA6B0}, {0xFF66FF40, 0xFFB0FF96}, {0xFF5070FF, 0xFF98B0FF}, {0xFFDCDCDC, 0xFFFFFFFF}};
constexpr Qt::GlobalColor kFixedColors[] = {
    Qt::red,     Qt::magenta,     Qt::blue,     Qt::cyan,     Qt::green,     Qt::yellow,     Qt::white, Qt::lightGray,
    Qt::darkRed, Qt::darkMagenta, Qt::darkBlue, Qt::darkCyan, Qt::darkGreen, Qt::darkYellow, Qt::gray,  Qt::darkGray};
// The constructor reads kFixedColors up to this count and asks for as many saved colours, so the
// table and kSavedColors must not be smaller. With 8 columns it makes two rows.
constexpr int kBarCells = 16;
constexpr int kBarColumns = 8;

WheelLook PickerWheel() {
    WheelLook look = kColorWheel;
    look.minimum = QSize(180, 180);
    return look;
}

}  // namespace

CColorPicker::CColorPicker(bool dragEnabled, bool whiteEnabled, QWidget *parent)
    : QWidget(parent), whiteEnabled(whiteEnabled), wheel(new CColorWheelCtrl(PickerWheel(), this)) {
    const QString dragFormat = dragEnabled ? QStringLiteral("vn-preset") : QString();
    setMinimumSize(whiteEnabled ? 430 : 380, 310);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);

    auto *sliderRow = new QHBoxLayout;
    sliderRow->setSpacing(2);
    // Without white, sliders[3] stays null, which is why OnWheelChanged tests the pointer before
    // it uses a slider.
    for (int i = 0; i < (whiteEnabled ? 4 : 3); ++i) {
        sliders[i] = MakeSlider(i);
        sliderRow->addWidget(sliders[i]);
    }

    CColorPresetBar *fixedBar = MakeBar(false, dragFormat);
    CColorPresetBar *savedBar = MakeBar(true, dragFormat);
    for (int i = 0; i < kBarCells; ++i) {
        const QColor color(kFixedColors[i]);
        fixedBar->SetColor(i, {quint8(color.red()), quint8(color.green()), quint8(color.blue()), 0});
        savedBar->SetColor(i, GetSavedColor(i));
    }
    connect(savedBar, &CColorPresetBar::saveRequested, this, [this, savedBar](int cell) {
        // The cell shows the new colour at once, and SaveColor puts the same one into the
        // settings, from which the next picker fills its bar.
        savedBar->SetColor(cell, Color());
        SaveColor(cell, Color());
    });

    auto *column = new QVBoxLayout;
    column->setSpacing(0);
    column->addWidget(fixedBar, 0, Qt::AlignHCenter);
    column->addStretch();
    column->addWidget(wheel);
    column->addStretch();
    column->addWidget(savedBar, 0, Qt::AlignHCenter);

    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(6, 6, 2, 6);
    layout->addLayout(sliderRow);
    layout->addLayout(column);

    wheel->SetWhiteMode(whiteEnabled, 0);
    wheel->SetDragFormat(dragFormat);
    // Connected before the first SetColor below, so that the sliders can take their start values
    // from the wheel's report. That call is quiet, so nothing is emitted while the owner is still
    // constructing the picker.
    connect(wheel, &CColorWheelCtrl::colorChanged, this, &CColorPicker::OnWheelChanged);
    SetColor({255, 255, 255, 0}, true);
}

CSliderCtrl *CColorPicker::MakeSlider(int component) {
    auto *slider = new CSliderCtrl(QString(), QPixmap(), false, this);
    slider->setObjectName(kSliderNames[component]);
    slider->SetColors(kSliderColors[component][0], kSliderColors[component][1]);
    connect(slider, &CSliderCtrl::valueChanged, this,
            [this, component](int value) { OnSliderChanged(component, value); });
    return slider;
}

CColorPresetBar *CColorPicker::MakeBar(bool canSave, const QString &dragFormat) {
    auto *bar = new CColorPresetBar(kBarCells, kBarColumns, {}, canSave, whiteEnabled, this);
    bar->setObjectName(canSave ? "saved colors" : "fixed colors");
    bar->SetDragFormat(dragFormat);
    // The colour is looked up at the time of the click, so a cell that was saved over meanwhile
    // gives its new colour.
    connect(bar, &CColorPresetBar::colorPicked, this, [this, bar](int cell) { SetColor(bar->Colors()[cell], false); });
    return bar;
}

Rgbw CColorPicker::Color() const {
    return wheel->Color();
}

void CColorPicker::SetColor(const Rgbw &color, bool quiet) {
    wheel->SetColor(color, quiet);
}

void CColorPicker::OnSliderChanged(int component, int value) {
    Rgbw color = Color();
    // Breaks the circle of wheel and sliders. If red goes from 255 to 100, the wheel gets 100 and
    // OnWheelChanged sets the slider to 100; should that signal again, the values are equal and it
    // ends here. While the wheel is pressed it leads, and what sliders report is ignored.
    if (wheel->IsPressed() || color.*kComponents[component] == value) {
        return;
    }
    color.*kComponents[component] = quint8(value);
    SetColor(color, false);
}

void CColorPicker::OnWheelChanged(const Rgbw &color, bool quiet) {
    for (size_t i = 0; i < sliders.size(); ++i) {
        if (sliders[i]) {
            sliders[i]->SetValue(color.*kComponents[i]);
        }
    }
    if (!quiet) {
        emit colorChanged(color);
    }
}

void CColorPicker::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Frame));
}
