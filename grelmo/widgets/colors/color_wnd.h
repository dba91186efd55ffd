#pragma once

#include <QWidget>

#include "common/widgets/colors/hue_wheel.h"

class CColorDisplay;
class CColorPanel;
class CColorPresetBar;
class CWhitePaletteWnd;
class QPushButton;

/// The levels of all colour channels that a fixture can have.
struct OLColor {
    quint8 red = 0, green = 0, blue = 0, white = 0, hotWhite = 0, uv = 0;
};

/// Which of them are edited.
struct ColorChannels {
    bool rgb = true, white = false, hotWhite = false, uv = false;
};

/// Picks a colour on a wheel, a field or the field of whites, or from ten fixed and ten saved colours. The next one
/// opens with the display that was chosen last.
class CColorWnd : public QWidget {
    Q_OBJECT

public:
    explicit CColorWnd(const ColorChannels &channels, QWidget *parent = nullptr);

    void SetOptions(const ColorChannels &newChannels);
    const ColorChannels &Options() const { return channels; }

    QColor GetColor() const { return color.Color(); }
    void SetColor(const QColor &newColor, bool notify = false);
    /// Whites and ultraviolet are 0 unless they are edited.
    OLColor GetFullColor() const;
    void SetFullColor(const OLColor &levels, bool notify = false);
    /// Takes the place of one of the fixed colours.
    void SetSuggestedColor(const QColor &suggested);

signals:
    /// After every change. Without `notify` it came from the owner, and is only to be shown.
    void colorChanged(bool notify);

private:
    CColorPresetBar *NewPresetBar(bool canSave);
    void ShowPresets();
    void SavePresetColor(int cell);
    void SetMode(int newMode);
    void UpdateDisplay();
    void Report(bool notify);

    ColorChannels channels;
    int mode = 0;  // a CAppSettings::ColorPickerMode
    CHueWheel color;
    quint8 uv = 0;
    std::array<OLColor, 10> saved;

    CColorPresetBar *fixedPresets, *userPresets;
    CColorDisplay *colorDisplay;
    QPushButton *switchButton;
    CColorPanel *circleWnd, *paletteWnd;
    CWhitePaletteWnd *whiteWnd;
};
