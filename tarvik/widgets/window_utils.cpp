#include "tarvik/widgets/window_utils.h"

void DrawPicture(QPainter &painter, const QRect &area, const QPixmap &picture, int mode) {
    const int width = picture.width();
    const int height = picture.height();
    if (width <= 0 || height <= 0) {
        return;
    }
    QRect target = area;
    if (mode == kFitPicture) {
        const float scaleX = float(area.width()) / width;
        const float scaleY = float(area.height()) / height;
        if (scaleX >= scaleY) {
            target.setWidth(int(width * scaleY));
            target.moveLeft(area.left() + (area.width() - target.width()) / 2);
        } else {
            target.setHeight(int(height * scaleX));
            target.moveTop(area.top() + (area.height() - target.height()) / 2);
        }
    } else if (mode != kStretchPicture) {
        const QPoint corner(area.left() + (area.width() - width) / 2, area.top() + (area.height() - height) / 2);
        painter.drawPixmap(corner, picture);
        return;
    }
    painter.drawPixmap(target, picture);
}
