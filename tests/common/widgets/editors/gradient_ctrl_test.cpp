/*
 * Checks the gradient editor, whose pegs hold a colour and a position from 0 to 1, and the time
 * scale with its labels. TestGradient has pegs at 0, 0.25, 0.5 and 1, which lie at x 10, 60, 110
 * and 210. Dragging, double clicks and the calls of an owner all work on this one list, and the
 * tests watch that it stays in order, keeps its two ends and that the selection follows its peg.
 */
#include "common/widgets/editors/gradient_ctrl.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QMouseEvent>
#include <QSignalSpy>
#include <QTest>

#include "common/widgets/editors/time_ticks.h"

namespace {

/// 220 pixels wide: the gradient runs over 200 of them, from x 10.
struct TestGradient {
    TestGradient() {
        gradient.resize(220, 100);
        gradient.SetPegs({{{255, 0, 0, 0}, 0}, {{0, 255, 0, 0}, 0.25}, {{0, 0, 255, 0}, 0.5}, {{255, 0, 0, 0}, 1}},
                         10000);
    }
    void Press(int x) { QTest::mousePress(&gradient, Qt::LeftButton, {}, QPoint(x, 45)); }
    void MoveTo(int x) {
        // Names the left button as held, so the control takes the move for a drag.
        QMouseEvent move(QEvent::MouseMove, QPoint(x, 45), Qt::NoButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(&gradient, &move);
    }
    void Release() { QTest::mouseRelease(&gradient, Qt::LeftButton); }
    double Pos(int peg) const { return gradient.Pegs()[peg].pos; }

    CGradientCtrl gradient{false};
};

}  // namespace

TEST(Gradient, DraggedPegsStayBetweenTheirNeighbours) {
    TestGradient test;
    QSignalSpy moved(&test.gradient, &CGradientCtrl::pegMoved);
    test.Press(60);
    EXPECT_EQ(test.gradient.Selected(), 1);
    test.MoveTo(80);
    // (80 - 10) / 200 is 0.35.
    EXPECT_DOUBLE_EQ(test.Pos(1), 0.35);
    test.MoveTo(500);
    // The next peg is at x 110, so the drag ends at 99: 89 / 200 is 0.445. Towards the first peg
    // the same distance gives 11 / 200.
    EXPECT_DOUBLE_EQ(test.Pos(1), 0.445);  // 11 pixels before the next
    test.MoveTo(-500);
    EXPECT_DOUBLE_EQ(test.Pos(1), 0.055);
    test.Release();
    test.MoveTo(60);
    EXPECT_EQ(moved.count(), 3);

    test.Press(10);  // the first one is selected but stays
    test.MoveTo(50);
    EXPECT_EQ(test.gradient.Selected(), 0);
    EXPECT_EQ(test.Pos(0), 0);
    test.Release();
    QSignalSpy changed(&test.gradient, &CGradientCtrl::pegChanged);
    // No peg is near x 150, so the first press drops the selection and reports -1. The second
    // changes nothing and must not report again.
    test.Press(150);
    test.Press(150);
    ASSERT_EQ(changed.count(), 1);
    EXPECT_EQ(changed[0][0].toInt(), -1);
}

TEST(Gradient, DoubleClicksAddPegsInOrder) {
    TestGradient test;
    const struct {
        int x, count, selected;
    } cases[] = {{10, 4, -1}, {209, 4, -1}, {90, 5, 2}, {90, 6, 3}, {200, 7, 5}};
    for (const auto &c : cases) {
        QTest::mouseDClick(&test.gradient, Qt::LeftButton, {}, QPoint(c.x, 70));
        EXPECT_EQ(test.gradient.Pegs().size(), c.count) << c.x;
        EXPECT_EQ(test.gradient.Selected(), c.selected) << c.x;
    }
    for (int i = 1; i < test.gradient.Pegs().size(); ++i) {
        EXPECT_GE(test.Pos(i), test.Pos(i - 1));
    }
}

TEST(Gradient, OwnersChangePegs) {
    TestGradient test;
    CGradientCtrl &gradient = test.gradient;
    EXPECT_FALSE(gradient.SetPegTime(0, 1000));
    EXPECT_TRUE(gradient.SetPegTime(1, 9000));
    EXPECT_EQ(test.Pos(1), 0.5);  // not beyond the next
    // True is returned although the peg already stands at the limit: the result doesn't tell
    // whether it has moved.
    EXPECT_TRUE(gradient.SetPegTime(1, 10000));
    EXPECT_EQ(test.Pos(1), 0.5);
    gradient.SetUniformDistances();
    EXPECT_DOUBLE_EQ(test.Pos(1), 1 / 3.0);

    // The result is the new state of the fade, so this first call has switched it off.
    EXPECT_FALSE(gradient.FadePeg());  // all at once while none is selected
    EXPECT_TRUE(gradient.FadePeg());
    gradient.Select(1);
    EXPECT_FALSE(gradient.FadePeg());
    EXPECT_TRUE(gradient.Pegs()[2].fade);

    gradient.SetColorLoop(true);
    // Peg 3 is the last of four; with the loop on, its colour goes to the first one too.
    gradient.SetPegColor(3, {1, 2, 3, 0});
    EXPECT_EQ(gradient.Pegs()[0].color, (Rgbw{1, 2, 3, 0}));

    gradient.Select(2);
    EXPECT_TRUE(gradient.RemovePeg(1));
    EXPECT_EQ(gradient.Selected(), 1);  // the same peg as before
    // Three pegs are left, so number 2 is the last one, and the ends can't be removed.
    EXPECT_FALSE(gradient.RemovePeg(2));
    gradient.ResetPegs();
    EXPECT_EQ(gradient.Pegs().size(), 2);
    EXPECT_EQ(gradient.Selected(), 1);
    // An empty list still leaves a gradient with its two ends.
    gradient.SetPegs({}, 0);
    EXPECT_EQ(gradient.Pegs().size(), 2);
    gradient.SetDuration(0);
    // Painting has to cope with a duration of zero.
    gradient.grab();
}

TEST(TimeTicks, LabelsFitTheShownTime) {
    const struct {
        int shownMs, stepMs, divisions;
    } steps[] = {{0, 200, 5},          {4999, 200, 5},        {5000, 400, 5},     {10000, 1000, 5},
                 {60000, 5000, 5},     {359999, 15000, 5},    {360000, 60000, 6}, {7199999, 300000, 5},
                 {7200000, 900000, 5}, {21600000, 3600000, 6}};
    for (const auto &c : steps) {
        EXPECT_EQ(ChooseTickStep(c.shownMs, true).ms, c.stepMs) << c.shownMs;
        EXPECT_EQ(ChooseTickStep(c.shownMs, true).divisions, c.divisions) << c.shownMs;
    }
    const struct {
        int ms;
        const char *text;
    } texts[] = {{0, "0s"},       {400, "0.4s"},      {59000, "59s"},      {60000, "1m"},        {75000, "1m 15s"},
                 {3600000, "1h"}, {3605000, "1h 5s"}, {5400000, "1h 30m"}, {3661000, "1h 1m 1s"}};
    for (const auto &c : texts) {
        EXPECT_EQ(TickText(c.ms), c.text);
    }
}
