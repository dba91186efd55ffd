#pragma once

#include <QPixmap>
#include <QRect>
#include <QString>
#include <QVector>

// Pictures that lie side by side in one file are cut once, when a skin is loaded.

// On a screen with a ratio above 1 they come from "name@2x.png" beside the file, where there is one: they are drawn at
// the same size with twice the pixels, and width() counts these.

/// Equal tiles, row by row from the top left; a partial tile at the right or below is dropped. Empty without the file.
QVector<QPixmap> CutTiles(const QString &path, int width, int height);
QVector<QPixmap> CutTiles(const QString &path, int width, int height, double screenRatio);

/// One picture for each rectangle; one that reaches out of the sheet gives a null picture, and so does a missing file.
QVector<QPixmap> CutPieces(const QString &path, const QVector<QRect> &pieces);
QVector<QPixmap> CutPieces(const QString &path, const QVector<QRect> &pieces, double screenRatio);

/// How large a picture is drawn, whatever its pixels.
inline QSize DrawnSize(const QPixmap &picture) {
    return picture.size() / picture.devicePixelRatio();
}

/// In the middle of a clear one of that size: Qt enlarges an icon that is smaller than its place on fine screens.
QPixmap Centred(const QPixmap &picture, const QSize &size);

/// To be drawn in a square of that size; 0 leaves it as it is.
QPixmap ScaledToSquare(const QPixmap &picture, int size);
