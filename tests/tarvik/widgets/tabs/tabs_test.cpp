/*
 * Works the tab strips with the mouse and checks what is hidden, scrolled, refused or torn off,
 * then passes a tool between a panel and a window of its own. Tests that depend on the place of a
 * scrolled or hidden strip show the window first and wait until it is exposed. The lock check is
 * global and is removed within the test that sets it.
 */
#include <gtest/gtest.h>

#include <QLabel>
#include <QSignalSpy>
#include <QtTest>

#include "common/base/nth.h"
#include "tarvik/widgets/tabs/scroll_buttons.h"
#include "tarvik/widgets/tabs/tool_wnd.h"
#include "tarvik/widgets/tabs/tools_wnd.h"
#include "tarvik/widgets/tabs/vn_tabs_wnd.h"
#include "tarvik/widgets/user_lock.h"

TEST(HorizontalTabs, BandHidesTheTabsAndTheGripShowsThem) {
    for (const bool bandAtBottom : {false, true}) {
        SCOPED_TRACE(bandAtBottom);
        CVNTabsWnd window({"A"}, bandAtBottom, 0);
        window.resize(300, window.height());
        window.show();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
        QSignalSpy changes(&window, &CVNTabsWnd::visibleChanged);
        // There is one tab, so 5 pixels from the right end is beside it.
        const int besideTabs = window.tabs->width() - 5;
        QTest::mouseClick(window.tabs, Qt::LeftButton, {}, {besideTabs, window.tabs->height() / 2});
        EXPECT_EQ(changes.size(), 0) << "beside the tabs, but not on the band";
        QTest::mouseClick(window.tabs, Qt::LeftButton, {}, {besideTabs, window.tabs->BandRect().center().y()});
        EXPECT_EQ(window.height(), 9);
        // Without a position QTest clicks the middle, here of the 9 pixels that are left. Hiding
        // and showing have each been reported once by then.
        QTest::mouseClick(window.tabs, Qt::LeftButton);
        EXPECT_EQ(window.height(), 39);
        EXPECT_EQ(changes.size(), 2);
    }
}

TEST(HorizontalTabs, ArrowsScrollTabsThatHaveNoRoom) {
    CVNTabsWnd window(QStringList{"Moving heads", "Wash lights", "Strobes"}, true, 0);
    auto *arrows = window.findChild<CScrollButtons *>();
    const int all = window.tabs->TabsWidth();
    // 60 pixels too few for the tabs, so the arrows have to appear.
    window.resize(all - 60, window.height());
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
    EXPECT_TRUE(arrows->isVisible());
    // More clicks than the 60 hidden pixels should need, so this also shows that scrolling stops
    // at the end.
    for (int i = 0; i < 10; ++i) {
        QTest::mouseClick(arrows, Qt::LeftButton, {}, {arrows->width() - 5, arrows->height() / 2});
    }
    // The add area behind the last tab has come into sight.
    const QPoint end = window.tabs->mapTo(&window, QPoint(all - 1, 0));
    EXPECT_LT(end.x(), arrows->x());
    EXPECT_GT(end.x(), arrows->x() - 10);
    // With 2 pixels to spare nothing needs scrolling any more.
    window.resize(all + 2, window.height());
    EXPECT_FALSE(arrows->isVisible());
}

TEST(HorizontalTabs, LockedTabsStay) {
    CHTabsWnd tabs({"A"}, false, 13);
    int asked = 0;
    // Refuses whatever is asked for and notes the number it was asked about, the 13 given to the
    // strip above.
    SetLockCheck([&asked](int feature) {
        asked = feature;
        return false;
    });
    EXPECT_FALSE(tabs.AddTab("B"));
    EXPECT_EQ(asked, 13);
    SetLockCheck(nullptr);
    EXPECT_TRUE(tabs.AddTab("B"));
}

TEST(VerticalTabs, OnlyTheCurrentTabIsTornOff) {
    CVTabsWnd tabs;
    tabs.resize(tabs.width(), 300);
    for (int i = 0; i < 3; ++i) {
        tabs.AddTab(Nth(Icon32::PresetsTool, i), Nth(Icon32::PresetsToolIdle, i), "tip");
    }
    QSignalSpy changes(&tabs, &CVTabsWnd::tabChanged);
    QSignalSpy detachings(&tabs, &CVTabsWnd::tabDetached);
    const auto drag = [&tabs](const QPoint &from, const QPoint &to) {
        QTest::mousePress(&tabs, Qt::LeftButton, {}, from);
        // Built by hand so that it carries the held left button, as a move during a drag does.
        QMouseEvent move(QEvent::MouseMove, to, Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(&tabs, &move);
        QTest::mouseRelease(&tabs, Qt::LeftButton, {}, to);
    };
    // Twice the width of the strip, so well beyond its right edge.
    const QPoint second = tabs.TabRect(1).center(), outside(2 * tabs.width(), 50);
    drag(second, outside);
    EXPECT_EQ(changes.size(), 1);
    EXPECT_EQ(detachings.size(), 0) << "the first press only chooses it";
    drag(second, tabs.TabRect(2).center());
    EXPECT_EQ(detachings.size(), 0) << "let go inside";
    // The tab has been current since the first drag, so leaving the strip now detaches it, and the
    // signal carries its index.
    drag(second, outside);
    ASSERT_EQ(detachings.size(), 1);
    EXPECT_EQ(detachings[0][0].toInt(), 1);
}

TEST(VerticalTabs, OnlyATabThatAppearsIsChosenByItself) {
    CVTabsWnd tabs;
    tabs.resize(tabs.width(), 300);
    tabs.AddTab(Icon32::PresetsTool, Icon32::PresetsToolIdle, "tip");
    tabs.AddTab(Icon32::CursorsTool, Icon32::CursorsToolIdle, "tip");
    QSignalSpy changes(&tabs, &CVTabsWnd::tabChanged);
    // The other tab is still visible, but it isn't chosen in place of the hidden one. When the
    // first comes back it is current again, and neither step sends tabChanged.
    tabs.SetTabVisible(0, false);
    EXPECT_EQ(tabs.Current(), -1);
    tabs.SetTabVisible(0, true);
    EXPECT_EQ(tabs.Current(), 0);
    EXPECT_EQ(changes.size(), 0);
}

TEST(ToolWindow, GivesTheToolBackHoweverItIsClosed) {
    CToolsWnd panel;
    auto *tool = new QLabel("tool");
    EXPECT_EQ(panel.SetContent(tool, {}, Qt::ScrollBarAsNeeded), nullptr);
    EXPECT_EQ(panel.TakeContent(), tool);
    CToolWnd window;
    window.SetContent(tool, CToolWnd::kFading, {}, Qt::ScrollBarAsNeeded);
    QSignalSpy attachings(&window, &CToolWnd::attach);
    // Escape and close() both hide the window and ask for the tool to be attached. The tool stays
    // inside until TakeContent, after which the test deletes it.
    QTest::keyClick(&window, Qt::Key_Escape);
    EXPECT_EQ(attachings.size(), 1);
    EXPECT_FALSE(window.isVisible());
    window.show();
    window.close();
    EXPECT_EQ(attachings.size(), 2);
    EXPECT_EQ(window.TakeContent(), tool);
    delete tool;
}
