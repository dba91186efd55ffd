/*
 * Checks how CPanTiltShapeGenerator makes control points for a shape and draws a closed path
 * through them. SetShape takes a pointer and writes into the shape itself, including a corrected
 * type and count. Control points that are already there are kept, which lets tests give their own.
 * After inserting or removing points, UpdatePath has to be called to get a new path.
 */
#include "common/effects/pan_tilt_shape.h"

#include <gtest/gtest.h>
#include <QtCore/QRect>

#include <cmath>

namespace {

enum { Random, Lines, Circle, Star, Cross, Flower, Vortex, V8, H8 };
const QPoint kCentre(32767, 32767);
// The shapes lie on a radius of 21845 around the centre: 32767 + 21845 = 54612 and 32767 - 21845 =
// 10922.
const QPoint kRight(54612, 32767), kTop(32767, 54612), kLeft(10922, 32767), kBottom(32767, 10922);

PanTiltShape Make(int type, int controls = 4, int pointsPerControl = 2) {
    PanTiltShape shape;
    shape.type = type;
    shape.controlCount = controls;
    shape.pointsPerControl = pointsPerControl;
    // The generator lives only for this statement; the result stays in the shape it points to.
    CPanTiltShapeGenerator().SetShape(&shape);
    return shape;
}

PanTiltShape MakePath(int type, const QVector<QPoint> &controls, int pointsPerControl) {
    PanTiltShape shape;
    shape.type = type;
    shape.controls = controls;
    shape.pointsPerControl = pointsPerControl;
    CPanTiltShapeGenerator().SetShape(&shape);
    return shape;
}

double DistanceFrom(const QPoint &centre, const QPoint &point) {
    return std::hypot(point.x() - centre.x(), point.y() - centre.y());
}

}  // namespace

TEST(PanTiltShape, EachShapeHasItsControlPoints) {
    struct Case {
        int type;
        QVector<QPoint> controls;
    } const cases[] = {
        {Lines, {kRight, kTop, kLeft, kBottom}},
        {Circle, {kRight, kTop, kLeft, kBottom}},
        {Star, {kRight, kTop, kBottom, kLeft}},
        {Cross, {kRight, kCentre, kTop, kCentre, kLeft, kCentre, kBottom, kCentre}},
        {Flower, {kRight, kCentre, kTop, kCentre, kLeft, kCentre, kBottom, kCentre}},
        {V8, {{32767, 32767}, {32767, 10922}, {32767, 32767}, {32767, 54612}}},
        {H8, {{32767, 32767}, {10922, 32767}, {32767, 32767}, {54612, 32767}}},
    };
    for (const Case &row : cases) {
        const PanTiltShape shape = Make(row.type);
        ASSERT_EQ(shape.controls.size(), row.controls.size()) << row.type;
        // The count follows the points really made: four asked for become eight where the centre
        // lies between the corners.
        EXPECT_EQ(shape.controlCount, row.controls.size());
        EXPECT_EQ(shape.path.size(), 2 * row.controls.size());
        for (int i = 0; i < row.controls.size(); ++i) {
            EXPECT_LE((shape.controls[i] - row.controls[i]).manhattanLength(), 1) << row.type << " point " << i;
        }
    }
}

TEST(PanTiltShape, StarsVisitTheCornersInTheirOrder) {
    struct Case {
        int count;
        QVector<int> corners;
    } const cases[] = {{5, {0, 2, 4, 1, 3}}, {6, {0, 1, 4, 5, 2, 3}}, {8, {0, 3, 6, 1, 4, 7, 2, 5}}};
    for (const Case &row : cases) {
        const PanTiltShape star = Make(Star, row.count), circle = Make(Circle, row.count);
        for (int i = 0; i < row.count; ++i) {
            EXPECT_LE((star.controls[i] - circle.controls[row.corners[i]]).manhattanLength(), 2)
                << row.count << " " << i;
        }
    }
}

TEST(PanTiltShape, VortexAndUnknownTypesAndOddCounts) {
    const PanTiltShape vortex = Make(Vortex);
    ASSERT_EQ(vortex.controls.size(), 16);
    EXPECT_EQ(vortex.controls[0], vortex.controls[3]);
    EXPECT_NEAR(DistanceFrom(kCentre, vortex.controls[1]), 10922, 2);
    // An eight needs an even number of points, so 5 become 4.
    EXPECT_EQ(Make(V8, 5).controls.size(), 4);

    const PanTiltShape random = Make(12);
    EXPECT_EQ(random.type, Random);
    for (const QPoint &point : random.controls) {
        // QRect counts both edges, so a width of 43691 from 10922 ends at 54612.
        EXPECT_TRUE(QRect(10922, 10922, 43691, 43691).contains(point));
    }

    const PanTiltShape single = Make(Circle, 1);
    EXPECT_TRUE(single.controls.isEmpty());
    EXPECT_TRUE(single.path.isEmpty());
}

TEST(PanTiltShape, StraightPathsCutFractions) {
    const PanTiltShape shape = MakePath(Lines, {{0, 0}, {10, 5}, {10, 0}}, 2);
    // It is the way from the start that is cut, not the position: from 5 down to 0, half of -5 is
    // -2.5, cut to -2, which gives 3. The last segment leads back to the first point.
    EXPECT_EQ(shape.path, (QVector<QPoint>{{0, 0}, {5, 2}, {10, 5}, {10, 3}, {10, 0}, {5, 0}}));
}

