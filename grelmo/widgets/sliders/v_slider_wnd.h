#pragma once

#include "common/widgets/bars/grab_popup.h"

class CVerticalSlider;

/// A slider from 0 to 100 that pops up beside a tool button, until the user clicks elsewhere.
class CVSliderWnd : public CGrabPopup {
    Q_OBJECT

public:
    explicit CVSliderWnd(QWidget *parent);
    void ShowAt(const QPoint &globalPos, const QSize &size, int value);

signals:
    void sliderMoved(int value);

private:
    CVerticalSlider *slider;
};
