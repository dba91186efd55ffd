#include "tarvik/widgets/sliders/slider_track.h"

#include "tarvik/widgets/skin_manager.h"

void DrawSliderTrack(QPainter &painter, const QRect &area, Qt::Orientation orientation, int piece) {
    const QPixmap first = CSkinManager::SliderPixmap(piece);
    const QPixmap middle = CSkinManager::SliderPixmap(piece + 1);
    const QPixmap last = CSkinManager::SliderPixmap(piece + 2);
    painter.drawPixmap(area.topLeft(), first);
    if (orientation == Qt::Horizontal) {
        painter.drawPixmap(area.adjusted(first.width(), 0, -last.width(), 0), middle);
    } else {
        painter.drawPixmap(area.adjusted(0, first.height(), 0, -last.height()), middle);
    }
    painter.drawPixmap(area.right() - last.width() + 1, area.bottom() - last.height() + 1, last);
}
