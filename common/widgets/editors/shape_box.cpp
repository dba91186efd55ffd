#include "common/widgets/editors/shape_box.h"

#include <algorithm>
#include <limits>

namespace {

/// Slightly less than it should be, so that the largest pan still has a pixel.
constexpr double kPixelsPerUnit = 65537.0 / 16777216.0;
constexpr int kMinSize = 10;
constexpr int kEnd = CShapeBox::kPixels - 1;

/// Which edges a part drags.
struct PartEdges {
    bool left, top, right, bottom;
};
constexpr PartEdges kEdges[] = {
    {false, false, false, false},  // outside
    {false, true, false, false},   // top
    {false, false, false, true},   // bottom
    {true, false, false, false},   // left
    {false, false, true, false},   // right
    {true, true, false, false},    // corners
    {false, true, true, false},   {true, false, false, true},
    {false, false, true, true},   {false, false, false, false},  // inside
};

int ToPosition(int pixels) {
    return pixels * CShapeBox::kMaxPosition / CShapeBox::kPixels;
}

int Bounded(double position) {
    return int(qBound(0.0, position, double(CShapeBox::kMaxPosition)));
}

/// One coordinate of all points, from one edge of the box to another place while the farthest point beyond the opposite
/// edge stays.
void Scale(QVector<QPoint> &points, int &(QPoint::*coordinate)(), int oldEdge, int newEdge, int fixed) {
    if (oldEdge == newEdge || oldEdge == fixed) {
        return;
    }
    const double factor = double(newEdge - fixed) / (oldEdge - fixed);
    for (QPoint &point : points) {
        int &value = (point.*coordinate)();
        value = Bounded(fixed + (value - fixed) * factor);
    }
}

}  // namespace

QPoint CShapeBox::ToPixel(const QPoint &position) {
    return QPoint(int(position.x() * kPixelsPerUnit), int(kPixels - position.y() * kPixelsPerUnit));
}

void CShapeBox::Fit(const QVector<QPoint> &positions) {
    box = QRect();
    if (positions.isEmpty()) {
        return;
    }
    QPoint low = ToPixel(positions.first()), high = low;
    for (const QPoint &position : positions) {
        const QPoint pixel = ToPixel(position);
        low = QPoint(qMin(low.x(), pixel.x()), qMin(low.y(), pixel.y()));
        high = QPoint(qMax(high.x(), pixel.x()), qMax(high.y(), pixel.y()));
    }
    box = QRect(low, QSize(high.x() - low.x(), high.y() - low.y()));
}

CShapeBox::Part CShapeBox::PartAt(const QPoint &pixel) const {
    const auto isNear = [](int a, int edge) { return a >= edge - 2 && a <= edge + 1; };
    const int x = pixel.x(), y = pixel.y();
    const bool left = isNear(x, box.left()), right = isNear(x, box.right());
    const bool top = isNear(y, box.top()), bottom = isNear(y, box.bottom());
    const bool inColumns = x >= box.left() && x <= box.right();
    const bool inRows = y >= box.top() && y <= box.bottom();
    if (left && top) {
        return TopLeft;
    }
    if (right && top) {
        return TopRight;
    }
    if (left && bottom) {
        return BottomLeft;
    }
    if (right && bottom) {
        return BottomRight;
    }
    if (inRows && (left || right)) {
        return left ? Left : Right;
    }
    if (inColumns && (top || bottom)) {
        return top ? Top : Bottom;
    }
    return inRows && inColumns ? Inside : Outside;
}

void CShapeBox::BeginDrag(const QPoint &pixel, const QVector<QPoint> &positions) {
    dragged = PartAt(pixel);
    pressPixel = pixel;
    pressBox = box;
    pressPositions = positions;
}

