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
        reader.setScaledSize(reader.size().boundedTo(lies ? place.transposed() : place));
    }
    return reader.read();
}
