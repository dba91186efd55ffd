/*
 * Lays a veil over the whole cover, then draws the framed, rounded card on top; call it from the
 * cover's paintEvent.
 */
#include "sorvane/pages/controls/card.h"

#include <QPainter>
#include <QWidget>

#include "sorvane/pages/controls/look.h"

namespace sorvane {

void PaintCard(QWidget &cover, const QRect &card) {
    QColor veil = kBackColor;
    // 190 of 255 lets about a quarter of the background through.
    veil.setAlpha(190);
    QPainter painter(&cover);
    painter.fillRect(cover.rect(), veil);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(kFrameColor, Fitted(3)));
    painter.setBrush(kBarColor);
    painter.drawRoundedRect(card, Fitted(20), Fitted(20));
}

}  // namespace sorvane
