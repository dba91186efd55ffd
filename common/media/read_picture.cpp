#include "common/media/read_picture.h"

#include <QImageReader>

QImage ReadPicture(const QString &path, const QSize &place) {
    if (path.isEmpty()) {
        return {};
    }
    QImageReader reader(path);
    reader.setAutoTransform(true);
    if (!place.isEmpty()) {
        // It is scaled before it's turned.
        const bool lies = reader.transformation().testFlag(QImageIOHandler::TransformationRotate90);
        const QSize size = reader.size().boundedTo(lies ? place.transposed() : place);
        if (reader.imageFormat() == QImage::Format_ARGB32) {
            // Scaled while it's read, the colour of its transparent pixels would run into the others.
            const QImage whole = reader.read().convertToFormat(QImage::Format_ARGB32_Premultiplied);
            return whole.isNull() ? whole : whole.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        }
        reader.setScaledSize(size);
    }
    return reader.read();
}
