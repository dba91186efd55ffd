#pragma once

#include <QMouseEvent>
#include <QTest>

/// Press, move and release, sent to the widget itself: the pointer of the screen stays where it is.
inline void Drag(QWidget *widget, const QPoint &from, const QPoint &to, Qt::KeyboardModifiers keys = {}) {
    QTest::mousePress(widget, Qt::LeftButton, keys, from);
    QMouseEvent move(QEvent::MouseMove, to, widget->mapToGlobal(to), Qt::NoButton, Qt::LeftButton, keys);
    QCoreApplication::sendEvent(widget, &move);
    QTest::mouseRelease(widget, Qt::LeftButton, keys, to);
}