QVector<QPoint> CShapeBox::DragTo(const QPoint &mouse, bool keepProportions) {
    const QPoint pixel(qBound(0, mouse.x(), kEnd), qBound(0, mouse.y(), kEnd));
    QVector<QPoint> points = pressPositions;
    if (dragged == Outside || points.isEmpty()) {
        return points;
    }
    box = pressBox;
    if (dragged == Inside) {
        box.translate(pixel - pressPixel);
        box.moveTopLeft(QPoint(qBound(0, box.left(), qMax(0, kPixels - box.width())),
                               qBound(0, box.top(), qMax(0, kPixels - box.height()))));
        const QPoint way(ToPosition(box.left() - pressBox.left()), ToPosition(pressBox.top() - box.top()));
        for (QPoint &point : points) {
            point = QPoint(Bounded(point.x() + way.x()), Bounded(point.y() + way.y()));
        }
        return points;
    }

    MoveEdges(pixel, keepProportions);
    const auto [leftmost, rightmost] = std::minmax_element(
        pressPositions.begin(), pressPositions.end(), [](const QPoint &a, const QPoint &b) { return a.x() < b.x(); });
    const auto [lowest, highest] = std::minmax_element(pressPositions.begin(), pressPositions.end(),
                                                       [](const QPoint &a, const QPoint &b) { return a.y() < b.y(); });
    const auto toTilt = [](int y) { return kMaxPosition - ToPosition(y); };
    Scale(points, &QPoint::rx, ToPosition(pressBox.left()), ToPosition(box.left()), rightmost->x());
    Scale(points, &QPoint::rx, ToPosition(pressBox.right()), ToPosition(box.right()), leftmost->x());
    Scale(points, &QPoint::ry, toTilt(pressBox.top()), toTilt(box.top()), lowest->y());
    Scale(points, &QPoint::ry, toTilt(pressBox.bottom()), toTilt(box.bottom()), highest->y());
    return points;
}

void CShapeBox::MoveEdges(const QPoint &pixel, bool keepProportions) {
    const PartEdges &edges = kEdges[dragged];
    if (edges.left) {
        box.setLeft(qMin(pixel.x(), box.right() - kMinSize));
    }
    if (edges.right) {
        box.setRight(qMax(pixel.x(), box.left() + kMinSize));
    }
    if (edges.top) {
        box.setTop(qMin(pixel.y(), box.bottom() - kMinSize));
    }
    if (edges.bottom) {
        box.setBottom(qMax(pixel.y(), box.top() + kMinSize));
    }
    if (keepProportions) {
        KeepProportions();
    }
}

/// The dragged corner stays on the line from the opposite corner of the square through where it was at the press. A
/// dragged edge takes the right or the bottom edge with it.
void CShapeBox::KeepProportions() {
    const PartEdges &edges = kEdges[dragged];
    // Distances from that opposite corner
    const auto across = [&](const QRect &rect) { return edges.left ? kPixels - rect.left() : rect.right(); };
    const auto down = [&](const QRect &rect) { return edges.top ? kPixels - rect.top() : rect.bottom(); };
    const int oldAcross = across(pressBox), oldDown = down(pressBox);
    if (oldAcross <= 0 || oldDown <= 0) {
        return;
    }
    int newAcross = across(box), newDown = down(box);
    if (edges.left || edges.right) {
        const int limit = edges.top ? kPixels : kEnd;
        newDown = newAcross * oldDown / oldAcross;
        if (newDown > limit) {
            newDown = limit;
            newAcross = limit * oldAcross / oldDown;
        }
    } else {
        newAcross = newDown * oldAcross / oldDown;
        if (newAcross > kEnd) {
            newAcross = kEnd;
            newDown = kEnd * oldDown / oldAcross;
        }
    }
    if (edges.left) {
        box.setLeft(qMin(kPixels - newAcross, box.right() - kMinSize));
    } else {
        box.setRight(qMax(newAcross, box.left() + kMinSize));
    }
    if (edges.top) {
        box.setTop(qMin(kPixels - newDown, box.bottom() - kMinSize));
    } else {
        box.setBottom(qMax(newDown, box.top() + kMinSize));
    }
}
