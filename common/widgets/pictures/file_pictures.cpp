#include "common/widgets/pictures/file_pictures.h"

#include <QCoreApplication>
#include <QDir>
#include <QPainter>
#include <QPixmapCache>

namespace {

constexpr int kRoomKB = 128 * 1024;

QString FullPath(const QString &path) {
    return QDir(QCoreApplication::applicationDirPath()).filePath(path);
}

void Keep(const QString &key, const QPixmap &picture) {
    if (QPixmapCache::cacheLimit() < kRoomKB) {
        QPixmapCache::setCacheLimit(kRoomKB);
    }
    QPixmapCache::insert(key, picture);
}

}  // namespace

QPixmap GetFilePicture(const QString &path, const QString &spare) {
    const QString key = FullPath(path);
    QPixmap picture;
    if (QPixmapCache::find(key, &picture)) {
        return picture;
    }
    if ((path.isEmpty() || !picture.load(key)) && !spare.isEmpty()) {
        picture = GetFilePicture(spare);  // kept too, so that painting doesn't look for the missing file each time
    }
    if (!picture.isNull() && !path.isEmpty()) {
        Keep(key, picture);
    }
    return picture;
}

QPixmap GetVeiledPicture(const QString &path, const QColor &veil) {
    QPixmap picture = GetFilePicture(path);
    const QString key = veil.name() + QString::number(picture.cacheKey());
    if (picture.isNull() || QPixmapCache::find(key, &picture)) {
        return picture;
    }
    QPainter painter(&picture);
    painter.setCompositionMode(QPainter::CompositionMode_SourceAtop);
    painter.setOpacity(0.5);
    painter.fillRect(picture.rect(), veil);
    painter.end();
    Keep(key, picture);
    return picture;
}

void ForgetPicture(const QString &path) {
    QPixmapCache::remove(FullPath(path));
}
