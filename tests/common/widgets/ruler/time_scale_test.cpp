/*
 * Plays mouse input on a CTimeScaleCtrl and checks its cursor, its pages and its markers. Presses
 * at a height of 50 take hold of the cursor, those at 25 of a marker, and later moves go on with
 * whatever was pressed. TestRuler turns times into pixels with the ruler's own view and reads back
 * the markers' times, so the tests need not know the exact scale.
 */
#include "common/widgets/ruler/time_scale.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

namespace {

/// A ruler of 20 seconds on 1000 pixels, with markers at 2, 5 and 5 seconds.
struct TestRuler {
    TestRuler() {
        ruler.resize(1000, 61);
        ruler.grab();  // lays it out
        ruler.SetLength(20000);
        // Out of order and with a double: Times() must give 2000, 5000, 5000.
        for (const int time : {5000, 2000, 5000}) {
            ruler.AddMarker(time);
        }
    }
    int X(int ms) const { return ruler.View().ToX(ms); }
    void Press(int ms, Qt::KeyboardModifiers keys = {}) {
        QTest::mousePress(&ruler, Qt::LeftButton, keys, QPoint(X(ms), 25));
    }
    void MoveTo(int x) {
        // Made by hand so that it reports the left button as held, also for places outside the
        // ruler.
        QMouseEvent move(QEvent::MouseMove, QPoint(x, 45), Qt::NoButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(&ruler, &move);
    }
    void Release() { QTest::mouseRelease(&ruler, Qt::LeftButton, {}, QPoint(500, 45)); }
    QVector<int> Times() const {
        QVector<int> times;
        for (const auto &marker : ruler.Markers().markers) {
            times << marker->time;
        }
        return times;
    }
    int CurrentTime() const {
        const CTimeMarker *current = ruler.Markers().Current();
        return current ? current->time : -1;
    }

    CTimeScaleCtrl ruler;
};

}  // namespace

TEST(TimeScale, TheCursorFollowsTheMouseWithinTheLength) {
    TestRuler test;
    QSignalSpy moved(&test.ruler, &CTimeScaleCtrl::posChanged);
    QSignalSpy locked(&test.ruler, &CTimeScaleCtrl::posLock);
    QSignalSpy unlocked(&test.ruler, &CTimeScaleCtrl::posUnlock);
    QTest::mousePress(&test.ruler, Qt::LeftButton, {}, QPoint(test.X(10010), 50));
    EXPECT_EQ(test.ruler.Pos() % 40, 0);
    EXPECT_NEAR(test.ruler.Pos(), 10000, 40);
    test.MoveTo(test.X(8000));
    EXPECT_NEAR(test.ruler.Pos(), 8000, 40);
    test.MoveTo(-50);
    EXPECT_EQ(test.ruler.Pos(), 0);
    test.MoveTo(5000);
    EXPECT_EQ(test.ruler.Pos(), 20000);
    test.Release();
    EXPECT_EQ(locked.count(), 1);
    EXPECT_EQ(unlocked.count(), 1);
    // One change each for the press at 10010, for 8000, for 0 and for 20000; the release adds
    // none.
    EXPECT_EQ(moved.count(), 4);
}

TEST(TimeScale, PagesTurnWhileTheCursorIsHeldAtTheEdge) {
    TestRuler test;
    test.ruler.SetZoom(20);
    QTest::mousePress(&test.ruler, Qt::LeftButton, {}, QPoint(500, 50));
    test.MoveTo(995);
    const int start = test.ruler.View().Start();
    // No mouse event comes any more, so the pages have to turn by themselves until the pointer
    // leaves the edge.
    EXPECT_TRUE(QTest::qWaitFor([&] { return test.ruler.View().Start() > start; }));
    EXPECT_GT(test.ruler.Pos(), test.ruler.View().Start());
    test.MoveTo(900);
    const int stopped = test.ruler.View().Start();
    QTest::qWait(150);
    EXPECT_EQ(test.ruler.View().Start(), stopped);
    test.Release();
}

TEST(TimeScale, FollowsPlayingAndTurnsThePage) {
    TestRuler test;
    test.ruler.SetZoom(20);
    const int last = test.ruler.View().End();
    test.ruler.FollowPos(last - 500);
    EXPECT_EQ(test.ruler.View().Start(), 0);
    test.ruler.FollowPos(last);
    EXPECT_GT(test.ruler.View().Start(), 0);
    EXPECT_TRUE(test.ruler.View().Contains(last));
}

TEST(TimeScale, SelectsAndDragsMarkers) {
    TestRuler test;
    QSignalSpy undo(&test.ruler, &CTimeScaleCtrl::undoPoint);
    EXPECT_EQ(test.Times(), QVector<int>({2000, 5000, 5000}));
    test.Press(2000);
    test.Release();
    EXPECT_EQ(undo.count(), 0) << "nothing has moved";
    // Control adds one of the two at 5000 to the selected 2000; the other one stays behind.
    test.Press(5000, Qt::ControlModifier);
    EXPECT_EQ(test.ruler.Markers().Selection().size(), 2);
    test.MoveTo(test.X(5000) + 100);
    const int way = test.Times()[0] - 2000;
    EXPECT_GT(way, 1000);
    // 100 pixels are about 2000 ms, so the times are now near 4000, 7000 and 5000: during a drag
    // the list keeps its order, and index 1 is still the dragged marker.
    EXPECT_NEAR(test.Times()[1] - 5000, way, 40);
    test.MoveTo(test.X(1000));  // the first one would come before 0
    // The pointer asks for 4000 ms back, but the first marker has just 2000, so both go back by
    // 2000.
    EXPECT_EQ(test.Times()[0], 0);
    EXPECT_EQ(test.Times()[1], 3000) << "they keep their distance";
    test.Release();
    EXPECT_EQ(undo.count(), 1);
    const QVector<int> times = test.Times();
    EXPECT_TRUE(std::is_sorted(times.begin(), times.end()));

    test.ruler.SetMarkersMovable(false);
    test.Press(5000);
    test.MoveTo(900);
    test.Release();
    EXPECT_EQ(test.Times(), times);
}

TEST(TimeScale, StepsThroughMarkersAndDeletesThem) {
    TestRuler test;
    test.ruler.SetPos(1000, false);
    test.ruler.NextMarker();
    EXPECT_EQ(test.CurrentTime(), 2000);
    test.ruler.NextMarker();
    EXPECT_EQ(test.CurrentTime(), 5000);
    QSignalSpy selected(&test.ruler, &CTimeScaleCtrl::selChanged);
    // The other marker at 5000 is no further stop, since a step goes to a later time.
    test.ruler.NextMarker();
    EXPECT_EQ(selected.count(), 0);
    test.ruler.PrevMarker();
    EXPECT_EQ(test.CurrentTime(), 2000);

    int alive = 0;  // whoever refers to a marker can still look at it
    QObject::connect(&test.ruler, &CTimeScaleCtrl::markersRemoved, [&](const QVector<CTimeMarker *> &removed) {
        alive += removed.size() == 1 && removed[0]->time == 2000;
    });
    test.ruler.RemoveSelectedMarkers();
    test.ruler.RemoveSelectedMarkers();  // none is selected
    EXPECT_EQ(alive, 1);
    EXPECT_EQ(test.Times(), QVector<int>({5000, 5000}));
    EXPECT_EQ(test.CurrentTime(), -1);
}
