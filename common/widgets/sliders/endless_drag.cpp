#include "common/widgets/sliders/endless_drag.h"

#include <QCursor>
#include <utility>

#include "common/widgets/move_pointer.h"

namespace {

/// How many events may still be on their way when the pointer jumps.
constexpr int kOldEvents = 8;

/// How far the pointer jumps from an end of 0 .. size - 1: it comes in again just inside the other one.
int JumpLength(int position, int size, bool holdAtStart, bool holdAtEnd) {
    if (position <= 0 && !holdAtStart) {
        return size - 2;
    }
    if (position >= size - 1 && !holdAtEnd) {
        return 2 - size;
    }
    return 0;
}

}  // namespace

void CEndlessDrag::Begin(QWidget *dragged, const QPoint &press, const QPoint &start) {
    widget = dragged;
    anchor = start;
    reference = lastMouse = press;
    oldEventsLeft = 0;
    hasArrived = false;
    canJump = true;
    widget->setCursor(Qt::BlankCursor);
}

std::optional<QPointF> CEndlessDrag::Move(const QPoint &mouse, double factor, bool wrap, Qt::Edges atLimit) {
    if (!widget || IsFromBeforeJump(mouse)) {
        return {};
    }
    QPoint position = lastMouse = mouse;
    if (wrap && canJump) {
        Wrap(position, atLimit);
    }
    return QPointF(anchor) + factor * QPointF(position - reference);
}

void CEndlessDrag::Wrap(QPoint &mouse, Qt::Edges atLimit) {
    const int width = widget->width(), height = widget->height();
    QPoint jump;
    if (axes & Qt::Horizontal) {
        jump.setX(JumpLength(mouse.x(), width, atLimit & Qt::LeftEdge, atLimit & Qt::RightEdge));
    }
    if (axes & Qt::Vertical) {
        jump.setY(JumpLength(mouse.y(), height, atLimit & Qt::TopEdge, atLimit & Qt::BottomEdge));
    }
    QPoint target = mouse + jump;
    target.setX(axes & Qt::Horizontal ? qBound(0, target.x(), width - 1) : width / 2);
    target.setY(axes & Qt::Vertical ? qBound(0, target.y(), height - 1) : height / 2);
    const bool isOut =
        (axes & Qt::Horizontal && target.x() != mouse.x()) || (axes & Qt::Vertical && target.y() != mouse.y());
    // Not by the window's place, which some Wayland sessions tell wrongly.
    if (!isOut || !MovePointer(QCursor::pos() + target - mouse)) {
        return;
    }
    if (!jump.isNull()) {
        jumpFrom = target - jump;
        jumpTo = target;
        oldEventsLeft = kOldEvents;
        hasArrived = false;
        reference += jump;
    }
    mouse = target;
}

bool CEndlessDrag::IsFromBeforeJump(const QPoint &mouse) {
    const int towardsOldPlace = (mouse - jumpTo).manhattanLength() - (mouse - jumpFrom).manhattanLength();
    if (std::exchange(hasArrived, false)) {
        if (2 * towardsOldPlace > (jumpTo - jumpFrom).manhattanLength()) {
            TakeJumpBack();  // no mouse is back at once
        }
        return false;
    }
    if (oldEventsLeft == 0) {
        return false;
    }
    hasArrived = towardsOldPlace <= 0;
    oldEventsLeft = hasArrived ? 0 : oldEventsLeft - 1;
    if (!hasArrived && oldEventsLeft == 0) {
        TakeJumpBack();
        return false;
    }
    return !hasArrived;
}

/// A finger stays where it is, and some screens never move the pointer: there the drag goes on without jumps.
void CEndlessDrag::TakeJumpBack() {
    reference -= jumpTo - jumpFrom;
    canJump = false;
}

void CEndlessDrag::Rebase(const QPoint &handle) {
    anchor = handle;
    reference = MovePointer(widget->mapToGlobal(handle)) ? handle : lastMouse;
    oldEventsLeft = 0;
}

void CEndlessDrag::End(const QPoint &handle) {
    if (!widget) {
        return;
    }
    MovePointer(widget->mapToGlobal(handle));
    widget->setCursor(Qt::ArrowCursor);
    widget = nullptr;
}
