#include "common/widgets/move_pointer.h"

#include <QCursor>
#include <QGuiApplication>

bool MovePointer(const QPoint &place) {
    if (QGuiApplication::platformName().startsWith(QStringLiteral("wayland"))) {
        return false;
    }
    // A Wayland session moves the pointer of an X11 program only while it is hidden.
    QGuiApplication::setOverrideCursor(Qt::BlankCursor);
    QCursor::setPos(place);
    QGuiApplication::restoreOverrideCursor();
    return true;
}
