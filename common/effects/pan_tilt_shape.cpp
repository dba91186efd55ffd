/*
 * Places the control points of a shape by formula or at random and has the path through them
 * computed. SetShape attaches a shape; GenerateShape replaces its control points and continues
 * with UpdatePath, which sizes the path in ResizePath and fills it with arcs or straight lines.
 * Inserting and removing points only resizes the path, which leaves it zeroed, so UpdatePath has
 * to follow once the editing is done.
 */
#include "common/effects/pan_tilt_shape.h"

#include <QtCore/QRandomGenerator>
#include <QtCore/QString>
#include <algorithm>
#include <array>
#include <cmath>

#include "common/effects/arc_path.h"

namespace {

constexpr int kSide = kPanTiltSide;
constexpr int kRadius = kSide / 3;
constexpr int kMaxControls = 4096;
// Limits the whole path, not the stretch between two control points; ResizePath divides it among
// them.
constexpr int kMaxPathPoints = 65536;

// The order counts: the values are those stored in PanTiltShape::type, they index the names in
// GetPanTiltShapeName, and UpdatePath tests the range from Flower to H8.
enum ShapeType { Random, Lines, Circle, Star, Cross, Flower, Vortex, V8, H8 };

QPoint CirclePoint(double angle, int radius = kRadius) {
    return {int(kSide * 0.5 + radius * std::cos(angle)), int(kSide * 0.5 + radius * std::sin(angle))};
}

QVector<QPoint> MakeRandom(int count) {
    const auto draw = [] {
        return kSide / 2 - kRadius + int(QRandomGenerator::global()->generateDouble() * 2 * kRadius);
    };
    QVector<QPoint> points;
    for (int i = 0; i < count; ++i) {
        const int x = draw();
        points.append({x, draw()});
    }
    return points;
}

/// Which corner of a regular polygon the star visits at its point number `index`, in corners.
double StarCorner(int index, int count) {
    // Every second corner: 5 points give 0, 2, 4, 6, 8, which are the corners 0, 2, 4, 1, 3.
    // Results past the last corner need no wrapping, since they only become angles.
    if (count % 2 != 0) {
        return index * 2.0;
    }
    // Steps of two would return to the start after two points, so the order is fixed: side,
    // diagonal, side, diagonal.
    if (count == 4) {
        return std::array<int, 4>{0, 1, 3, 2}[size_t(index)];
    }
    // 3 and 8 have no common divisor, so steps of three reach all eight corners: 0, 3, 6, 1, 4, 7,
    // 2, 5.
    if (count == 8) {
        return index * 3.0;
    }
    // Goes one corner on and then half way round, in turn: 6 points give 0, 1, 4, 5, 8, 9, which
    // are the corners 0, 1, 4, 5, 2, 3.
    return (index + 1) / 2 + index / 2 * (count / 2);
}

QVector<QPoint> MakeRound(ShapeType type, int count) {
    const double angle = 2 * M_PI / count;
    QVector<QPoint> points;
    for (int i = 0; i < count; ++i) {
        points.append(CirclePoint(angle * (type == Star ? StarCorner(i, count) : i)));
        // Back to the centre after each outer point, so 4 points become 8. Cross and Flower get
        // the same control points; only the straight or curved path in UpdatePath tells them
        // apart.
        if (type == Cross || type == Flower) {
            points.append({kSide / 2, kSide / 2});
        }
        if (type != Vortex) {
            continue;
        }
        // From the outer point to two points at half the radius, half a corner ahead and half a
        // corner behind, then out again. That makes four control points for each corner.
        points.append(CirclePoint(angle * i + angle / 2, kRadius / 2));
        points.append(CirclePoint(angle * i - angle / 2, kRadius / 2));
        points.append(CirclePoint(angle * i));
    }
    return points;
}

/// Two loops that meet in the centre and run in opposite directions: one above the other, or side by side.
QVector<QPoint> MakeEight(ShapeType type, int count) {
    // Both loops get the same number of points, so an odd count loses one: 5 gives 4.
    const int half = count / 2;
    QVector<QPoint> points;
    for (int i = 0; i < 2 * half; ++i) {
        const bool second = i >= half;
        // The start angle puts the first point of each loop in the centre of the square. The
        // second loop subtracts the turn and so runs the other way.
        const double turn = (i % half) * 2 * M_PI / half + (type == V8 ? M_PI / 2 : 0);
        const double angle = !second ? turn : (type == V8 ? 2 * M_PI : M_PI) - turn;
        const double wide = type == V8 ? std::cos(angle) : std::sin(angle);
        const double narrow = type == V8 ? std::sin(angle) : std::cos(angle);
        const int along = int(kSide * 0.5 + kRadius * wide);
        // With the radius at a third of the side, the inner end of either loop lies at 0.25 + 0.75
        // / 3 = 0.5 of the side, give or take rounding. Another radius would pull the loops apart
        // or make them overlap.
        const int across = int(second ? 0.75 * kSide + 0.5 * kRadius * narrow - 0.25 * kRadius
                                      : 0.25 * kSide + 0.5 * kRadius * narrow + 0.25 * kRadius);
        points.append(type == V8 ? QPoint(along, across) : QPoint(across, along));
    }
    return points;
}

}  // namespace

