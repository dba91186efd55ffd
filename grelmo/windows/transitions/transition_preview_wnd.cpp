/*
 * Plays its own copy of a transition between two plain pictures: a timer advances the copy and
 * asks for a repaint, and paintEvent renders the frame that is due.
 */
#include "grelmo/windows/transitions/transition_preview_wnd.h"

#include <QPainter>

namespace {

constexpr QSize kSize(160, 160);
constexpr int kFrameMs = 25;

QImage PlainImage(const QColor &color) {
    QImage image(kSize, QImage::Format_ARGB32_Premultiplied);
    image.fill(color);
    return image;
}

}  // namespace

CTransitionPreviewWnd::CTransitionPreviewWnd(const TransitionRun &source, QWidget *parent)
    : QWidget(parent), from(PlainImage({200, 200, 200})), to(PlainImage({85, 110, 255})) {
    transition.CopyParameters(source);
    transition.SetTiming(0, source.duration, false);
    setFixedSize(kSize);
    clock.start();
    startTimer(kFrameMs);
}

void CTransitionPreviewWnd::timerEvent(QTimerEvent *) {
    // restart returns the milliseconds since the last call, so a timer event that comes after 40
    // ms advances by 40 and the speed stays right.
    transition.Advance(int(clock.restart()), false);
    update();
}

void CTransitionPreviewWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    painter.drawImage(0, 0, frames.Render(transition, from, to, false));
}
