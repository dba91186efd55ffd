/*
 * Draws an image centred on black and turns a click into the colour of the image pixel under it.
 * Painting and picking both ask PictureRect, so they agree at any widget size.
 */
#include "grelmo/widgets/pictures/picture_wnd.h"

#include <QMouseEvent>
#include <QPainter>

#include "grelmo/widgets/skin_manager.h"

CPictureWnd::CPictureWnd(bool picks, QWidget *parent) : QWidget(parent), picks(picks) {
    constexpr QPoint kTip(0, 13);
    setCursor(picks ? QCursor(CSkinManager::Picture(Icon16::PipetteCursor), kTip.x(), kTip.y())
                    : QCursor(Qt::ForbiddenCursor));
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void CPictureWnd::SetImage(const QImage &newImage) {
    image = newImage;
    update();
}

QRect CPictureWnd::PictureRect() const {
    if (image.isNull()) {
        return {};
    }
    // A 200x100 image in a 100x100 widget is fitted to 100x50 and placed at (0, 25).
    const QSize fitted = image.size().scaled(size(), Qt::KeepAspectRatio);
    return {QPoint((width() - fitted.width()) / 2, (height() - fitted.height()) / 2), fitted};
}

void CPictureWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    painter.drawImage(PictureRect(), image);
}

void CPictureWnd::mousePressEvent(QMouseEvent *event) {
    if (!picks) {
        return;
    }
    const QRect shown = PictureRect();
    if (!shown.contains(event->pos())) {
        emit colorPicked(0);
        return;
    }
    // Measures from the middle of the clicked pixel. With 4 image pixels shown on 2, the clicks 0
    // and 1 read the pixels 1 and 3, and the result stays below the image's width.
    const QPointF middle = QPointF(event->pos() - shown.topLeft()) + QPointF(0.5, 0.5);
    emit colorPicked(image.pixel(int(middle.x() * image.width() / shown.width()),
                                 int(middle.y() * image.height() / shown.height())));
}
