/*
 * Draws an effect's preview in a square widget of fixed size and turns mouse input into signals.
 * Render fills the picture that paintEvent later paints. A press chooses a drag mode, which mouse
 * moves follow until a release ends it. Zoom and position are only reported here, so whoever
 * listens has to apply them.
 */
#include "grelmo/windows/effects/drawn/effect_view.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/move_pointer.h"
#include "common/widgets/program/steady_clicks.h"
#include "grelmo/effects/gl/3d_view_effect.h"

namespace {

constexpr int kSide = 300;
constexpr float kPixelsPerZoom = 10;
constexpr float kWheelPerZoom = 100;

}  // namespace

CEffectView::CEffectView(C3DViewEffect &effect, QWidget *parent) : QWidget(parent), effect(effect) {
    FollowHand(*this);
    setFixedSize(kSide, kSide);
    setFocusPolicy(Qt::ClickFocus);
    setAttribute(Qt::WA_OpaquePaintEvent);
}

void CEffectView::Render() {
    if (isVisible() && effect.RenderPreview(size() * devicePixelRatioF(), picture)) {
        update();
    }
}

void CEffectView::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    painter.drawImage(rect(), picture);
}

void CEffectView::mousePressEvent(QMouseEvent *event) {
    pressPoint = event->pos();
    lastY = event->y();
    drag = event->button() == Qt::RightButton ? Drag::Zoom : Drag::Position;
    setCursor(drag == Drag::Zoom ? Qt::BlankCursor : Qt::ArrowCursor);
    if (drag == Drag::Position) {
        emit posChanged(pressPoint);
    }
}

void CEffectView::mouseMoveEvent(QMouseEvent *event) {
    if (drag == Drag::Zoom) {
        // The exchange stores the new y and returns the last one, so each move reports just its
        // own step: 100 to 120 gives 2.
        emit zoomChanged(float(event->y() - std::exchange(lastY, event->y())) / kPixelsPerZoom);
    } else if (drag == Drag::Position) {
        emit posChanged(event->pos());
    }
}

void CEffectView::mouseReleaseEvent(QMouseEvent *) {
    if (std::exchange(drag, Drag::None) == Drag::Zoom) {
        // The pointer was hidden while zooming, so it reappears where the drag began.
        MovePointer(mapToGlobal(pressPoint));
        unsetCursor();
    }
}

void CEffectView::wheelEvent(QWheelEvent *event) {
    emit zoomChanged(-float(event->angleDelta().y()) / kWheelPerZoom);
}
