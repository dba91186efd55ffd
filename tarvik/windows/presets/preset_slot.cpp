/*
 * Carries the id of a preset control through a drag and receives it at the place of the drop.
 * While the drag hovers, only the data format decides about acceptance and highlight; the user
 * lock is asked once, at the drop, before dropPreset is emitted.
 */
#include "tarvik/windows/presets/preset_slot.h"

#include <QDataStream>
#include <QDropEvent>
#include <QMimeData>
#include <QPainter>

#include "common/widgets/frame.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

namespace {

const QString kDragFormat = QStringLiteral("vn-presetwnd");

}  // namespace

std::unique_ptr<QMimeData> PresetDragData(int id) {
    QByteArray bytes;
    // The cast fixes the size at four bytes, which dropEvent reads back as the same type.
    QDataStream(&bytes, QIODevice::WriteOnly) << qint32(id);
    auto data = std::make_unique<QMimeData>();
    data->setData(kDragFormat, bytes);
    return data;
}

CPresetSlot::CPresetSlot(QWidget *parent) : QWidget(parent) {
    setAcceptDrops(true);
}

void CPresetSlot::SetHighlighted(bool on) {
    if (isHighlighted != on) {
        isHighlighted = on;
        update();
    }
}

void CPresetSlot::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    // Without lines at the sides, so that neighbours join.
    DrawBox(painter, rect().adjusted(-1, 0, 1, 0),
            CSkinManager::Color(isHighlighted ? SkinColor::PanelLight : SkinColor::Panel),
            CSkinManager::Color(SkinColor::Frame));
}

void CPresetSlot::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(event->mimeData()->hasFormat(kDragFormat));
}

void CPresetSlot::dragMoveEvent(QDragMoveEvent *event) {
    SetHighlighted(event->mimeData()->hasFormat(kDragFormat));
    event->setDropAction(Qt::MoveAction);
    // SetHighlighted has just stored the result of the format check, so the flag serves as the
    // answer here.
    event->setAccepted(isHighlighted);
}

void CPresetSlot::dragLeaveEvent(QDragLeaveEvent *) {
    SetHighlighted(false);
}

void CPresetSlot::dropEvent(QDropEvent *event) {
    // Qt sends no leave event after a drop, so the highlight must go here, ahead of the early
    // return.
    SetHighlighted(false);
    QDataStream stream(event->mimeData()->data(kDragFormat));
    qint32 id = -1;
    stream >> id;
    // Missing or short data leaves the stream in an error state and is refused before the lock is
    // asked.
    if (stream.status() != QDataStream::Ok || !GetMainWnd().Lock().CheckLock(kLockPresetPlaces)) {
        event->ignore();
        return;
    }
    event->setDropAction(Qt::MoveAction);
    event->accept();
    emit dropPreset(id);
}
