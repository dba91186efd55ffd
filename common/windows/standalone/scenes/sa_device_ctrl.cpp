/*
 * Turns drags, drops and context menus on a drawn button panel into edits of the session's scenes.
 * Derived classes supply `ButtonAt`, and its -1 for no button runs through the handlers as a value
 * of its own. A drag is known by its format alone, so a drop acts on the session's current scene.
 * A change of the session repaints the panel.
 */
#include "common/windows/standalone/scenes/sa_device_ctrl.h"

#include <QDropEvent>
#include <QMimeData>

#include "common/base/texts.h"
#include "common/widgets/popup_menu.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/scenes/sa_table_wnd.h"

CSaDeviceCtrl::CSaDeviceCtrl(CSaSession &edited) : session(edited) {
    setAcceptDrops(true);
    session.Follow(this, [this] { update(); });
}

const SaEntry *CSaDeviceCtrl::SceneOn(int button) const {
    const SaEntry *current = session.scenes.Current();
    // Without a current scene, area 0 is searched.
    return button < 0 ? nullptr : session.scenes.OnButton(current ? current->area : 0, button);
}

Rgbw CSaDeviceCtrl::ButtonColor(int position) const {
    const quint32 bytes = session.host.ButtonColors()[size_t(position)];
    return {quint8(bytes), quint8(bytes >> 8), quint8(bytes >> 16), quint8(bytes >> 24)};
}

void CSaDeviceCtrl::SetButtonColor(int position, const Rgbw &color) {
    // `qRgba` puts its third argument in the lowest byte, so red and blue change places here to
    // match what `ButtonColor` reads: red 1, green 2, blue 3 and white 4 are stored as 0x04030201.
    session.host.ButtonColors()[size_t(position)] = qRgba(color.blue, color.green, color.red, color.white);
    emit session.changed();
}

void CSaDeviceCtrl::FillMenu(QMenu &menu, int button) {
    if (const SaEntry *scene = SceneOn(button)) {
        menu.addAction(session.host.Picture(SaPic::Remove), Translate(Text::Remove), this,
                       [this, id = scene->id] { session.scenes.RemoveButton(id); });
    }
    if (offersLists) {
        menu.addAction(Translate(showsLists ? Text::DisplayButtons : Text::DisplayScenesList), this, [this] {
            showsLists = !showsLists;
            update();
        });
    }
}

void CSaDeviceCtrl::contextMenuEvent(QContextMenuEvent *event) {
    QMenu *menu = NewPopupMenu(this);
    FillMenu(*menu, ButtonAt(event->pos()));
    menu->isEmpty() ? menu->deleteLater() : PopUpBeside(*menu, event->globalPos());
}

void CSaDeviceCtrl::SetDropTarget(int button) {
    // Move events come in quick succession, so the panel is repainted only when the button under
    // the pointer changes.
    if (std::exchange(dropTarget, button) != button) {
        update();
    }
}

void CSaDeviceCtrl::DropOn(int button) {
    session.scenes.SetButton(button);
}

void CSaDeviceCtrl::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(event->mimeData()->hasFormat(kSaSceneFormat));
}

void CSaDeviceCtrl::dragMoveEvent(QDragMoveEvent *event) {
    SetDropTarget(ButtonAt(event->pos()));
    event->setAccepted(dropTarget >= 0);
}

void CSaDeviceCtrl::dragLeaveEvent(QDragLeaveEvent *) {
    SetDropTarget(-1);
}

void CSaDeviceCtrl::dropEvent(QDropEvent *event) {
    const int button = ButtonAt(event->pos());
    SetDropTarget(-1);
    event->setAccepted(button >= 0);
    if (button >= 0) {
        DropOn(button);
    }
}
