#include "common/media/read_picture.h"

#include <QImageReader>

QImage ReadPicture(const QString &path, const QSize &place, Qt::AspectRatioMode mode) {
    if (path.isEmpty()) {
        return {};
    }
    QImageReader reader(path);
    reader.setAutoTransform(true);
    if (!place.isEmpty()) {
        // It is scaled before it's turned.
        const bool lies = reader.transformation().testFlag(QImageIOHandler::TransformationRotate90);
        const QSize whole = reader.size();
        const QSize size = whole.boundedTo(whole.scaled(lies ? place.transposed() : place, mode));
        if (reader.imageFormat() == QImage::Format_ARGB32) {
            // Scaled while it's read, the colour of its transparent pixels would run into the others.
            const QImage picture = reader.read().convertToFormat(QImage::Format_ARGB32_Premultiplied);
            return picture.isNull() ? picture : picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        }
        reader.setScaledSize(size);
    }
    return reader.read();
}