TEST(PanTiltShape, ACircleIsRoundAndPassesItsControlPoints) {
    // Two points alone don't determine a circle, but the path must be round for them as well.
    for (const int controls : {2, 3, 4, 7}) {
        const PanTiltShape circle = Make(Circle, controls, 8);
        ASSERT_EQ(circle.path.size(), controls * 8);
        for (int i = 0; i < circle.path.size(); ++i) {
            EXPECT_NEAR(DistanceFrom(kCentre, circle.path[i]), 21845, 8) << controls << " point " << i;
            const double step = DistanceFrom(circle.path[i], circle.path[(i + 1) % circle.path.size()]);
            // The chord between neighbours on an even circle; for 32 points it is about 4282. The
            // modulo above includes the step from the last point to the first.
            EXPECT_NEAR(step, 2 * 21845 * std::sin(3.14159265 / circle.path.size()), 40) << controls << " point " << i;
        }
        EXPECT_LE((circle.path[8] - circle.controls[1]).manhattanLength(), 8);
    }
}

TEST(PanTiltShape, WhereTheTurnChangesAnSLeadsThroughTheMiddle) {
    // A zigzag turns the other way at each inner point, so the bend has to change between two of
    // them.
    const QVector<QPoint> controls{{10000, 20000}, {20000, 30000}, {30000, 20000}, {40000, 30000}, {50000, 20000}};
    const PanTiltShape shape = MakePath(Flower, controls, 4);
    // Between the second and the third point: its halves are each other's image, and the point between them is the
    // mean of its neighbours.
    const QPoint *segment = shape.path.constData() + 4;
    const QPoint middle(25000, 25000);
    EXPECT_LE((segment[1] + segment[3] - 2 * middle).manhattanLength(), 1);
    EXPECT_EQ(segment[2], (QPoint((segment[1].x() + segment[3].x()) / 2, (segment[1].y() + segment[3].y()) / 2)));
    for (int i = 0; i < controls.size(); ++i) {
        EXPECT_LE((shape.path[i * 4] - controls[i]).manhattanLength(), 4) << i;
    }
}

TEST(PanTiltShape, PointsInALineAreJoinedStraight) {
    // No circle passes through three points in a line, so the path has to be straight there, also
    // on the way back from the last point to the first.
    const PanTiltShape shape = MakePath(Circle, {{10000, 10000}, {20000, 20000}, {40000, 40000}}, 2);
    EXPECT_EQ(shape.path[1], QPoint(15000, 15000));
    EXPECT_EQ(shape.path[5], QPoint(25000, 25000));
    // Almost in a line: the circle is far larger than the square.
    const PanTiltShape flat = MakePath(Circle, {{0, 0}, {32767, 32768}, {65535, 65535}}, 4);
    for (const QPoint &point : flat.path) {
        EXPECT_LE(std::abs(point.x() - point.y()), 600);
    }
}

TEST(PanTiltShape, ControlPointsAreInsertedAfterTheNearestOne) {
    CPanTiltShapeGenerator generator;
    // Without a shape, inserting gives -1 and removing does nothing.
    EXPECT_EQ(generator.InsertControlPoint({1, 1}), -1);
    generator.RemoveControlPoint(0);

    PanTiltShape shape = Make(Lines);
    generator.SetShape(&shape);
    // The nearest point is the left one at index 2, so the new one gets index 3.
    EXPECT_EQ(generator.InsertControlPoint({12000, 30000}), 3);
    EXPECT_EQ(shape.controls[3], QPoint(12000, 30000));
    EXPECT_EQ(shape.controlCount, 5);
    // Until UpdatePath runs, the path has its new length, 5 * 2, but all its points are zero.
    EXPECT_EQ(shape.path, QVector<QPoint>(10));
    generator.UpdatePath();
    EXPECT_EQ(shape.path[6], QPoint(12000, 30000));
    generator.RemoveControlPoint(3);
    EXPECT_EQ(shape.controls, Make(Lines).controls);
    // Only indices 0 to 3 exist now, so this must change nothing.
    generator.RemoveControlPoint(4);
    EXPECT_EQ(shape.controlCount, 4);

    for (int i = 0; i < 4; ++i) {
        generator.RemoveControlPoint(0);
    }
    generator.UpdatePath();
    // An empty shape takes the new point as its first.
    EXPECT_EQ(generator.InsertControlPoint({1, 1}), 0);
}

TEST(PanTiltShape, NumbersOfADamagedFileGiveNoEndlessPath) {
    // The product of the two large counts doesn't fit into an int, so the limit must hold before
    // anything is multiplied or reserved.
    for (const int count : {-5, 0, 2000000000}) {
        for (int type = -1; type < 10; ++type) {
            EXPECT_LE(Make(type, count, count).path.size(), 65536);
        }
    }
}

TEST(PanTiltShapes, AdjustTheChosenNumberOfPoints) {
    const struct {
        // The types are the numbers of the enum above. Eights are rounded down to an even number
        // but get at least 4: 7 becomes 6, and 3 becomes 4. A circle is raised from 2 to 4 here,
        // though the generator itself also draws one with 2.
        int type, chosen, points;
    } cases[] = {{1, 2, 2}, {2, 2, 4}, {2, 7, 7}, {7, 7, 6}, {7, 3, 4}, {8, 17, 16}, {6, 3, 4}, {3, 3, 3}};
    for (const auto &c : cases) {
        EXPECT_EQ(AdjustPointCount(c.type, c.chosen), c.points) << c.type;
    }
}
