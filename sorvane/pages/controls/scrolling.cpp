#include "sorvane/pages/controls/scrolling.h"

#include <QMouseEvent>
#include <QScrollBar>

#include "sorvane/pages/controls/look.h"

namespace sorvane {

void CScrollChild::CancelTap() {
    isTap = false;
    OnPressEnded();
}

void CScrollChild::mousePressEvent(QMouseEvent *event) {
    isTap = event->button() != Qt::RightButton;
    pressedAt = event->pos();
    firstY = lastY = event->globalY();
}

void CScrollChild::mouseMoveEvent(QMouseEvent *event) {
    if (height() <= parentWidget()->height()) {
        return;  // nothing to scroll, so a finger that slips still taps
    }
    const int y = event->globalY();
    if (std::abs(y - firstY) > OfHeight(0.02)) {
        CancelTap();
    }
    emit scrolled(std::exchange(lastY, y) - y);
}

void CScrollChild::mouseReleaseEvent(QMouseEvent *event) {
    const bool wasTap = isTap;
    CancelTap();
    if (wasTap) {
        OnTap(pressedAt, event->pos());
    }
}

CScrollParent::CScrollParent(CScrollChild *child, QWidget *parent) : QScrollArea(parent) {
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::NoFocus);
    setWidgetResizable(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setWidget(child);
    child->setAutoFillBackground(false);  // an opaque list would be moved with its background
    connect(child, &CScrollChild::scrolled, this,
            [this](int pixels) { verticalScrollBar()->setValue(verticalScrollBar()->value() + pixels); });
}

void CScrollParent::ScrollToTop() {
    verticalScrollBar()->setValue(0);
}

}  // namespace sorvane
