/*
 * A slider between two arrow buttons, painted from the theme's pictures. A press is sorted in
 * order: with Alt it only emits editTrigger, on an arrow it makes one step, and elsewhere it
 * starts a drag. Steps and drags go through SetAndReport, which limits the value and emits
 * sliderMoved; SetRange and SetValue stay silent. The release clears the pressed and dragging
 * flags together.
 */
#include "common/widgets/sliders/step_slider.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/icon_sheet.h"
#include "common/widgets/move_pointer.h"
#include "common/widgets/program/steady_clicks.h"
#include "common/widgets/sliders/slider_math.h"
#include "common/widgets/theme.h"

namespace {

constexpr int kArrowSize = 32;
constexpr int kGrooveTop = 6;
constexpr QSize kGrooveEnd(16, 20);
constexpr int kGrooveEndInTrack = 8;  // the groove's ends reach this far beyond the handle's way

}  // namespace

CHSlider::CHSlider(int arrowStep, QWidget *parent) : QWidget(parent), arrowStep(arrowStep) {
    FollowHand(*this);
    setMinimumWidth(136);
    setFixedHeight(kArrowSize);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
}

void CHSlider::SetRange(int newMinimum, int newMaximum) {
    // The value is not fitted to the new range until it is next set; ValueToPixel keeps the handle
    // on the track meanwhile.
    minimum = newMinimum;
    maximum = newMaximum;
    update();
}

void CHSlider::SetValue(int newValue) {
    if (dragging) {
        // A value set during a drag is dropped, not kept for later, so the handle isn't pulled
        // away from the user.
        return;
    }
    value = qMax(minimum, qMin(newValue, maximum));
    update();
}

void CHSlider::SetShowRange(bool show) {
    showRange = show;
    update();
}

int CHSlider::HandlePos() const {
    return ValueToPixel(value, minimum, maximum, TrackLeft(), TrackRight());
}

void CHSlider::SetAndReport(int newValue) {
    value = qMax(minimum, qMin(newValue, maximum));
    update();
    // Sent even when the limit left the value as it was, as with an arrow pressed at the end of
    // the range.
    emit sliderMoved(value);
}

void CHSlider::mousePressEvent(QMouseEvent *event) {
    if (event->modifiers() & Qt::AltModifier) {
        emit editTrigger();
        return;
    }
    const int x = event->pos().x();
    leftPressed = x < kArrowSize;
    // At a width of 200, the arrows take the pixels 0 to 31 and 168 to 199.
    rightPressed = x >= width() - kArrowSize;
    if (leftPressed || rightPressed) {
        SetAndReport(value + (leftPressed ? -arrowStep : arrowStep));
        return;
    }
    // A press beside the handle doesn't change the value. The pointer is moved onto the handle,
    // or, where that fails, its distance is kept: pressed at 120 with the handle at 100, the grip
    // is 20, and a move to 130 brings the handle to about 110.
    grip = MovePointer(mapToGlobal(QPoint(HandlePos(), event->pos().y()))) ? 0 : x - HandlePos();
    dragging = true;
}

void CHSlider::mouseMoveEvent(QMouseEvent *event) {
    if (dragging) {
        // Beyond the track this gives the minimum or maximum, so the pointer may leave the widget
        // during a drag.
        SetAndReport(PixelToValue(event->pos().x() - grip, minimum, maximum, TrackLeft(), TrackRight()));
    }
}

void CHSlider::mouseReleaseEvent(QMouseEvent *) {
    dragging = leftPressed = rightPressed = false;
    update();
}

void CHSlider::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    const CTheme &theme = Theme();
    painter.drawPixmap(0, 0, theme.Picture(leftPressed ? Pic::StepLeftHeld : Pic::StepLeft, kArrowSize));
    painter.drawPixmap(width() - kArrowSize, 0,
                       theme.Picture(rightPressed ? Pic::StepRightHeld : Pic::StepRight, kArrowSize));

    const int left = TrackLeft() - kGrooveEndInTrack;
    const int right = TrackRight() + kGrooveEndInTrack;
    if (showRange) {
        painter.setPen(theme.Color(Col::Text));
        painter.setFont(QFont(QStringLiteral("Arial"), 8));
        // The numbers are centred in the gaps between each arrow and the groove.
        painter.drawText(QRect(kArrowSize, 0, left - kArrowSize, height()), Qt::AlignCenter, QString::number(minimum));
        painter.drawText(QRect(right, 0, width() - kArrowSize - right, height()), Qt::AlignCenter,
                         QString::number(maximum));
    }
    const QRect groove(left, kGrooveTop, right - left, kGrooveEnd.height());
    const QRect leftEnd(groove.topLeft(), kGrooveEnd);
    // QRect's right() is the last pixel inside, hence the + 1: a groove from 40 to 139 has its
    // right end at 124 to 139.
    const QRect rightEnd(QPoint(groove.right() - kGrooveEnd.width() + 1, kGrooveTop), kGrooveEnd);
    painter.drawPixmap(leftEnd, theme.Picture(Pic::GrooveLeft));
    painter.drawPixmap(rightEnd, theme.Picture(Pic::GrooveRight));
    // The middle picture is stretched over what the two ends leave, so they keep their shape at
    // any width.
    painter.drawPixmap(groove.adjusted(kGrooveEnd.width(), 0, -kGrooveEnd.width(), 0),
                       theme.Picture(Pic::GrooveMiddle));

    const QPixmap handle = theme.Picture(Pic::GrooveHandle);
    painter.drawPixmap(HandlePos() - DrawnSize(handle).width() / 2, kGrooveTop, handle);
}
