/*
 * Draws three consecutive pictures along one axis, stretching the middle one over what the ends
 * leave free.
 */
#include "tarvik/widgets/sliders/slider_track.h"

#include "common/base/nth.h"
#include "common/widgets/icon_sheet.h"
#include "tarvik/widgets/skin_manager.h"

void DrawSliderTrack(QPainter &painter, const QRect &area, Qt::Orientation orientation, SliderPiece piece) {
    const QPixmap first = CSkinManager::Picture(piece);
    const QPixmap middle = CSkinManager::Picture(Nth(piece, 1));
    const QPixmap last = CSkinManager::Picture(Nth(piece, 2));
    const QSize firstSize = DrawnSize(first), lastSize = DrawnSize(last);
    painter.drawPixmap(area.topLeft(), first);
    if (orientation == Qt::Horizontal) {
        painter.drawPixmap(area.adjusted(firstSize.width(), 0, -lastSize.width(), 0), middle);
    } else {
        painter.drawPixmap(area.adjusted(0, firstSize.height(), 0, -lastSize.height()), middle);
    }
    // QRect::right() is the last pixel inside, hence the 1: in an area from 0 to 59 an end 20
    // pixels wide starts at 40.
    painter.drawPixmap(area.right() - lastSize.width() + 1, area.bottom() - lastSize.height() + 1, last);
}
