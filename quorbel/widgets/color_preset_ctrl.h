#pragma once

#include <QWidget>
#include <array>

#include "common/base/color_math.h"

class CColorWheelCtrl;
class CSliderCtrl;
class QCheckBox;
class QPushButton;
struct SpColor;

/// Picks the live colour on a wheel or with a slider for each of red, green, blue and white, and switches it. Picking
/// one switches it on.
class CColorPresetCtrl : public QWidget {
    Q_OBJECT

public:
    /// The small one has a smaller wheel.
    explicit CColorPresetCtrl(bool isSmall, QWidget *parent = nullptr);

    // These report nothing.
    void SetState(const SpColor &color);
    void SetColorOn(bool on);

signals:
    void colorChanged(const Rgbw &color, bool on);

private:
    void SetWChannel(bool on);
    void ShowLevels(const Rgbw &color);
    void OnSliderMoved(int component, int value);
    void Switch();
    void Report(bool on);

    const int *const widths;
    CColorWheelCtrl *circle;
    QPushButton *onOffButton;
    std::array<CSliderCtrl *, 4> sliders{};
    QCheckBox *autoWhiteCheck;
    bool wChannel = false, colorOn = false;
};
