/*
 * Holds an image and the painter that draws on it in unscaled units, then writes it to a file.
 */
#include "tools/pictures/drawing/paper.h"

#include <QDir>
#include <QFileInfo>
#include <cstdio>
#include <cstdlib>

CPaper::CPaper(int width, int height, int scale)
    : image(width * scale, height * scale, QImage::Format_ARGB32_Premultiplied) {
    image.fill(Qt::transparent);
    painter.begin(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.scale(scale, scale);
}

void CPaper::Save(const QString &path) {
    // Takes the painter off the image, so nothing can be drawn after Save().
    painter.end();
    if (!QDir().mkpath(QFileInfo(path).path()) || !image.save(path)) {
        fprintf(stderr, "Can't write %s\n", qPrintable(path));
        exit(1);
    }
}
