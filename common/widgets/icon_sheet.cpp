/*
 * Loads a sheet of pictures and cuts it up, or fits a single picture to a size. Callers give sizes
 * as drawn; each function multiplies them by the pixel ratio of the sheet or picture before it
 * touches pixels. The overloads without a ratio take that of the application.
 */
#include "common/widgets/icon_sheet.h"

#include <QGuiApplication>
#include <QPainter>

namespace {

/// The finer one for a fine screen.
QPixmap LoadSheet(const QString &path, double screenRatio) {
    QPixmap sheet;
    // If the fine file can't be loaded, the plain one is used with its ratio of 1.
    if (screenRatio > 1 && sheet.load(QString(path).replace(".png", "@2x.png"))) {
        sheet.setDevicePixelRatio(2);
    } else {
        sheet.load(path);
    }
    return sheet;
}

}  // namespace

QVector<QPixmap> CutTiles(const QString &path, int width, int height) {
    return CutTiles(path, width, height, qGuiApp->devicePixelRatio());
}

QVector<QPixmap> CutTiles(const QString &path, int width, int height, double screenRatio) {
    const QPixmap sheet = LoadSheet(path, screenRatio);
    QVector<QPixmap> tiles;
    // A width or height of 0 would keep the loops below from ever advancing.
    if (sheet.isNull() || width <= 0 || height <= 0) {
        return tiles;
    }
    // A tile of 16 by 16 is 32 by 32 pixels in a fine sheet.
    const QSize tile = QSize(width, height) * sheet.devicePixelRatio();
    for (int y = 0; y + tile.height() <= sheet.height(); y += tile.height()) {
        for (int x = 0; x + tile.width() <= sheet.width(); x += tile.width()) {
            tiles.append(sheet.copy(QRect(QPoint(x, y), tile)));
        }
    }
    return tiles;
}

QVector<QPixmap> CutPieces(const QString &path, const QVector<QRect> &pieces) {
    return CutPieces(path, pieces, qGuiApp->devicePixelRatio());
}

QVector<QPixmap> CutPieces(const QString &path, const QVector<QRect> &pieces, double screenRatio) {
    const QPixmap sheet = LoadSheet(path, screenRatio);
    QVector<QPixmap> cut;
    for (const QRect &piece : pieces) {
        const QRect pixels(piece.topLeft() * sheet.devicePixelRatio(), piece.size() * sheet.devicePixelRatio());
        // A null picture keeps the place, so that results and rectangles share their indexes.
        cut.append(sheet.rect().contains(pixels) ? sheet.copy(pixels) : QPixmap());
    }
    return cut;
}

QPixmap Centred(const QPixmap &picture, const QSize &size) {
    if (picture.isNull()) {
        return picture;
    }
    QPixmap ground(size * picture.devicePixelRatio());
    ground.setDevicePixelRatio(picture.devicePixelRatio());
    ground.fill(Qt::transparent);
    // Counted as drawn, not in pixels: a picture of 16 in a size of 24 leaves 8 and starts at 4. A
    // larger one starts below 0 and is cut on both sides.
    const QSize rest = size - DrawnSize(picture);
    QPainter(&ground).drawPixmap(rest.width() / 2, rest.height() / 2, picture);
    return ground;
}

QPixmap ScaledToSquare(const QPixmap &picture, int size) {
    const double ratio = picture.devicePixelRatio();
    // For size 20 and ratio 2 this is 40 by 40 pixels. A picture that isn't square gets distorted.
    const QSize wanted = QSize(size, size) * ratio;
    if (size <= 0 || picture.isNull() || picture.size() == wanted) {
        return picture;
    }
    QPixmap scaled = picture.scaled(wanted, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(ratio);
    return scaled;
}
