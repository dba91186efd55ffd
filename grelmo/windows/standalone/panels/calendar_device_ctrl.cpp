/*
 * Shows the calendar slots as rows, takes the current scene when it is dropped on one, and empties
 * a slot from its menu. What lies on a slot is kept only in the triggers of the scenes, as slot
 * numbers, so painting, the limit per slot and emptying all go through the scene list. Both edits
 * mark the session as modified.
 */
#include "grelmo/windows/standalone/panels/calendar_device_ctrl.h"

#include <QMenu>
#include <QPainter>

#include "common/base/texts.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kScenesOfSlot = 5;
constexpr int kRowsTop = 50, kRowPitch = 34, kRowWidth = 580;

}  // namespace

CCalendarDeviceCtrl::CCalendarDeviceCtrl(CSaSession &edited) : CSaKeyPanel(edited) {
    setFixedSize(kPanelSize);
    pager = {QRect(260, 3, 75, 45), {200, 0}, {345, 0}};
}

// The rows start below the pager: position 2 has its top at 50 + 2 * 34 = 118.
QRect CCalendarDeviceCtrl::Place(int position) const {
    return {0, kRowsTop + position * kRowPitch, kRowWidth, kKeySize.height()};
}

QStringList CCalendarDeviceCtrl::NamesOn(int slot) const {
    QStringList names;
    for (const SaEntry &scene : session.scenes.All()) {
        if (scene.trigger->calendarButtons.contains(slot)) {
            names += scene.name;
        }
    }
    return names;
}

void CCalendarDeviceCtrl::DropOn(int slot) {
    const SaEntry *scene = session.scenes.Current();
    // Without a current scene nothing happens. A scene lies on a slot once at most, and a slot
    // with five scenes takes no sixth.
    if (scene && !scene->trigger->calendarButtons.contains(slot) && NamesOn(slot).size() < kScenesOfSlot) {
        scene->trigger->calendarButtons += slot;
        session.scenes.PutIntoMemory();
        session.SetModified();
    }
}

void CCalendarDeviceCtrl::FillMenu(QMenu &menu, int slot) {
    // A negative slot stands for none, so there is nothing to empty.
    if (slot >= 0) {
        menu.addAction(session.host.Picture(SaPic::Remove), Translate(Text::Remove), this,
                       [this, slot] { EmptySlot(slot); });
    }
}

void CCalendarDeviceCtrl::EmptySlot(int slot) {
    // The scenes themselves stay; they only lose this slot and keep their others.
    for (const SaEntry &scene : session.scenes.All()) {
        scene.trigger->calendarButtons.removeAll(slot);
    }
    session.SetModified();
}

void CCalendarDeviceCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    PaintPager(painter);
    for (int row = 0; row < kButtonsOfPage; ++row) {
        const int slot = NumberOf(row);
        PaintRow(painter, row, slot == dropTarget ? DeviceKey::SquareOrange : DeviceKey::SquareGrey,
                 NamesOn(slot).join(QLatin1String(", ")));
    }
}
