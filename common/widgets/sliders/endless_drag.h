#pragma once

#include <QPoint>
#include <QPointF>
#include <QWidget>
#include <optional>

/// A drag with a hidden pointer that moves something more slowly than the mouse. Where the drag would end at the edge
/// of the widget, the pointer comes in again at the other side; where no program may move it, it just goes on.
class CEndlessDrag {
public:
    /// The pointer is kept in the middle of an axis that isn't dragged.
    explicit CEndlessDrag(Qt::Orientations axes) : axes(axes) {}

    /// What is dragged stands at the anchor.
    void Begin(QWidget *dragged, const QPoint &press, const QPoint &anchor);

    /// Where it stands now that the mouse is at a point of the widget. Nothing for events from before a jump of the
    /// pointer. atLimit names the edges at which the pointer has to stay since nothing can move further that way.
    std::optional<QPointF> Move(const QPoint &mouse, double factor, bool wrap, Qt::Edges atLimit);

    /// Puts the pointer on the handle and measures from there, as when the factor changes.
    void Rebase(const QPoint &handle);

    /// The pointer appears on the handle.
    void End(const QPoint &handle);

private:
    void Wrap(QPoint &mouse, Qt::Edges atLimit);
    bool IsFromBeforeJump(const QPoint &mouse);
    void TakeJumpBack();

    Qt::Orientations axes;
    QWidget *widget = nullptr;
    QPoint anchor;
    QPoint reference;  // the mouse position that belongs to the anchor
    QPoint lastMouse;
    QPoint jumpFrom, jumpTo;
    int oldEventsLeft = 0;
    bool hasArrived = false;  // the last event was the first one after a jump
    bool canJump = true;
};
