/*
 * Keeps one colour and shows it on a wheel, a field or the field of whites, between two rows of
 * presets. Red, green and blue are in the CHueWheel that the panels share, the whites in the white
 * palette and ultraviolet in the window itself. Picks, presets and the owner's calls all end in
 * Report, which refreshes the displays before it signals. SetMode and SetOptions choose the
 * display and leave the colour alone.
 */
#include "grelmo/widgets/colors/color_wnd.h"

#include <QBoxLayout>

#include "common/widgets/colors/color_preset_bar.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/colors/color_panels.h"
#include "grelmo/widgets/colors/color_swatches.h"
#include "grelmo/widgets/sliders/round_parts.h"

namespace {

// The number of presets must equal the size of `saved`, which is indexed by the same cells. The
// suggestion replaces the eighth fixed colour, 0xFFAC84.
constexpr int kPresets = 10, kPresetColumns = 5, kSuggestedCell = 7;
constexpr ColorCellLook kCellLook{28, 12, 0};
constexpr QRgb kFixedColors[kPresets] = {0xFF0000, 0xFF00FF, 0x800080, 0x0000FF, 0x00FFFF,
                                         0x00FF00, 0xFFFF00, 0xFFAC84, 0xFFFFFF, 0x000000};

Rgbw RgbwOf(QRgb color) {
    return {quint8(qRed(color)), quint8(qGreen(color)), quint8(qBlue(color)), 0};
}

// Settings hold red in the lowest byte and white in the highest.

Rgbw Unpack(quint32 stored) {
    return {quint8(stored), quint8(stored >> 8), quint8(stored >> 16), quint8(stored >> 24)};
}

quint32 Pack(const OLColor &levels) {
    // Widened before the shift, since a white level of 128 or more would otherwise run into the
    // sign of an int. Red 255, green 128, blue 0 and white 1 give 0x010080FF.
    return quint32(levels.red) | quint32(levels.green) << 8 | quint32(levels.blue) << 16 | quint32(levels.white) << 24;
}

QLayout *NewPresetRow(QWidget *bar, QWidget *end) {
    auto *row = new QHBoxLayout;
    row->setSpacing(20);
    row->addStretch();
    row->addWidget(bar);
    row->addStretch();
    row->addWidget(end);
    return row;
}

}  // namespace

CColorWnd::CColorWnd(const ColorChannels &channels, QWidget *parent)
    : QWidget(parent),
      fixedPresets(NewPresetBar(false)),
      userPresets(NewPresetBar(true)),
      colorDisplay(new CColorDisplay(Qt::white, kSliderThickness, this)),
      switchButton(new CIconButton(Icon32::Palette, this)),
      circleWnd(new CColorCircleWnd(color, this)),
      paletteWnd(new CColorPaletteWnd(color, this)),
      whiteWnd(new CWhitePaletteWnd(this)) {
    for (int cell = 0; cell < kPresets; ++cell) {
        fixedPresets->SetColor(cell, RgbwOf(kFixedColors[cell]));
    }
    ShowPresets();
    switchButton->setFixedSize(kSliderThickness, kSliderThickness);
    switchButton->setIconSize(switchButton->size());
    // Without this the hidden button would give up its room, and the saved colours would move
    // sideways.
    QSizePolicy keepsItsRoom = switchButton->sizePolicy();
    keepsItsRoom.setRetainSizeWhenHidden(true);
    switchButton->setSizePolicy(keepsItsRoom);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(10);
    column->addLayout(NewPresetRow(fixedPresets, colorDisplay));
    column->addWidget(circleWnd, 1);
    column->addWidget(paletteWnd, 1);
    column->addWidget(whiteWnd, 1);
    column->addLayout(NewPresetRow(userPresets, switchButton));
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);

    for (CColorPanel *panel : {circleWnd, paletteWnd}) {
        connect(panel, &CColorPanel::colorChanged, this, [this] { Report(true); });
        connect(panel, &CColorPanel::switchDisplay, this, [this, panel] {
            SetMode(panel == circleWnd ? CAppSettings::ColorPalette : CAppSettings::ColorCircle);
        });
    }
    connect(whiteWnd->whitePalette, &CColorArea::picked, this, [this] { Report(true); });
    connect(switchButton, &QPushButton::pressed, this, [this] {
        // Leaving the whites leads back to whichever of wheel and field was chosen last.
        SetMode(mode == CAppSettings::WhitePalette ? GetOptions()->colorPicker.lastColorMode
                                                   : CAppSettings::WhitePalette);
    });
    connect(userPresets, &CColorPresetBar::saveRequested, this, &CColorWnd::SavePresetColor);
    SetOptions(channels);
    Report(false);
}

