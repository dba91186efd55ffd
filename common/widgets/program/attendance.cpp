/*
 * Holds a flag that goes false once the filter listens, and true again at the first key, click or
 * turn of the wheel.
 */
#include "common/widgets/program/attendance.h"

#include <QEvent>

namespace {

bool isAnybodyThere = true;

}  // namespace

CAttendance::CAttendance(QObject *application) : QObject(application) {
    isAnybodyThere = false;
    application->installEventFilter(this);
}

bool CAttendance::IsAnybodyThere() {
    return isAnybodyThere;
}

bool CAttendance::eventFilter(QObject *, QEvent *event) {
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::MouseButtonPress ||
        event->type() == QEvent::Wheel) {
        isAnybodyThere = true;
        // Not deleted at once, since this still runs in its own method.
        deleteLater();
    }
    return false;
}
