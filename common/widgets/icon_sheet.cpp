#include "common/widgets/icon_sheet.h"

#include <QGuiApplication>

QVector<QPixmap> CutTiles(const QString &path, int width, int height) {
    return CutTiles(path, width, height, qGuiApp->devicePixelRatio());
}

QVector<QPixmap> CutTiles(const QString &path, int width, int height, double screenRatio) {
    QPixmap sheet;
    int ratio = 1;
    if (screenRatio > 1 && sheet.load(QString(path).replace(".png", "@2x.png"))) {
        ratio = 2;
    } else {
        sheet.load(path);
    }
    QVector<QPixmap> tiles;
    if (sheet.isNull() || width <= 0 || height <= 0) {
        return tiles;
    }
    const QSize tile = QSize(width, height) * ratio;
    for (int y = 0; y + tile.height() <= sheet.height(); y += tile.height()) {
        for (int x = 0; x + tile.width() <= sheet.width(); x += tile.width()) {
            tiles.append(sheet.copy(QRect(QPoint(x, y), tile)));
            tiles.last().setDevicePixelRatio(ratio);
        }
    }
    return tiles;
}

QVector<QPixmap> CutPieces(const QString &path, const QVector<QRect> &pieces) {
    const QPixmap sheet(path);
    QVector<QPixmap> cut;
    for (const QRect &piece : pieces) {
        cut.append(sheet.rect().contains(piece) ? sheet.copy(piece) : QPixmap());
    }
    return cut;
}
