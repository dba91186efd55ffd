/*
 * Scales or moves the points of a shape while the mouse pulls at the box around them. Fit turns
 * positions into a pixel box, BeginDrag keeps that box and the shape as they are at the press, and
 * DragTo works out each new shape from these two, so rounding doesn't add up over a long drag. Fit
 * has to come before BeginDrag, which looks up the part in the box. Pixel y grows downwards but
 * tilt upwards, so y is turned round wherever they meet.
 */
#include "common/widgets/editors/shape_box.h"

#include <algorithm>
#include <limits>

namespace {

/// Slightly less than it should be, so that the largest pan still has a pixel.
constexpr double kPixelsPerUnit = 65537.0 / 16777216.0;
constexpr int kEnd = CShapeBox::kPixels - 1;
constexpr int kThin = 6;  // pixels; the edges leave nothing between them

int ToPosition(int pixels) {
    return pixels * CShapeBox::kMaxPosition / CShapeBox::kPixels;
}

int Bounded(double position) {
    return int(qBound(0.0, position, double(CShapeBox::kMaxPosition)));
}

/// One coordinate of all points, from one edge of the box to another place while the farthest point beyond the opposite
/// edge stays.
void Scale(QVector<QPoint> &points, int &(QPoint::*coordinate)(), int oldEdge, int newEdge, int fixed) {
    // An edge that stayed changes nothing, and one at the fixed value would divide by zero below.
    if (oldEdge == newEdge || oldEdge == fixed) {
        return;
    }
    // From edge 100 to 50 with 200 fixed the factor is 1.5, so a point at 150 goes to 125.
    const double factor = double(newEdge - fixed) / (oldEdge - fixed);
    for (QPoint &point : points) {
        int &value = (point.*coordinate)();
        value = Bounded(fixed + (value - fixed) * factor);
    }
}

}  // namespace

QPoint CShapeBox::ToPixel(const QPoint &position) {
    // Tilt 65535 gives y 0, but tilt 0 gives y 256, one below the last row.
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
    // The size is the plain difference: one point gives 0, and pixels 100 to 200 give width 100
    // and right() 199.
    box = QRect(low, QSize(high.x() - low.x(), high.y() - low.y()));
}

RectPart CShapeBox::PartAt(const QPoint &pixel) const {
    const RectPart part = ::PartAt(box, pixel);
    if (part == RectPart::Outside) {
        return part;
    }
    // The true box has already decided whether the press counts; the widened one only decides
    // which part it takes.
    const int beside = box.width() < kThin ? kMinEdgeDistance : 0;
    const int above = box.height() < kThin ? kMinEdgeDistance : 0;
    return ::PartAt(box.adjusted(-beside, -above, beside, above), pixel);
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
    if (dragged == RectPart::Outside || points.isEmpty()) {
        return points;
    }
    box = pressBox;
    if (dragged == RectPart::Inside) {
        box.translate(pixel - pressPixel);
        // The size stays and only the place is limited. qMax keeps the range valid for a box
        // larger than the square.
        box.moveTopLeft(QPoint(qBound(0, box.left(), qMax(0, kPixels - box.width())),
                               qBound(0, box.top(), qMax(0, kPixels - box.height()))));
        const QPoint way(ToPosition(box.left() - pressBox.left()), ToPosition(pressBox.top() - box.top()));
        for (QPoint &point : points) {
            point = QPoint(Bounded(point.x() + way.x()), Bounded(point.y() + way.y()));
        }
        return points;
    }

    MoveEdges(pixel, keepProportions);
    // Taken from the shape at the press, which Scale doesn't touch, so one call can't shift the
    // fixed value of the next.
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
    DragEdges(box, dragged, pixel);
    if (keepProportions) {
        KeepProportions();
    }
}

/// The dragged corner stays on the line from the opposite corner of the square through where it was at the press. A
/// dragged edge takes the right or the bottom edge with it.
void CShapeBox::KeepProportions() {
    const RectEdges &edges = EdgesOf(dragged);
    // Distances from that opposite corner
    const auto across = [&](const QRect &rect) { return edges.left ? kPixels - rect.left() : rect.right(); };
    const auto down = [&](const QRect &rect) { return edges.top ? kPixels - rect.top() : rect.bottom(); };
    const int oldAcross = across(pressBox), oldDown = down(pressBox);
    if (oldAcross <= 0 || oldDown <= 0) {
        return;
    }
    int newAcross = across(box), newDown = down(box);
    if (edges.left || edges.right) {
        // The top edge may reach 0, which is 256 from below; the bottom edge ends at 255.
        const int limit = edges.top ? kPixels : kEnd;
        // The mouse's x alone decides, for corners too. With right 100 and bottom 50 at the press,
        // a drag to 200 puts the bottom at 100.
        newDown = newAcross * oldDown / oldAcross;
        // With right 100 and bottom 200, a drag to 250 asks for 500: the bottom stops at 255 and
        // the right edge at 127.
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
    // The proportions may bring an edge too close to the one that stays, so the least distance is
    // applied again.
    if (edges.left) {
        box.setLeft(qMin(kPixels - newAcross, box.right() - kMinEdgeDistance));
    } else {
        box.setRight(qMax(newAcross, box.left() + kMinEdgeDistance));
    }
    if (edges.top) {
        box.setTop(qMin(kPixels - newDown, box.bottom() - kMinEdgeDistance));
    } else {
        box.setBottom(qMax(newDown, box.top() + kMinEdgeDistance));
    }
}