CColorPresetBar *CColorWnd::NewPresetBar(bool canSave) {
    auto *bar = new CColorPresetBar(kPresets, kPresetColumns, kCellLook, canSave, false, this);
    bar->setObjectName(canSave ? "saved colors" : "fixed colors");
    connect(bar, &CColorPresetBar::colorPicked, this, [this, bar, canSave](int cell) {
        const Rgbw shown = bar->Colors()[cell];
        // The bar holds no hot white or ultraviolet, so for a saved cell they come from `saved`,
        // which lives as long as this window. A fixed colour sets both to 0.
        const OLColor rest = canSave ? saved[size_t(cell)] : OLColor();
        SetFullColor({shown.red, shown.green, shown.blue, shown.white, rest.hotWhite, rest.uv}, true);
    });
    return bar;
}

void CColorWnd::ShowPresets() {
    for (int cell = 0; cell < kPresets; ++cell) {
        userPresets->SetColor(cell, Unpack(GetOptions()->colorPresets[size_t(cell)]));
    }
}

void CColorWnd::SavePresetColor(int cell) {
    const OLColor levels = saved[size_t(cell)] = GetFullColor();
    // The 32 bits of the settings have room for four levels; hot white and ultraviolet stay only
    // in `saved`.
    GetOptions()->colorPresets[size_t(cell)] = Pack(levels);
    ShowPresets();
}

void CColorWnd::SetOptions(const ColorChannels &newChannels) {
    channels = newChannels;
    mode = GetOptions()->GetColorPickerMode(channels.rgb, channels.white, channels.hotWhite);
    // Only with all three are there both colours and a field of two whites to switch between.
    switchButton->setVisible(channels.rgb && channels.white && channels.hotWhite);
    fixedPresets->SetShowWhite(channels.white);
    userPresets->SetShowWhite(channels.white);
    UpdateDisplay();
}

void CColorWnd::SetMode(int newMode) {
    auto &stored = GetOptions()->colorPicker;
    stored.lastMode = mode = newMode;
    if (mode != CAppSettings::WhitePalette) {
        // The switch button's way back from the whites, which therefore must not overwrite it.
        stored.lastColorMode = mode;
    }
    UpdateDisplay();
}

void CColorWnd::UpdateDisplay() {
    // Any mode other than these two shows the wheel.
    QWidget *shown = mode == CAppSettings::WhitePalette   ? static_cast<QWidget *>(whiteWnd)
                     : mode == CAppSettings::ColorPalette ? paletteWnd
                                                          : circleWnd;
    // Two at once would stretch the window.
    circleWnd->hide();
    paletteWnd->hide();
    whiteWnd->hide();
    shown->show();
}

void CColorWnd::SetColor(const QColor &newColor, bool notify) {
    // Set anew, black and greys would forget the hue on which they were picked.
    if (newColor.rgb() != color.Color().rgb()) {
        color.SetRgb({newColor.red(), newColor.green(), newColor.blue()});
    }
    // Also when red, green and blue are unchanged, because SetFullColor may have set another level
    // just before.
    Report(notify);
}

OLColor CColorWnd::GetFullColor() const {
    // Hides a stored level without clearing it. A slider of OLColorPicker that writes this result
    // back through SetFullColor does clear the levels that aren't edited.
    const auto edited = [](bool on, quint8 level) { return on ? level : quint8(0); };
    const CWhitePalette &whites = *whiteWnd->whitePalette;
    return {quint8(color.Rgb().first),
            quint8(color.Rgb().second),
            quint8(color.Rgb().third),
            edited(channels.white, whites.white),
            edited(channels.hotWhite, whites.hotWhite),
            edited(channels.uv, uv)};
}

void CColorWnd::SetFullColor(const OLColor &levels, bool notify) {
    // Set before SetColor, whose report makes listeners read GetFullColor.
    whiteWnd->whitePalette->white = levels.white;
    whiteWnd->whitePalette->hotWhite = levels.hotWhite;
    uv = levels.uv;
    SetColor(QColor(levels.red, levels.green, levels.blue), notify);
}

void CColorWnd::SetSuggestedColor(const QColor &suggested) {
    fixedPresets->SetColor(kSuggestedCell, RgbwOf(suggested.rgb()));
}

void CColorWnd::Report(bool notify) {
    // Hidden panels are updated too, so UpdateDisplay can show any of them without further work.
    colorDisplay->SetColor(GetColor());
    circleWnd->ShowColor();
    paletteWnd->ShowColor();
    whiteWnd->update();
    emit colorChanged(notify);
}
