#pragma once

#include <QMouseEvent>
#include <QTest>

/// A place in what a control paints, as parts of its size: 0.5, 0.5 is its middle.
inline QPoint PlaceIn(const QWidget &widget, double x, double y) {
    return {int(widget.width() * x), int(widget.height() * y)};
}

/// Press, move and release, sent to the widget itself: the pointer of the screen stays where it is.
inline void Drag(QWidget *widget, const QPoint &from, const QPoint &to, Qt::KeyboardModifiers keys = {}) {
    QTest::mousePress(widget, Qt::LeftButton, keys, from);
    QMouseEvent move(QEvent::MouseMove, to, widget->mapToGlobal(to), Qt::NoButton, Qt::LeftButton, keys);
    QCoreApplication::sendEvent(widget, &move);
    QTest::mouseRelease(widget, Qt::LeftButton, keys, to);
}
