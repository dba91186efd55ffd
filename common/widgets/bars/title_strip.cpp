/*
 * Draws a framed caption of fixed height, with its title centred and shortened to fit.
 */
#include "common/widgets/bars/title_strip.h"

#include <QPainter>

#include "common/widgets/theme.h"

CTitleWnd::CTitleWnd(const QString &title, QWidget *parent) : QWidget(parent), title(title) {
    setFixedHeight(20);
}

void CTitleWnd::SetTitle(const QString &newTitle) {
    title = newTitle;
    update();
}

void CTitleWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Theme().Color(Col::Panel));
    painter.setPen(Theme().Color(Col::Text));
    // Shortened to 4 pixels less than the width, so that centred text keeps 2 free on each side
    // and clear of the frame.
    painter.drawText(rect(), Qt::AlignCenter, fontMetrics().elidedText(title, Qt::ElideRight, width() - 4));
    painter.setPen(Theme().Color(Col::Frame));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}
