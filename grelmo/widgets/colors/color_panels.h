#pragma once

#include "grelmo/widgets/colors/color_areas.h"

class CColorDisplay;
class CColorSlider;
class CVSliderCtrl;

// The three displays of a colour window.

/// An area beside a slider for the third part of its owner's colour.
class CColorPanel : public QWidget {
    Q_OBJECT

public:
    /// After the colour has changed.
    virtual void ShowColor() = 0;

signals:
    /// By the user.
    void colorChanged();
    void switchDisplay();

protected:
    CColorPanel(CHueWheel &color, QWidget *parent) : QWidget(parent), color(color) {}

    void LayOut(CColorArea *area, int areaMargin, QWidget *slider);
    void SetHsvPart(int ColorTriple::*part, int value);

    CHueWheel &color;
};

class CColorCircleWnd : public CColorPanel {
public:
    CColorCircleWnd(CHueWheel &color, QWidget *parent);
    void ShowColor() override;

private:
    CVSliderCtrl *intensity;
};

class CColorPaletteWnd : public CColorPanel {
public:
    CColorPaletteWnd(CHueWheel &color, QWidget *parent);
    void ShowColor() override;

private:
    CColorSlider *hue;
};

/// The field of the two whites, between swatches that choose the colours in which they are shown.
class CWhitePaletteWnd : public QWidget {
public:
    explicit CWhitePaletteWnd(QWidget *parent);

    CWhitePalette *const whitePalette;

private:
    CColorDisplay *NewSwatch(QColor CWhitePalette::*shown);
};
