/*
 * Drags rectangles and presses zones with synthetic mouse events and compares the resulting areas
 * and values. Drag() sends its events straight to the widget, so they may lie outside it and the
 * selector needn't be shown. An area keeps its share of the picture when the widget is resized, so
 * the expected rectangles follow from each new size.
 */
#include "common/widgets/pictures/select_area.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

#include "common/widgets/pictures/direction_pad.h"

namespace {

// Both corners belong to the rectangle: 100, 75 to 299, 224 is 200 by 150.
QRect Corners(int left, int top, int right, int bottom) {
    return QRect(QPoint(left, top), QPoint(right, bottom));
}

void Drag(QWidget &widget, const QPoint &from, const QPoint &to) {
    const auto send = [&widget](QEvent::Type type, const QPoint &at) {
        QMouseEvent event(type, at, widget.mapToGlobal(at), Qt::LeftButton, Qt::LeftButton, {});
        QApplication::sendEvent(&widget, &event);
    };
    send(QEvent::MouseButtonPress, from);
    send(QEvent::MouseMove, to + QPoint(10, 10));  // or it would be no drag where it ends on its start
    send(QEvent::MouseMove, to);
    send(QEvent::MouseButtonRelease, to);
}

TEST(SelectArea, IsDraggedByItsParts) {
    const struct {
        QPoint from, to;
        QRect area;
    } cases[] = {
        {{299, 150}, {50, 150}, Corners(100, 75, 110, 224)},   // an edge stops before the opposite one
        {{100, 75}, {40, 30}, Corners(40, 30, 299, 224)},      // a corner
        {{200, 150}, {900, -500}, Corners(200, 0, 399, 149)},  // the whole stays in the widget
        {{20, 20}, {60, 50}, QRect(20, 20, 40, 30)},           // a new one
        {{20, 20}, {20, 20}, QRect(20, 20, 0, 0)},             // back on its start
    };
    for (const auto &one : cases) {
        CSelectAreaCtrl selector;
        selector.resize(400, 300);
        QSignalSpy changed(&selector, &CSelectAreaCtrl::areaChanged);
        Drag(selector, one.from, one.to);
        EXPECT_EQ(changed.count(), 0) << "not selecting yet";
        selector.SetSelecting(true);
        // Selecting starts with the middle half of the 400 by 300 widget.
        EXPECT_EQ(selector.Area(), Corners(100, 75, 299, 224));
        Drag(selector, one.from, one.to);
        EXPECT_EQ(selector.Area(), one.area) << one.from.x();
        EXPECT_EQ(changed.count(), 1);
    }
}

TEST(SelectArea, KeepsItsShareOfTheWidget) {
    CSelectAreaCtrl selector;
    selector.show();
    selector.resize(400, 300);
    selector.SetArea(QRect(50, 30, 100, 60), QRect(0, 0, 200, 150));
    EXPECT_TRUE(selector.IsSelecting());
    EXPECT_EQ(selector.Area(), QRect(100, 60, 200, 120));
    // Halves the width to 100, so at twice the size the area is 200 wide. The small size in
    // between must not leave rounding errors behind.
    Drag(selector, {299, 100}, {199, 100});  // what the user made of it counts, not what it was
    for (const QSize &size : {QSize(37, 41), QSize(800, 600)}) {
        selector.resize(size);
    }
    EXPECT_EQ(selector.Area(), QRect(200, 120, 200, 240));

    selector.SetArea(QRect(0, 0, 10, 10), QRect());
    EXPECT_FALSE(selector.IsSelecting());
    EXPECT_FALSE(selector.Area().isValid());
}

TEST(SelectArea, StaysOnItsPartOfThePicture) {
    struct : CSelectAreaCtrl {
        using CSelectAreaCtrl::SetPictureSize;
    } selector;
    selector.show();
    selector.resize(600, 400);
    selector.SetArea(QRect(100, 200, 200, 200), QRect(0, 0, 400, 600));
    selector.SetPictureSize({50, 50});  // it was loaded meanwhile
    // In the 400 by 600 place the square picture takes 400 by 400 with 100 free above it, so the
    // area is its middle half. In 600 by 400 the 100 are free at the left instead: x is 100 + 400
    // / 4 = 200 and y is 400 / 4 = 100.
    EXPECT_EQ(selector.Area(), QRect(200, 100, 200, 200));
    selector.resize(300, 800);
    EXPECT_EQ(selector.Area(), QRect(75, 325, 150, 150));

    selector.SetArea({}, {});
    selector.SetSelecting(true);
    EXPECT_EQ(selector.Area(), QRect(75, 325, 150, 150)) << "at first the middle";
}

TEST(DirectionPad, GivesTheFirstZoneAtThePointer) {
    const QVector<DirZone> zones{{QRect(0, 0, 20, 20), 1}, {QRect(10, 0, 40, 20), 2}};
    CDirectionPad pad(
        {60, 20}, zones, [](int) { return QPixmap(); }, 0);
    QSignalSpy picked(&pad, &CDirectionPad::valuePicked);
    const auto press = [&pad](int x) {
        QTest::mousePress(&pad, Qt::LeftButton, {}, QPoint(x, 10));
        return pad.Value();
    };
    EXPECT_EQ(press(55), 0);
    // x = 15 lies in both zones, and the first in the list wins. A second press there changes
    // nothing and isn't reported.
    EXPECT_EQ(press(15), 1);
    EXPECT_EQ(press(15), 1);
    EXPECT_EQ(press(25), 2);
    EXPECT_EQ(picked.count(), 2);
    pad.SetToggle(true);
    // With toggle on, a press on the current zone sets the value back to 0.
    EXPECT_EQ(press(25), 0);
    EXPECT_EQ(picked.count(), 3);
}

}  // namespace
