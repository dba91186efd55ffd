/*
 * Builds two colour panels, each a picking area beside a slider, and the panel of whites. The
 * colour panels hold their owner's CHueWheel by reference. A change by the user goes out as
 * colorChanged, and the owner answers with ShowColor, which brings the slider up to date without
 * changing the colour.
 */
#include "grelmo/widgets/colors/color_panels.h"

#include <QBoxLayout>

#include "grelmo/widgets/colors/color_dlg.h"
#include "grelmo/widgets/colors/color_swatches.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"

namespace {

constexpr int kSpacing = 10, kSwatchSize = 20;

}  // namespace

void CColorPanel::LayOut(CColorArea *area, int areaMargin, QWidget *slider) {
    connect(area, &CColorArea::picked, this, &CColorPanel::colorChanged);
    connect(area, &CColorArea::switchDisplay, this, &CColorPanel::switchDisplay);
    auto *column = new QVBoxLayout;
    column->setContentsMargins(0, areaMargin, 0, areaMargin);
    column->addWidget(area);
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->setSpacing(kSpacing);
    row->addLayout(column, 1);
    row->addWidget(slider);
}

// The equality test breaks the circle: a slider that ShowColor sets to the present value changes
// nothing here and raises no signal.
void CColorPanel::SetHsvPart(int ColorTriple::*part, int value) {
    ColorTriple hsv = color.Hsv();
    if (hsv.*part != value) {
        hsv.*part = value;
        color.SetHsv(hsv);
        emit colorChanged();
    }
}

CColorCircleWnd::CColorCircleWnd(CHueWheel &color, QWidget *parent)
    : CColorPanel(color, parent), intensity(new CVSliderCtrl(this)) {
    intensity->setObjectName("intensity");
    intensity->SetRange(0, 255);
    connect(intensity, &CVSliderCtrl::valueChanged, this,
            [this](int value) { SetHsvPart(&ColorTriple::third, value); });
    LayOut(new CColorCircle(color, this), 0, intensity);
}

void CColorCircleWnd::ShowColor() {
    intensity->SetValue(color.Hsv().third, false);
    intensity->Slider().SetCustomColor(color.Color());
    update();
}

CColorPaletteWnd::CColorPaletteWnd(CHueWheel &color, QWidget *parent)
    : CColorPanel(color, parent), hue(new CColorSlider(this)) {
    connect(hue, &CColorSlider::sliderMoved, this, [this](int value) { SetHsvPart(&ColorTriple::first, value); });
    LayOut(new CColorPalette(color, this), kSpacing, hue);
}

void CColorPaletteWnd::ShowColor() {
    // The user's own drag comes back here through the owner, and a slider that already stands at
    // the hue is left alone.
    if (hue->Value() != color.Hsv().first) {
        hue->SetValue(color.Hsv().first, false);
    }
    hue->SetCustomColor(color.Color());
    update();
}

CWhitePaletteWnd::CWhitePaletteWnd(QWidget *parent) : QWidget(parent), whitePalette(new CWhitePalette(this)) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, kSpacing, 0, kSpacing);
    column->setSpacing(kSpacing);
    // Hot is at the upper left and cold at the lower right, near the corners where PaintWhiteField
    // shows each of them full.
    column->addWidget(NewSwatch(&CWhitePalette::hotColor), 0, Qt::AlignLeft);
    column->addWidget(whitePalette, 1);
    column->addWidget(NewSwatch(&CWhitePalette::coldColor), 0, Qt::AlignRight);
}

CColorDisplay *CWhitePaletteWnd::NewSwatch(QColor CWhitePalette::*shown) {
    // Read at creation, before any choice, so the dialog goes on offering the initial colour after
    // another has been taken. A choice changes only how the field looks; the white levels stay as
    // they are.
    const QColor usual = whitePalette->*shown;
    auto *swatch = new CColorDisplay(usual, kSwatchSize, this);
    connect(swatch, &CColorDisplay::clicked, this, [=] {
        if (const std::optional<QColor> chosen = AskColor(this, swatch->Color(), usual)) {
            swatch->SetColor(*chosen);
            whitePalette->*shown = *chosen;
            whitePalette->update();
        }
    });
    return swatch;
}
