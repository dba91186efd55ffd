#pragma once

#include <QPixmap>

#include "common/base/nth.h"
#include "sorvane/link/store/customs.h"
#include "sorvane/pages/controls/icon_names.h"

class QPainter;

// The pictures are drawn large. Copies in the sizes and colours in use are made once and kept.

namespace sorvane {

QPixmap Picture(Icon icon);
QPixmap Picture(const IconRef &icon);
/// A file of the program's pictures: "SwitchOn.png".
QPixmap Picture(const char *file);

/// Most icons are followed by the same in green.
constexpr Icon Green(Icon white) {
    return Nth(white, 1);
}

/// With as many pixels as the screen has there.
QPixmap Scaled(const QPixmap &picture, const QSize &size);
/// The same shape in one colour.
QPixmap Tinted(const QPixmap &picture, const QColor &color);
void Draw(QPainter &painter, const QRect &area, const QPixmap &picture);

QRect CentredSquare(const QRect &area, int side);
/// `picture` is a file of the user's. It is cut to the shape of `size`; null when it can't be read.
QPixmap LoadCovering(const QString &path, const QSize &size);

}  // namespace sorvane
