/*
 * Fills a list with profiles and folders and starts the drag of a profile. The path stored with an
 * item tells the two apart: a folder has none, and PathOf then returns an empty string.
 */
#include "tarvik/windows/patch/profiles_list.h"

#include <QDataStream>
#include <QDrag>
#include <QMimeData>

#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kPathRole = Qt::UserRole + 1;

}  // namespace

CProfilesList::CProfilesList(QWidget *parent) : QListWidget(parent) {
    setDragEnabled(true);
    setAlternatingRowColors(true);
    setIconSize({16, 16});
}

void CProfilesList::AddFolderItem(const QString &name) {
    auto *item = new QListWidgetItem(CSkinManager::Picture(Icon16::Open), name, this);
    // Without the drag flag Qt doesn't start a drag from a folder.
    item->setFlags(Qt::ItemIsSelectable | Qt::ItemIsEnabled);
}

QListWidgetItem *CProfilesList::AddProfileItem(const QString &name, const QString &path) {
    auto *item = new QListWidgetItem(CSkinManager::Picture(Icon16::Profile), name, this);
    item->setData(kPathRole, path);
    item->setFlags(Qt::ItemIsSelectable | Qt::ItemIsEnabled | Qt::ItemIsDragEnabled);
    return item;
}

QString CProfilesList::PathOf(const QListWidgetItem *item) {
    return item ? item->data(kPathRole).toString() : QString();
}

void CProfilesList::startDrag(Qt::DropActions) {
    if (!currentItem()) {
        return;
    }
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    // Name first, then path: a reader has to take them in this order.
    stream << currentItem()->text() << PathOf(currentItem());
    const QPixmap picture = CSkinManager::Picture(Icon32::Profile);
    auto *drag = new QDrag(this);
    drag->setMimeData(new QMimeData);
    drag->mimeData()->setData(kDragFormat, bytes);
    drag->setPixmap(picture);
    // The centre is in pixels of the picture, the hot spot in logical ones: at a ratio of 2, 32
    // becomes 16.
    drag->setHotSpot(picture.rect().center() / picture.devicePixelRatio());
    drag->exec(Qt::MoveAction);
}
