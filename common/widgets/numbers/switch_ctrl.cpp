/*
 * Paints one of two pictures in switchRect and flips the state on a press inside it. SetIcon()
 * moves that rectangle to make room for an icon, and both painting and hit testing follow it.
 */
#include "common/widgets/numbers/switch_ctrl.h"

#include <QMouseEvent>
#include <QPainter>

CSwitchCtrl::CSwitchCtrl(const QPixmap &on, const QPixmap &off, const QSize &size, const QColor &background,
                         QWidget *parent)
    : QWidget(parent), onPicture(on), offPicture(off), background(background), switchRect(QPoint(), size) {
    setFixedSize(size);
}

void CSwitchCtrl::SetIcon(const QPixmap &picture) {
    icon = picture;
    const int height = switchRect.height();
    // With a height of 20 the switch starts at 20 + 8 = 28: the icon's square, then a gap of two
    // fifths.
    switchRect.moveLeft(icon.isNull() ? 0 : height + height * 2 / 5);
    // QRect::right() is the last column inside, hence the 1.
    setFixedSize(switchRect.right() + 1, height);
    update();
}

void CSwitchCtrl::SetState(bool on) {
    state = on;
    update();
}

void CSwitchCtrl::mousePressEvent(QMouseEvent *event) {
    if (!switchRect.contains(event->pos())) {
        return;
    }
    SetState(!state);
    emit stateChanged(state);
}

void CSwitchCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    if (background.isValid()) {
        painter.fillRect(rect(), background);
    }
    if (!icon.isNull()) {
        painter.drawPixmap(QRect(0, 0, height(), height()), icon);
    }
    painter.drawPixmap(switchRect, state ? onPicture : offPicture);
}
