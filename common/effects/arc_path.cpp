#include "common/effects/arc_path.h"

#include <QtCore/QPointF>
#include <cmath>
#include <optional>

#include "common/effects/fixture_spread.h"

namespace {

// Coordinates are cut to whole numbers wherever a point results, so that both programs draw the same path.

QPoint Clamp(double x, double y) {
    return {int(qBound<double>(0, x, kPanTiltSide)), int(qBound<double>(0, y, kPanTiltSide))};
}

double Distance(const QPoint &a, const QPoint &b) {
    return std::hypot(double(b.x()) - a.x(), double(b.y()) - a.y());
}

QPoint Middle(const QPoint &a, const QPoint &b) {
    return {int(b.x() + (a.x() - b.x()) * 0.5), int(b.y() + (a.y() - b.y()) * 0.5)};
}

QPoint HalfWay(const QPoint &a, const QPoint &b) {
    return {(a.x() + b.x()) / 2, (a.y() + b.y()) / 2};
}

/// 0 to 2 pi, of a point on a circle.
double Angle(const QPointF &centre, const QPoint &point, double radius) {
    const double angle = std::acos(qBound(-1.0, (point.x() - centre.x()) / radius, 1.0));
    return point.y() < centre.y() ? 2 * M_PI - angle : angle;
}

/// The line of all points that are as far from a as from b.
struct Bisector {
    double slope, intercept;
};

std::optional<Bisector> GetBisector(const QPoint &a, const QPoint &b) {
    if (a.y() == b.y()) {
        return {};
    }
    const QPoint middle = Middle(a, b);
    const double slope = double(b.x() - a.x()) / (a.y() - b.y());
    return Bisector{slope, middle.y() - slope * middle.x()};
}

/// Positive when the way from a over b to c turns left on a plane whose y axis points up.
double Turn(const QPoint &a, const QPoint &b, const QPoint &c) {
    return double(b.x() - a.x()) * (c.y() - a.y()) - double(b.y() - a.y()) * (c.x() - a.x());
}

/// The radius of the circle through three points, with the sign of their turn; 0 when they lie in a line.
double GetSignedRadius(const QPoint &a, const QPoint &b, const QPoint &c) {
    const double turn = Turn(a, b, c);
    if (turn == 0) {
        return 0;
    }
    const std::optional<Bisector> ab = GetBisector(a, b), bc = GetBisector(b, c), ac = GetBisector(a, c);
    for (const auto &[first, second] : {std::pair{bc, ac}, std::pair{ab, ac}, std::pair{ab, bc}}) {
        if (!first || !second || first->slope == second->slope) {
            continue;
        }
        const double x = std::trunc((second->intercept - first->intercept) / (first->slope - second->slope));
        const double y = std::trunc(first->intercept + first->slope * x);
        const double radius = std::hypot(a.x() - x, a.y() - y);
        return turn > 0 ? radius : -radius;
    }
    return 0;
}

/// The centre of the arc with this radius from a to b; its sign says to which side the arc bends. Whole numbers, but an
/// almost straight arc has its centre far beyond the range of int.
std::optional<QPointF> GetArcCentre(const QPoint &a, const QPoint &b, double radius) {
    const double distance = Distance(a, b);
    const double square = radius * radius - distance * distance / 4;
    if (square <= 0) {
        return {};
    }
    const double height = std::sqrt(square);
    const QPoint middle = Middle(a, b);
    const std::optional<Bisector> line = GetBisector(a, b);
    if (!line) {
        const bool isAbove = (radius > 0 && b.x() < a.x()) || (radius < 0 && a.x() < b.x());
        return QPointF(middle.x(), std::trunc(isAbove ? middle.y() - height : middle.y() + height));
    }
    double offset = std::abs(std::cos(std::atan(line->slope)) * height);
    if (line->intercept + line->slope * a.x() > a.y()) {
        offset = -offset;
    }
    if (radius < 0) {
        offset = -offset;
    }
    const double x = std::trunc(middle.x() + offset);
    return QPointF(x, std::trunc(x * line->slope + line->intercept));
}

void MakeStraightSegment(const QPoint &from, const QPoint &to, int count, QPoint *points) {
    for (int i = 0; i < count; ++i) {
        points[i] = Clamp(from.x() + qint64(i) * (to.x() - from.x()) / count,
                          from.y() + qint64(i) * (to.y() - from.y()) / count);
    }
}

/// A circle with the two points at its opposite ends.
void MakeCirclePath(const QVector<QPoint> &controls, QVector<QPoint> &path) {
    const QPoint centre = Middle(controls[0], controls[1]);
    const double radius = Distance(centre, controls[0]);
    const double start = radius != 0 ? Angle(centre, controls[0], radius) : 0;
    for (int i = 0; i < path.size(); ++i) {
        const double angle = i * 2 * M_PI / path.size() + start;
        path[i] = Clamp(centre.x() + radius * std::cos(angle), centre.y() + radius * std::sin(angle));
    }
}

/// The part of the path from control point `index` to the next one.
void MakeArcSegment(const QVector<QPoint> &controls, int index, QVector<QPoint> &path) {
    const int count = controls.size(), perControl = path.size() / count;
    const auto control = [&controls, count](int i) { return controls[WrapFrame(i, count)]; };
    const QPoint from = control(index), to = control(index + 1);

    double before = GetSignedRadius(control(index - 1), from, to);
    double after = GetSignedRadius(from, to, control(index + 2));
    if (after == 0) {
        after = before;
    }
    if (before == 0) {
        before = after;
    }
    double radius = (std::abs(before) + std::abs(after)) / 2;
    if (before < 0) {
        radius = -radius;
    }

    // Where the direction of the turn changes, half an arc leads to the middle, and the other half is the same one
    // turned round.
    const bool isBent = before * after < 0;
    const QPoint target = isBent ? Middle(from, to) : to;
    const double steps = isBent ? perControl * 0.5 : perControl;
    if (isBent) {
        radius /= 2;
    }

    const std::optional<QPointF> centre = radius != 0 ? GetArcCentre(from, target, radius) : std::nullopt;
    if (!centre) {
        MakeStraightSegment(from, to, perControl, path.data() + index * perControl);
        return;
    }
    const double length = std::abs(radius);
    const double start = Angle(*centre, from, length);
    double sweep = Angle(*centre, target, length) - start;
    if (radius > 0 && sweep < 0) {
        sweep += 2 * M_PI;
    }
    if (radius < 0 && sweep > 0) {
        sweep -= 2 * M_PI;
    }
    for (int i = 0; i < steps; ++i) {
        const double angle = start + i * sweep / steps;
        const double x = std::trunc(centre->x() + length * std::cos(angle));
        const double y = std::trunc(centre->y() + length * std::sin(angle));
        path[WrapFrame(index * perControl + i, path.size())] = Clamp(x, y);
        if (isBent) {
            path[WrapFrame((index + 1) * perControl - i, path.size())] = Clamp(2 * target.x() - x, 2 * target.y() - y);
        }
    }
}

}  // namespace

void MakeStraightPath(const QVector<QPoint> &controls, QVector<QPoint> &path) {
    const int count = controls.size(), perControl = path.size() / count;
    for (int i = 0; i < count; ++i) {
        MakeStraightSegment(controls[i], controls[(i + 1) % count], perControl, path.data() + i * perControl);
    }
}

void MakeArcPath(const QVector<QPoint> &controls, QVector<QPoint> &path) {
    path.fill({0, 0});
    if (controls.size() == 2) {
        MakeCirclePath(controls, path);
        return;
    }
    // The closing segment comes first: the second half of an S also writes the point after its segment.
    const int count = controls.size();
    for (int i = 0; i < count; ++i) {
        MakeArcSegment(controls, WrapFrame(i - 1, count), path);
    }

    // The middle of an S can be left out.
    const int points = path.size();
    for (int i = 0; i < points; ++i) {
        if (path[i].isNull()) {
            path[i] = HalfWay(path[WrapFrame(i + 1, points)], path[WrapFrame(i - 1, points)]);
        }
    }
}
