/*
 * Checks the editor for pan and tilt shapes: first the box that scales or moves a whole shape,
 * then the grid where single points are dragged, added, removed or made the start. Points are
 * 16-bit values with y running upwards, while the 256 pixels of the grid run down, so one pixel is
 * 256 units. The grid works on the shape through a pointer: its edits show up in the test's own
 * shape, and a test that changes the shape itself calls Refresh afterwards.
 */
#include "common/widgets/editors/pan_tilt_grid.h"

#include <gtest/gtest.h>

#include <QMessageBox>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>

#include "tests/harness/pointer.h"

namespace {

/// Lines between three points: left, right and top of the square.
PanTiltShape Triangle() {
    PanTiltShape shape;
    shape.controls = {{16384, 16384}, {49152, 16384}, {32768, 49152}};
    shape.controlCount = 3;
    return shape;
}
// The points of Triangle() in pixels: 16384 / 256 is 64 from the left, and from the bottom, which
// makes y 256 - 64 = 192.
const QPoint kLeft(64, 192), kRight(192, 192), kTop(128, 64);

void Click(QWidget &widget, const QPoint &point) {
    QTest::mouseClick(&widget, Qt::LeftButton, {}, point);
}

}  // namespace

TEST(ShapeBox, ScalesAgainstTheOppositeEdge) {
    const struct {
        const char *name;
        QPoint press, drag;
        bool keepProportions;
        QVector<QPoint> points;
        int tolerance;
    } cases[] = {
        {"right edge to half the width",
         {191, 128},
         {127, 128},
         false,
         {{16384, 16384}, {32768, 16384}, {24576, 49152}},
         400},
        {"top edge up", {128, 64}, {128, 0}, false, {{16384, 16384}, {49152, 16384}, {32768, 65535}}, 400},
        {"inside, beyond the border",
         {120, 120},
         {250, 120},
         false,
         {{32768, 16384}, {65535, 16384}, {49152, 49152}},
         400},
        {"beside the box", {10, 10}, {50, 50}, false, Triangle().controls, 0},
        {"corner with its proportions",
         {191, 191},
         {95, 250},
         true,
         {{16384, 40960}, {24576, 40960}, {20480, 49152}},
         1300},
    };
    for (const auto &c : cases) {
        CShapeBox box;
        box.Fit(Triangle().controls);
        box.BeginDrag(c.press, Triangle().controls);
        box.DragTo({3, 7}, false);  // where the mouse has been on its way leaves no trace
        const QVector<QPoint> points = box.DragTo(c.drag, c.keepProportions);
        for (int i = 0; i < 3; ++i) {
            EXPECT_NEAR(points[i].x(), c.points[i].x(), c.tolerance) << c.name << ", point " << i;
            EXPECT_NEAR(points[i].y(), c.points[i].y(), c.tolerance) << c.name << ", point " << i;
        }
    }
}

TEST(ShapeBox, ALineIsMovedAndKeepsItsWidth) {
    CShapeBox box;
    const QVector<QPoint> line{{1000, 30000}, {60000, 30000}};
    box.Fit(line);
    // A level line has no height to scale, so a drag at its upper or lower edge moves it: 64
    // pixels up are about 16384.
    for (const int height : {box.Rect().top(), box.Rect().bottom()}) {
        box.BeginDrag({100, height}, line);
        const QVector<QPoint> points = box.DragTo({100, height - 64}, false);
        EXPECT_EQ(points[0], line[0] + QPoint(0, 16383));
        EXPECT_EQ(points[1] - points[0], line[1] - line[0]);
        // The drag has moved the box as well; the next one has to start from the line again.
        box.Fit(line);
    }
    // The end of the line still scales its width: pixel 117 is 117 * 256 = 29952.
    box.BeginDrag(CShapeBox::ToPixel(line[1]), line);
    EXPECT_NEAR(box.DragTo({117, 10}, false)[1].x(), 30000, 300);
}

TEST(ShapeBox, FlatShapesAndTightBoxesStaySound) {
    CShapeBox box;
    const QVector<QPoint> flat{{1000, 30000}, {60000, 30000}};
    box.Fit(flat);
    for (const QPoint &press : {QPoint(3, box.Rect().top()), QPoint(234, box.Rect().bottom())}) {
        box.BeginDrag(press, flat);
        // With no height there is no proportion to keep. What counts here is that a result still
        // comes back.
        EXPECT_EQ(box.DragTo({100, 10}, true).size(), 2);
        EXPECT_NEAR(box.DragTo({100, 10}, false)[0].y(), 30000, 300);
    }
    box.Fit(Triangle().controls);
    box.BeginDrag({64, 128}, Triangle().controls);
    // The left edge is dragged past the right one, but the box neither turns over nor shrinks
    // below this width.
    box.DragTo({250, 128}, false);
    EXPECT_EQ(box.Rect().right() - box.Rect().left(), 10);
}

