#include "common/widgets/icon_sheet.h"

QVector<QPixmap> CutTiles(const QString &path, int width, int height) {
    const QPixmap sheet(path);
    QVector<QPixmap> tiles;
    if (sheet.isNull() || width <= 0 || height <= 0) {
        return tiles;
    }
    for (int y = 0; y + height <= sheet.height(); y += height) {
        for (int x = 0; x + width <= sheet.width(); x += width) {
            tiles.append(sheet.copy(x, y, width, height));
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
