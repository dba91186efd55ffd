/*
 * A popup window that opens at a given rectangle and reports when it is gone.
 */
#include "common/widgets/bars/grab_popup.h"

#include <QHideEvent>

#include "common/widgets/program/floating_keys.h"

CGrabPopup::CGrabPopup(QWidget *parent) : QDialog(parent, Qt::Popup | Qt::FramelessWindowHint) {
    setAttribute(Qt::WA_NoMouseReplay);
    PassKeysToParent(*this);
}

void CGrabPopup::ShowAt(const QRect &place) {
    setGeometry(place);
    show();
}

void CGrabPopup::hideEvent(QHideEvent *event) {
    QDialog::hideEvent(event);
    // Spontaneous events come from the window system, as when a window is minimized; the popup
    // then still counts as open.
    if (!event->spontaneous()) {
        emit closed();
    }
}