QString GetPanTiltShapeName(int type) {
    static const char *const names[] = {"Random", "Lines", "Circle", "Star", "Cross", "Flower", "Vortex", "V8", "H8"};
    return QString::fromLatin1(type >= Random && type <= H8 ? names[type] : "Pan Tilt");
}

const QVector<PanTiltShapeChoice> &PanTiltShapeChoices() {
    static const QVector<PanTiltShapeChoice> choices{{Lines, Text::Lines, 4},
                                                     {Circle, Text::Circle, 4},
                                                     {V8, {}, 16},
                                                     {H8, {}, 16},
                                                     {Random, Text::Random, 5},
                                                     {Star, Text::Star, 5},
                                                     {Cross, Text::Cross, 4},
                                                     {Flower, Text::Flower, 4},
                                                     {Vortex, Text::Vortex, 4}};
    return choices;
}

int AdjustPointCount(int shapeType, int points) {
    switch (shapeType) {
        case Circle:
        case Flower:
        case Vortex:
            return qMax(4, points);
        case V8:
        case H8:
            // 17 becomes 16, and 3 becomes 2 and then 4.
            return qMax(4, points - points % 2);
        default:
            return points;
    }
}

void CPanTiltShapeGenerator::SetShape(PanTiltShape *shape) {
    this->shape = shape;
    if (!shape) {
        return;
    }
    if (shape->controls.isEmpty()) {
        GenerateShape();
    } else {
        UpdatePath();
    }
}

void CPanTiltShapeGenerator::GenerateShape() {
    if (!shape || shape->controlCount < 2) {
        return;
    }
    // The limit holds for the points asked for, before the extra ones: a vortex can still reach 4
    // x 4096 = 16384.
    const int count = std::min(shape->controlCount, kMaxControls);
    // An unknown type is changed in the shape itself, so UpdatePath sees the same type as the
    // generator.
    if (shape->type < Random || shape->type > H8) {
        shape->type = Random;
    }
    const auto type = ShapeType(shape->type);
    if (type == Random) {
        shape->controls = MakeRandom(count);
    } else {
        shape->controls = type == V8 || type == H8 ? MakeEight(type, count) : MakeRound(type, count);
    }
    // The number really made: a vortex asked for 4 points has 16 from here on.
    shape->controlCount = shape->controls.size();
    UpdatePath();
}

void CPanTiltShapeGenerator::ResizePath() {
    const int controls = shape->controls.size();
    // 16384 control points leave room for 4 path points each, whatever pointsPerControl says. At
    // least one each remains, even if that exceeds the limit. Without control points the path
    // becomes empty. The callers have checked that there is a shape.
    const int most = controls ? kMaxPathPoints / controls : 0;
    shape->path.fill({0, 0}, controls * qBound(1, shape->pointsPerControl, std::max(most, 1)));
}

void CPanTiltShapeGenerator::UpdatePath() {
    if (!shape) {
        return;
    }
    ResizePath();
    if (shape->path.isEmpty()) {
        return;
    }
    // Circle, Flower, Vortex, V8 and H8 are curved; Random, Lines, Star and Cross are straight.
    const bool isCurved = shape->type == Circle || (shape->type >= Flower && shape->type <= H8);
    if (isCurved) {
        MakeArcPath(shape->controls, shape->path);
    } else {
        MakeStraightPath(shape->controls, shape->path);
    }
}

int CPanTiltShapeGenerator::InsertControlPoint(const QPoint &point) {
    if (!shape) {
        return -1;
    }
    // Distances are compared on a coarse grid.
    const auto distance = [&point](const QPoint &control) {
        // Within 0 to 65535 the quotient is 127 at most, so the sum of squares stays small;
        // squares of the full distances would overflow an int. Among points that are equally near
        // on this grid, the first wins.
        const int x = std::abs(point.x() - control.x()) / 512, y = std::abs(point.y() - control.y()) / 512;
        return x * x + y * y;
    };
    const auto &controls = shape->controls;
    const auto nearest =
        std::min_element(controls.begin(), controls.end(),
                         [&distance](const QPoint &a, const QPoint &b) { return distance(a) < distance(b); });
    // Taken before the insertion, which may move the points and invalidate the iterator.
    const int index = controls.isEmpty() ? 0 : int(nearest - controls.begin()) + 1;
    shape->controls.insert(index, point);
    shape->controlCount = shape->controls.size();
    ResizePath();
    return index;
}

void CPanTiltShapeGenerator::RemoveControlPoint(int index) {
    if (!shape || index < 0 || index >= shape->controls.size()) {
        return;
    }
    shape->controls.remove(index);
    shape->controlCount = shape->controls.size();
    ResizePath();
}
