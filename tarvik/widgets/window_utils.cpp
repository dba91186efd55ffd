/*
 * Places a picture in a rectangle and draws it from a copy fitted to the pixels of the device.
 */
#include "tarvik/widgets/window_utils.h"

#include "tarvik/widgets/picture_cache.h"

void DrawPicture(QPainter &painter, const QRect &area, const QPixmap &picture, int mode) {
    const int width = picture.width();
    const int height = picture.height();
    // A null pixmap has no size, and the scales below would divide by zero.
    if (width <= 0 || height <= 0) {
        return;
    }
    QRect target = area;
    if (mode == kFitPicture) {
        const float scaleX = float(area.width()) / width;
        const float scaleY = float(area.height()) / height;
        // The smaller scale wins, so that all of the picture fits: 200 by 100 in an area of 100 by
        // 100 gets the full width, height 50, and moves down by 25.
        if (scaleX >= scaleY) {
            target.setWidth(int(width * scaleY));
            target.moveLeft(area.left() + (area.width() - target.width()) / 2);
        } else {
            target.setHeight(int(height * scaleX));
            target.moveTop(area.top() + (area.height() - target.height()) / 2);
        }
    } else if (mode != kStretchPicture) {
        target = {area.left() + (area.width() - width) / 2, area.top() + (area.height() - height) / 2, width, height};
    }

    // A painter that shrinks leaves out whole rows, and with them thin lines.
    const QRect pixels = painter.transform().mapRect(target);
    // Never more than the picture's own size: enlarging is left to drawPixmap.
    const QSize seen = pixels.size() * painter.device()->devicePixelRatioF();
    painter.save();
    // The target is already in device coordinates; the transform would otherwise apply twice.
    painter.resetTransform();
    painter.drawPixmap(pixels, GetFittedPicture(picture, seen.boundedTo(picture.size())));
    painter.restore();
}
