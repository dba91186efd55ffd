#pragma once

#include <QMenu>

// A menu that a press opens. Nothing waits for it, so its owner may go while it is open.

/// Deletes itself when it closes.
inline QMenu *NewPopupMenu(QWidget *owner) {
    auto *menu = new QMenu(owner);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    return menu;
}

/// A little off the point on the screen, so that letting go of the button chooses nothing.
inline void PopUpBeside(QMenu &menu, const QPoint &point) {
    menu.popup(point + QPoint(5, 5));
}
