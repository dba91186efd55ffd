/*
 * Stacks a slider above an optional icon and passes its sliderMoved on as valueChanged. The layout
 * only keeps the room free; paintEvent draws the icon into it.
 */
#include "tarvik/widgets/sliders/pro_slider_ctrl.h"

#include <QBoxLayout>
#include <QPainter>

#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/pro_slider.h"

CProSliderCtrl::CProSliderCtrl(const QString &caption, SkinPicture icon, QWidget *parent)
    : QWidget(parent), icon(icon), slider(new CProSlider(caption, false, this)) {
    setFixedWidth(34);
    setMinimumHeight(112);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    layout->addWidget(slider);
    if (icon) {
        // Room for the icon's 32 pixels, the one left free below it and 7 between it and the
        // slider. paintEvent counts from the bottom edge, so both numbers belong together.
        layout->addSpacing(40);
    }
    connect(slider, &CPrecisionSlider::sliderMoved, this, &CProSliderCtrl::valueChanged);
}

void CProSliderCtrl::paintEvent(QPaintEvent *) {
    if (icon) {
        QPainter(this).drawPixmap((width() - 32) / 2, height() - 33, CSkinManager::Picture(icon));
    }
}
