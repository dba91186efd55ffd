/*
 * Replaces QSlider's mouse handling, so that press, move and release all set the position straight
 * from the pointer.
 */
#include "common/widgets/sliders/jump_slider.h"

#include <QMouseEvent>
#include <QStyle>
#include <QStyleOptionSlider>

void CVNSlider::PutUnderPointer(QMouseEvent *event) {
    QStyleOptionSlider option;
    initStyleOption(&option);
    const QRect groove = style()->subControlRect(QStyle::CC_Slider, &option, QStyle::SC_SliderGroove, this);
    const QRect handle = style()->subControlRect(QStyle::CC_Slider, &option, QStyle::SC_SliderHandle, this);
    const bool horizontal = orientation() == Qt::Horizontal;
    const int first = horizontal ? groove.left() : groove.top();
    // The handle's left or top edge travels less than the groove: with a groove from 0 to 99 and a
    // handle of 10, it ends at 90. Positions beyond either end give the minimum or maximum.
    const int last = horizontal ? groove.right() - handle.width() + 1 : groove.bottom() - handle.height() + 1;
    const int position = horizontal ? event->pos().x() : event->pos().y();
    setSliderPosition(
        QStyle::sliderValueFromPosition(minimum(), maximum(), position - first, last - first, option.upsideDown));
    event->accept();
}

void CVNSlider::mousePressEvent(QMouseEvent *event) {
    PutUnderPointer(event);
    // Set after the first jump, so that jump changes the value without a sliderMoved; later moves
    // send one.
    setSliderDown(true);
}

void CVNSlider::mouseMoveEvent(QMouseEvent *event) {
    PutUnderPointer(event);
}

void CVNSlider::mouseReleaseEvent(QMouseEvent *event) {
    PutUnderPointer(event);
    setSliderDown(false);
}
