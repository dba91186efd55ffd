/*
 * Scrolls the horizontal bar of a given area by a fixed step as soon as one half of the widget is
 * pressed. The side is kept in pressed until the release, both as the sign of the step and to
 * choose the held picture.
 */
#include "tarvik/widgets/tabs/scroll_buttons.h"

#include <QMouseEvent>
#include <QPainter>
#include <QScrollArea>
#include <QScrollBar>

#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kStep = 100;

}  // namespace

CScrollButtons::CScrollButtons(QScrollArea *area, QWidget *parent) : QWidget(parent), area(area) {
    setFixedSize(38, 39);
}

void CScrollButtons::SetPressed(int side) {
    pressed = side;
    update();
}

void CScrollButtons::mousePressEvent(QMouseEvent *event) {
    // At a width of 38, x 0 to 18 is the left arrow.
    SetPressed(event->x() < width() / 2 ? -1 : 1);
    QScrollBar *bar = area->horizontalScrollBar();
    // QScrollBar clamps the value to its range: from 60 a step to the left ends at its minimum,
    // not at -40.
    bar->setValue(bar->value() + pressed * kStep);
}

void CScrollButtons::mouseReleaseEvent(QMouseEvent *) {
    SetPressed(0);
}

void CScrollButtons::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Theme().Color(Col::TabBar));
    painter.drawPixmap(2, 8, CSkinManager::Picture(pressed < 0 ? Icon16::ScrollLeftHeld : Icon16::ScrollLeft));
    painter.drawPixmap(19, 8, CSkinManager::Picture(pressed > 0 ? Icon16::ScrollRightHeld : Icon16::ScrollRight));
    painter.setPen(Theme().Color(Col::Frame));
    // drawRect with a thin pen reaches one pixel beyond the size it is given, so without the -1
    // the right and lower lines would be cut off.
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
    // The band of the tabs runs on below.
    const int y = height() - 9;
    painter.fillRect(0, y, width() - 1, 8, Theme().Color(Col::TabCurrentNear));
    // Painted last, since its second row lies on the first row of the band: y 29 and 30 at a
    // height of 39.
    painter.fillRect(0, y - 1, width() - 1, 2, Theme().Color(Col::TabLine));
}
