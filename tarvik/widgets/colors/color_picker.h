#pragma once

#include <QWidget>
#include <array>

#include "common/base/color_math.h"

class CColorPresetBar;
class CColorWheelCtrl;
class CSliderCtrl;

/// Edits a colour with sliders, a wheel, fixed colours and those that the user saved.
class CColorPicker : public QWidget {
    Q_OBJECT

public:
    /// With dragEnabled, colours can be dragged to the presets.
    CColorPicker(bool dragEnabled, bool whiteEnabled, QWidget *parent = nullptr);

    Rgbw Color() const;
    /// Quiet: without colorChanged.
    void SetColor(const Rgbw &color, bool quiet);

signals:
    /// White is 0 for a picker without it.
    void colorChanged(const Rgbw &color);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    CSliderCtrl *MakeSlider(int component);
    CColorPresetBar *MakeBar(bool canSave, const QString &dragFormat);
    void OnSliderChanged(int component, int value);
    void OnWheelChanged(const Rgbw &color, bool quiet);

    const bool whiteEnabled;
    std::array<CSliderCtrl *, 4> sliders{};  // red, green, blue and, if enabled, white
    CColorWheelCtrl *wheel;
};
