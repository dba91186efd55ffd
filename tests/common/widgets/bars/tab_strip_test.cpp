/*
 * Drives a CTabStrip through mouse events and checks the tabs, the current index and the signals
 * that result. CPlainStrip supplies a fixed layout, so that a test can work out from kWidth which
 * tab, close button or add button a position hits. Clicks are simulated within Qt, whereas
 * dragging uses the real pointer through xdotool and therefore needs an X server and that tool.
 */
#include "common/widgets/bars/tab_strip.h"

#include <gtest/gtest.h>

#include <QMessageBox>
#include <QProcess>
#include <QPushButton>
#include <QSignalSpy>
#include <QTimer>
#include <QtTest>

#include "common/base/texts.h"

namespace {

constexpr int kWidth = 100;

/// Tabs of one width, with a close button at the right end of each.
class CPlainStrip : public CTabStrip {
public:
    // SetTabs is called here and not in the base constructor because virtual calls reach this
    // class's LayoutTabs only once the base part is complete.
    explicit CPlainStrip(const QStringList &names) : CTabStrip("test-tab", nullptr) {
        SetTabs(names);
        resize(600, 30);
    }

    bool locked = false;

protected:
    int LayoutTabs() override {
        int x = 0;
        for (Tab &tab : tabs) {
            tab.rect = QRect(x, 0, kWidth, 30);
            // Measured from the tab's left edge, the button covers 80 to 95 across and 5 to 20
            // down. Close clicks at 90 and Click uses a height of 10, so both fall inside it;
            // changing these numbers means changing the helpers too.
            tab.closeRect = QRect(x + kWidth - 20, 5, 16, 16);
            x += kWidth;
        }
        addRect = QRect(x, 0, 20, 30);
        return x + 20;
    }
    bool MayEdit() override { return !locked; }
};

void Click(CTabStrip &strip, int x) {
    QTest::mouseClick(&strip, Qt::LeftButton, {}, QPoint(x, 10));
}

/// Clicks a close button and answers the question.
void Close(CTabStrip &strip, int index, QMessageBox::StandardButton answer) {
    // The timer has to be set before the click: the question runs its own event loop and the click
    // doesn't return until it is answered. The timer fires inside that loop and presses the
    // button.
    QTimer::singleShot(0, &strip, [answer] {
        auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
        ASSERT_TRUE(box);
        box->button(answer)->click();
    });
    Click(strip, (index + 1) * kWidth - 10);
}

QStringList Names(const CTabStrip &strip) {
    QStringList names;
    for (int i = 0; i < strip.Count(); ++i) {
        names += strip.Name(i);
    }
    return names;
}

}  // namespace

TEST(TabStrip, ClicksChooseAddAndClose) {
    CPlainStrip strip({"A", "B"});
    strip.SetFirstClosable(1);
    QSignalSpy changes(&strip, &CTabStrip::tabChanged);
    QSignalSpy additions(&strip, &CTabStrip::tabAdded);
    QSignalSpy closings(&strip, &CTabStrip::tabClosed);

    Click(strip, kWidth + 10);
    Click(strip, kWidth + 10);
    EXPECT_EQ(changes.size(), 1) << "a click on the current tab changes nothing";
    EXPECT_EQ(strip.Current(), 1);

    Click(strip, 2 * kWidth + 5);
    EXPECT_EQ(additions.size(), 1);
    EXPECT_EQ(Names(strip), QStringList({"A", "B", Translate(Text::New)}));
    EXPECT_EQ(strip.Current(), 2);

    Close(strip, 1, QMessageBox::No);
    EXPECT_EQ(strip.Count(), 3);
    // Removing tab 1 shifts the current tab from index 2 to 1.
    Close(strip, 1, QMessageBox::Yes);
    EXPECT_EQ(Names(strip), QStringList({"A", Translate(Text::New)}));
    EXPECT_EQ(strip.Current(), 1) << "the same tab stays the current one";
    EXPECT_EQ(closings.size(), 1);

    Click(strip, kWidth - 10);
    EXPECT_EQ(strip.Current(), 0) << "a tab that can't be closed is chosen there";
    EXPECT_EQ(strip.Count(), 2);

    strip.locked = true;
    Click(strip, 2 * kWidth + 5);
    // No answer is prepared here, so a question would block the test; a locked strip must ignore
    // the close button without asking.
    Click(strip, 2 * kWidth - 10);
    EXPECT_EQ(strip.Count(), 2);
    EXPECT_EQ(additions.size(), 1);
}

TEST(TabStrip, ClosingTheFirstTabLeavesOneCurrent) {
    CPlainStrip strip({"A", "B"});
    // With false the tab closes without a question, so no answer has to be prepared.
    strip.CloseTab(0, false);
    EXPECT_EQ(strip.Current(), 0);
    strip.CloseTab(0, false);
    EXPECT_EQ(strip.Current(), -1);
}

TEST(TabStrip, DraggedTabsChangePlaces) {
    CPlainStrip strip({"A", "B", "C"});
    strip.SetFirstMovable(1);
    strip.SetDragEnabled(true);
    strip.move(100, 100);
    strip.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&strip));
    QSignalSpy drops(&strip, &CTabStrip::tabDropped);

    // Real moves, because a drag follows the X server's pointer.
    const auto drag = [&strip](int from, int to) {
        QStringList steps;
        const auto move = [&](int x) {
            const QPoint place = strip.mapToGlobal(QPoint(x, 10));
            // The pause gives the strip time to handle each move before the next one.
            steps << "mousemove" << QString::number(place.x()) << QString::number(place.y()) << "sleep"
                  << "0.1";
        };
        move(from);
        steps << "mousedown"
              << "1";
        // Five pixels stay below Qt's default drag distance of ten; the move to the halfway point
        // then exceeds it with the button still down.
        move(from + 5);
        move((from + to) / 2);
        move(to);
        steps << "mouseup"
              << "1"
              << "sleep"
              << "0.1";
        QProcess tool;
        tool.start("xdotool", steps);
        // Waiting this way keeps the event loop running, so the strip receives the pointer events
        // while the tool works. A blocking wait for the process would hold them back.
        ASSERT_TRUE(QTest::qWaitFor([&tool] { return tool.state() == QProcess::NotRunning; }, 20000));
    };
    drag(kWidth + 10, 2 * kWidth + 10);
    ASSERT_TRUE(QTest::qWaitFor([&drops] { return drops.size() == 1; }));
    EXPECT_EQ(drops[0], QList<QVariant>({1, 2}));
    EXPECT_EQ(Names(strip), QStringList({"A", "C", "B"}));
    // B was dragged from index 1 to 2 and is the current tab at its new place.
    EXPECT_EQ(strip.Current(), 2);

    // Dropping on tab 0 is refused because SetFirstMovable(1) makes index 1 the first that may
    // change places.
    drag(2 * kWidth + 10, 10);
    EXPECT_EQ(Names(strip), QStringList({"A", "C", "B"})) << "the first tab keeps its place";
}
