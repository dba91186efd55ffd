#pragma once

#include <QRect>

/// What the mouse can take hold of at a rectangle. Edges and corners reach a little beyond it.
enum class RectPart { Outside, Top, Bottom, Left, Right, TopLeft, TopRight, BottomLeft, BottomRight, Inside };

/// Which edges move with a part.
struct RectEdges {
    bool left, top, right, bottom;
};

/// Edges keep this distance from each other while they are dragged.
constexpr int kMinEdgeDistance = 10;

RectPart PartAt(const QRect &rect, const QPoint &pixel);
const RectEdges &EdgesOf(RectPart part);
Qt::CursorShape CursorOf(RectPart part);
/// Moves the edges of a part to a pixel.
void DragEdges(QRect &rect, RectPart part, const QPoint &pixel);
