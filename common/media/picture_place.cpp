#include "common/media/picture_place.h"

QRect PlacePicture(const QRect &area, const QSize &picture, int displayMode) {
    if (displayMode == kStretch || picture.isEmpty()) {
        return area;
    }
    QSize size = picture;
    if (displayMode == kKeepRatio) {
        const double widthRatio = double(area.width()) / picture.width();
        const double heightRatio = double(area.height()) / picture.height();
        size = widthRatio >= heightRatio ? QSize(int(picture.width() * heightRatio), area.height())
                                         : QSize(area.width(), int(widthRatio * picture.height()));
    }
    // Halves are cut towards zero, so a picture that is too large loses the same on both sides.
    const QPoint corner((area.width() - size.width()) / 2, (area.height() - size.height()) / 2);
    return QRect(area.topLeft() + corner, size);
}
