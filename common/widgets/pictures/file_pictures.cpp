#include "common/widgets/pictures/file_pictures.h"

#include <QApplication>
#include <QCache>
#include <QDir>
#include <QPainter>
#include <QPixmapCache>
#include <QPointer>
#include <QThreadPool>
#include <QWidget>
#include <algorithm>

#include "common/media/read_picture.h"

namespace {

constexpr int kRoomKB = 128 * 1024;
/// There is always room for all photos that are seen: behind the page, behind the plan, and on the buttons.
constexpr int kPhotoRoomKB = 320 * 1024, kMostForOneKB = 128 * 1024;

QString FullPath(const QString &path) {
    return QDir(QCoreApplication::applicationDirPath()).filePath(path);
}

/// Also for what others make of pictures.
void MakeRoom() {
    if (QPixmapCache::cacheLimit() < kRoomKB) {
        QPixmapCache::setCacheLimit(kRoomKB);
    }
}

void Keep(const QString &key, const QPixmap &picture) {
    MakeRoom();
    QPixmapCache::insert(key, picture);
}

// --- Photos, by path and size

/// Qt's own cache drops what it has had for a while, though it's on the screen.
QCache<QString, QPixmap> photos(kPhotoRoomKB);
/// Who is painted again when one has been read.
QHash<QString, QVector<QPointer<QWidget>>> awaited;
/// The one behind each window, the largest by far.
QHash<const QWidget *, QString> grounds;

QThreadPool &Workers() {
    static QThreadPool pool;
    [[maybe_unused]] static const bool isSetUp = [] {
        pool.setMaxThreadCount(std::max(QThread::idealThreadCount() / 2, 1));  // the others are for the light
        qAddPostRoutine([] {
            pool.clear();
            pool.waitForDone();
            photos.clear();
        });
        return true;
    }();
    return pool;
}

void TakePhoto(const QString &key, const QImage &image) {
    const QVector<QPointer<QWidget>> viewers = awaited.take(key);
    if (image.isNull()) {  // the next one who paints it tries again
        return;
    }
    MakeRoom();
    for (const QString &ground : qAsConst(grounds)) {
        photos.object(ground);  // what is seen goes last, also where nothing was painted for a while
    }
    photos.insert(key, new QPixmap(QPixmap::fromImage(image)),
                  int(std::min<qint64>(image.sizeInBytes() / 1024, kMostForOneKB)));
    for (QWidget *viewer : viewers) {
        if (viewer) {
            viewer->update();
        }
    }
}

}  // namespace

QPixmap GetFilePicture(const QString &path, const QString &spare) {
    const QString key = FullPath(path);
    QPixmap picture;
    if (QPixmapCache::find(key, &picture)) {
        return picture;
    }
    if (!path.isEmpty()) {
        picture = QPixmap::fromImage(ReadPicture(key));
    }
    if (picture.isNull() && !spare.isEmpty()) {
        picture = GetFilePicture(spare);  // kept too, so that painting doesn't look for the missing file each time
    }
    if (!picture.isNull() && !path.isEmpty()) {
        Keep(key, picture);
    }
    return picture;
}

QPixmap GetPhoto(const QPainter &painter, const QString &path, const QSize &place, Qt::AspectRatioMode mode) {
    if (path.isEmpty()) {
        return {};
    }
    const QString file = FullPath(path);
    const QSize pixels = place * painter.device()->devicePixelRatioF();
    const QString key = QStringLiteral("%1\n%2 %3 %4").arg(file).arg(pixels.width()).arg(pixels.height()).arg(mode);
    auto *viewer = dynamic_cast<QWidget *>(painter.device());
    if (place.isEmpty() || mode != Qt::IgnoreAspectRatio) {
        grounds[viewer] = key;
    }
    if (const QPixmap *photo = photos.object(key)) {
        return *photo;
    }
    if (!awaited.contains(key)) {
        Workers().start([key, file, pixels, mode] {
            const auto take = [key, image = ReadPicture(file, pixels, mode)] { TakePhoto(key, image); };
            QMetaObject::invokeMethod(qApp, take, Qt::QueuedConnection);
        });
    }
    QVector<QPointer<QWidget>> &viewers = awaited[key];
    if (!viewers.contains(viewer)) {
        viewers += viewer;
    }
    return {};
}

QPixmap GetVeiledPicture(QPixmap picture, const QColor &veil) {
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
    const QString file = FullPath(path);
    QPixmapCache::remove(file);
    for (const QString &key : photos.keys()) {
        if (key.startsWith(file + '\n')) {
            photos.remove(key);
        }
    }
}
