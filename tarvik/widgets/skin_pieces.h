#pragma once

#include <QRect>
#include <QString>
#include <QStringList>
#include <QVector>

// Where the pictures of a skin lie that don't come in equal tiles.

const QVector<QRect> &ButtonPieces();
/// Large handles for touch screens lie elsewhere.
const QVector<QRect> &SliderPieces(bool large);
/// Paths, by number.
QStringList CommonPictures(const QString &skinFolder);
