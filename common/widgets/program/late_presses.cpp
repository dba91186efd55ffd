/*
 * Swallows clicks, key presses and requests to close that reach a window when it is no longer
 * visible. It listens to the whole application but looks at QWindow objects alone, so that no
 * widget has had the event yet. A dropped press is remembered by its button until the release.
 */
#include "common/widgets/program/late_presses.h"

#include <QMouseEvent>
#include <QWindow>

CLatePresses::CLatePresses(QObject *application) : QObject(application) {
    application->installEventFilter(this);
}

bool CLatePresses::eventFilter(QObject *watched, QEvent *event) {
    if (!watched->isWindowType()) {
        return false;
    }
    const bool isLate = !static_cast<const QWindow *>(watched)->isVisible();
    switch (event->type()) {
        case QEvent::ShortcutOverride:
        case QEvent::KeyPress:
        case QEvent::Close:
            // Letters go through the list that completes them, which closes and opens as they come.
            if (!isLate || static_cast<const QWindow *>(watched)->type() == Qt::Popup) {
                return false;
            }
            event->accept();  // or a shortcut would take it
            return true;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
            dropped.setFlag(static_cast<const QMouseEvent *>(event)->button(), isLate);
            return isLate;
        case QEvent::MouseButtonRelease: {
            const Qt::MouseButton button = static_cast<const QMouseEvent *>(event)->button();
            // The press decides, not the window, which may have been shown or hidden since: nobody
            // gets a release without its press, or waits for one in vain.
            const bool isDropped = dropped.testFlag(button);
            dropped.setFlag(button, false);
            return isDropped;
        }
        default:
            return false;
    }
}
