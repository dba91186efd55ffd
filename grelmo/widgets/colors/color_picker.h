#pragma once

#include "grelmo/widgets/colors/color_wnd.h"

class CVSliderCtrl;

/// A colour window beside a slider for each channel that is edited.
class OLColorPicker : public QWidget {
    Q_OBJECT

public:
    explicit OLColorPicker(const ColorChannels &channels = {true, true}, QWidget *parent = nullptr);

    /// Without any channel: red, green and blue.
    void SetConfig(ColorChannels channels);
    /// Has the colour. What is set there shows on the sliders too.
    CColorWnd &ColorWnd() const { return *colorWnd; }

signals:
    void fullColorChanged(const OLColor &levels);

private:
    void ShowColor(bool notify);

    CColorWnd *colorWnd;
    std::vector<CVSliderCtrl *> sliders;
};

/// The one for red, green and blue.
class CColorPicker : public OLColorPicker {
    Q_OBJECT

public:
    explicit CColorPicker(QWidget *parent = nullptr);

    QColor GetColor() const { return ColorWnd().GetColor(); }
    void SetColor(const QColor &color, bool notify = false) { ColorWnd().SetColor(color, notify); }

signals:
    void colorChanged(const QColor &color);
};
