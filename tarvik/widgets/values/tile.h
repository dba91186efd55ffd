#pragma once

#include <QPainter>

/// The ground and frame that the desk's small controls share, with a text on it in bold or in the widget's own font.
void DrawTile(QPainter &painter, const QRect &area);
void DrawTileText(QPainter &painter, const QRect &area, const QString &text, const QColor &color);
