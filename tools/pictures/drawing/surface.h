#pragma once

#include <QColor>
#include <QPainter>
#include <QRectF>

/// What the things of one skin are made of.
struct Surface {
    QColor light, shade, edge;  // raised parts: handles, buttons
    QColor ground, groundEdge;  // sunken parts: grooves
    QColor chosen, chosenDark;  // running and selected things
};

const Surface &SkinSurface(int skin);

/// A raised part with a fine light along its upper edge.
void DrawRaised(QPainter &painter, const QRectF &area, double radius, const QColor &light, const QColor &shade,
                const QColor &edge);
