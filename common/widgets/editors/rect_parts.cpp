/*
 * Finds which part of a rectangle lies under the mouse, and moves the edges that belong to that
 * part. A single table links each part to its edges and its cursor, so hit test, cursor and
 * dragging agree.
 */
#include "common/widgets/editors/rect_parts.h"

namespace {

struct PartLook {
    RectEdges edges;
    Qt::CursorShape cursor;
};

// Indexed by the value of RectPart, so the rows must keep the order of that enum. The flags stand
// for left, top, right and bottom.
constexpr PartLook kLooks[] = {
    {{false, false, false, false}, Qt::ArrowCursor},   // outside
    {{false, true, false, false}, Qt::SizeVerCursor},  // top, bottom, left, right
    {{false, false, false, true}, Qt::SizeVerCursor},
    {{true, false, false, false}, Qt::SizeHorCursor},
    {{false, false, true, false}, Qt::SizeHorCursor},
    {{true, true, false, false}, Qt::SizeFDiagCursor},  // corners, the upper ones first
    {{false, true, true, false}, Qt::SizeBDiagCursor},
    {{true, false, false, true}, Qt::SizeBDiagCursor},
    {{false, false, true, true}, Qt::SizeFDiagCursor},
    {{false, false, false, false}, Qt::SizeAllCursor},  // inside
};

}  // namespace

const RectEdges &EdgesOf(RectPart part) {
    return kLooks[int(part)].edges;
}

Qt::CursorShape CursorOf(RectPart part) {
    return kLooks[int(part)].cursor;
}

RectPart PartAt(const QRect &rect, const QPoint &pixel) {
    // An edge at 100 catches 98 to 101, so it can also be grasped from just outside.
    const auto isNear = [](int a, int edge) { return a >= edge - 2 && a <= edge + 1; };
    const int x = pixel.x(), y = pixel.y();
    const bool left = isNear(x, rect.left()), right = isNear(x, rect.right());
    const bool top = isNear(y, rect.top()), bottom = isNear(y, rect.bottom());
    const bool inColumns = x >= rect.left() && x <= rect.right();
    const bool inRows = y >= rect.top() && y <= rect.bottom();
    // Corners come first, because a pixel there is also near two single edges. In a very small
    // rectangle left goes before right and top before bottom.
    if (left && top) {
        return RectPart::TopLeft;
    }
    if (right && top) {
        return RectPart::TopRight;
    }
    if (left && bottom) {
        return RectPart::BottomLeft;
    }
    if (right && bottom) {
        return RectPart::BottomRight;
    }
    if (inRows && (left || right)) {
        return left ? RectPart::Left : RectPart::Right;
    }
    if (inColumns && (top || bottom)) {
        return top ? RectPart::Top : RectPart::Bottom;
    }
    return inRows && inColumns ? RectPart::Inside : RectPart::Outside;
}

// The opposite edge stays in place, and Inside and Outside move nothing.
void DragEdges(QRect &rect, RectPart part, const QPoint &pixel) {
    const RectEdges &edges = EdgesOf(part);
    if (edges.left) {
        // The mouse may cross the opposite edge, but the dragged one stops kMinEdgeDistance before
        // it, so the rectangle can't turn inside out.
        rect.setLeft(qMin(pixel.x(), rect.right() - kMinEdgeDistance));
    }
    if (edges.right) {
        rect.setRight(qMax(pixel.x(), rect.left() + kMinEdgeDistance));
    }
    if (edges.top) {
        rect.setTop(qMin(pixel.y(), rect.bottom() - kMinEdgeDistance));
    }
    if (edges.bottom) {
        rect.setBottom(qMax(pixel.y(), rect.top() + kMinEdgeDistance));
    }
}
