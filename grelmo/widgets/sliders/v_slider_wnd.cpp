/*
 * Puts a vertical slider into a popup and passes its moves on as the popup's own signal.
 */
#include "grelmo/widgets/sliders/v_slider_wnd.h"

#include <QBoxLayout>

#include "grelmo/widgets/sliders/round_slider.h"

CVSliderWnd::CVSliderWnd(QWidget *parent) : CGrabPopup(parent), slider(new CVerticalSlider(this)) {
    setPalette(CSkinManager::Color(SkinColor::Dialog));
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(2, 4, 2, 2);
    layout->addWidget(slider);
    connect(slider, &CVerticalSlider::sliderMoved, this, &CVSliderWnd::sliderMoved);
}

void CVSliderWnd::ShowAt(const QPoint &globalPos, const QSize &size, int value) {
    // Set before the popup opens, and with false, as this is not a move by the user.
    slider->SetValue(value, false);
    CGrabPopup::ShowAt({globalPos, size});
}
