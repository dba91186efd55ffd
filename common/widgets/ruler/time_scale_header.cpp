/*
 * Draws the box around the zoom slider and passes its moves on as zoomChanged; SetZoom goes the
 * other way, from the program to the slider.
 */
#include "common/widgets/ruler/time_scale_header.h"

#include <QPainter>
#include <QVBoxLayout>

#include "common/widgets/frame.h"
#include "common/widgets/sliders/step_slider.h"
#include "common/widgets/theme.h"

CTimeScaleHeader::CTimeScaleHeader(int arrowStep, QWidget *parent)
    : QWidget(parent), slider(new CHSlider(arrowStep, this)) {
    // As high as CTimeScaleCtrl, whose kHeight is 61 too.
    setFixedSize(200, 61);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(2, 2, 2, 2);
    layout->addWidget(slider);
    // Set before connecting, so the start value can't send zoomChanged.
    slider->SetValue(0);
    connect(slider, &CHSlider::sliderMoved, this, &CTimeScaleHeader::zoomChanged);
}

void CTimeScaleHeader::SetZoom(int percent) {
    slider->SetValue(percent);
}

void CTimeScaleHeader::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawBox(painter, rect(), Theme().Color(Col::RulerBack), Theme().Color(Col::RulerLines));
}