TEST(PanTiltGrid, DragsPointsSlowlyAndBeyondItsEdge) {
    PanTiltShape shape = Triangle();
    CPanTiltGrid grid(&shape, 0);
    grid.setWindowFlags(Qt::FramelessWindowHint);
    grid.move(300, 300);
    grid.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&grid));
    QSignalSpy changed(&grid, &CPanTiltGrid::positionChanged);

    // Two pixels beside the point are near enough to take it, and the press alone doesn't shift
    // it.
    CPointer::MoveTo(grid.mapToGlobal(kTop + QPoint(2, 2)));
    CPointer::Press();
    EXPECT_EQ(grid.Position(), QPoint(32768, 49152));
    CPointer::MoveBy({50, 0});
    // A point follows the mouse at a tenth of its speed: 50 pixels move it by 5.
    EXPECT_NEAR(shape.controls[2].x(), 32768 + 5 * 256, 2);
    EXPECT_EQ(shape.controls[2].y(), 49152);
    // Another 600 pixels lead the mouse far out of the grid, and the point still goes on for its
    // 60.
    for (int i = 0; i < 10; ++i) {
        CPointer::MoveBy({60, 0});
    }
    EXPECT_NEAR(shape.controls[2].x(), 32768 + 65 * 256, 520);
    CPointer::Release();
    // The pointer is put back on the point, which it had left far behind.
    EXPECT_EQ(grid.mapFromGlobal(QCursor::pos()), CShapeBox::ToPixel(shape.controls[2]));
    EXPECT_GT(changed.count(), 5);
    EXPECT_EQ(shape.controls[0], Triangle().controls[0]);
}

TEST(PanTiltGrid, ModesChooseTheStartAddAndRemove) {
    PanTiltShape shape = Triangle();
    CPanTiltGrid grid(&shape, 0);
    grid.SetMode(CPanTiltGrid::Start);
    Click(grid, kRight);
    EXPECT_EQ(grid.StartIndex(), 1);
    Click(grid, kTop);
    EXPECT_EQ(grid.StartIndex(), 2);
    Click(grid, {5, 5});
    EXPECT_EQ(grid.StartIndex(), 2);

    grid.SetMode(CPanTiltGrid::Add);
    // The nearest line runs from the right point to the top, so the new point becomes number 2 and
    // the top moves on to 3.
    Click(grid, {200, 128});
    ASSERT_EQ(shape.controls.size(), 4);
    EXPECT_NEAR(grid.Position().x(), 51200, 1);
    EXPECT_NEAR(grid.Position().y(), 32767, 1);
    EXPECT_EQ(shape.path.size(), 8);
    EXPECT_EQ(grid.StartIndex(), 3) << "it stays on the top";

    grid.SetMode(CPanTiltGrid::Remove);
    Click(grid, {200, 128});
    EXPECT_EQ(grid.StartIndex(), 2);
    // This removes the start itself, and the first point takes its place.
    Click(grid, kTop);
    ASSERT_EQ(shape.controls.size(), 2);
    EXPECT_EQ(grid.StartIndex(), 0);
    shape.controls = Triangle().controls;
    grid.Refresh();
    grid.SetMode(CPanTiltGrid::Start);
    Click(grid, kTop);
    shape.controls.removeLast();
    grid.Refresh();
    EXPECT_EQ(grid.StartIndex(), 0) << "a new shape has fewer points";
    grid.SetMode(CPanTiltGrid::Remove);
    // Set up before the click, because the click returns only when the message has been closed.
    // Two points are the least a shape keeps.
    QTimer::singleShot(0, [] { qobject_cast<QMessageBox *>(QApplication::activeModalWidget())->accept(); });
    Click(grid, kLeft);
    EXPECT_EQ(shape.controls.size(), 2);
}

TEST(PanTiltGrid, PreviewShowsTheMarkOnTheShape) {
    PanTiltShape shape = Triangle();
    CPanTiltGrid grid(&shape, 0);
    grid.StartPreview();
    grid.MoveCursor(32768, 32768);
    EXPECT_EQ(grid.grab().toImage().pixelColor(128, 128), QColor(240, 40, 40));
    grid.StopPreview();
    EXPECT_NE(grid.grab().toImage().pixelColor(128, 128), QColor(240, 40, 40));
}
