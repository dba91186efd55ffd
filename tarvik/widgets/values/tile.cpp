/*
 * Paints the ground and the text of small controls. The skin's colours are read at each call, so a
 * repaint is enough after a change of skin.
 */
#include "tarvik/widgets/values/tile.h"

#include "common/widgets/frame.h"
#include "tarvik/widgets/skin_manager.h"

void DrawTile(QPainter &painter, const QRect &area) {
    QLinearGradient gradient(area.topLeft(), area.bottomLeft());
    gradient.setColorAt(0, CSkinManager::Color(SkinColor::ButtonTop));
    gradient.setColorAt(1, CSkinManager::Color(SkinColor::ButtonBottom));
    DrawBox(painter, area, gradient, CSkinManager::Color(SkinColor::Frame));
}

// The font and the pen stay set in the painter afterwards.
void DrawTileText(QPainter &painter, const QRect &area, const QString &text, const QColor &color) {
    painter.setFont(QFont(QStringLiteral("Arial"), 8, QFont::Bold));
    painter.setPen(color);
    painter.drawText(area, Qt::AlignCenter, text);
}
