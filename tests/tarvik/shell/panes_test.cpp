/*
 * Checks how the desk's main window arranges its pages and tools: beside or below each other,
 * pages alone in the live panel, tools docked as tabs or floating, and what locks forbid. The
 * fixture is itself the main window object that supplies the lock, and it builds the panes from
 * plain labels. Show applies the layout and waits for the window; tests that need tools then call
 * Restore, which reads the options, so stored places must be set before it.
 */
#include <gtest/gtest.h>

#include <QDialog>
#include <QLabel>
#include <QMainWindow>
#include <QMenuBar>
#include <QSplitter>
#include <QTest>
#include <QToolBar>
#include <QWindow>

#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/frame/pane_layout.h"
#include "tarvik/shell/frame/tool_tabs.h"
#include "tarvik/widgets/panels/vn_split_bar.h"
#include "tarvik/widgets/tabs/tool_wnd.h"
#include "tarvik/widgets/tabs/tools_wnd.h"
#include "tarvik/windows/main_wnd.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

// CheckLock stands for asking the user and counts in questions when the feature is locked;
// IsLocked only looks and counts nothing. Tests use the difference to prove that no password was
// asked for.
struct Locks : UserLock {
    bool CheckLock(int feature) override {
        questions += locked.contains(feature);
        return !locked.contains(feature);
    }
    bool IsLocked(int feature) const override { return locked.contains(feature); }
    QVector<int> locked;
    int questions = 0;
};

struct Panes : testing::Test, CMainWnd {
    Panes() {
        pages = new QLabel("Pages", &window);
        tools = new CToolsWnd(&window);
        tabs = std::make_unique<CToolTabs>(window, *tools);
        for (int tool : {CToolTabs::Presets, CToolTabs::Commands, CToolTabs::TimeLine}) {
            auto *label = new QLabel(QString::number(tool), &window);
            labels.append(label);
            tabs->AddTool(CToolTabs::Tool(tool), *label);
        }
        actions.Offer(Command::LivePanel, [this] { panes.OnLivePanel(); });
        actions.Build();
        panes.SetPanes(nullptr, pages, tools);
    }
    // This body runs before the members are destroyed, so the central widget and what lies in it
    // go while the tabs, panes and actions still exist.
    ~Panes() override { delete window.takeCentralWidget(); }

    void Show() {
        window.resize(900, 600);
        panes.Apply();
        window.show();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
    }
    // The first floating tool window found, or null when all the tools are docked.
    CToolWnd *Floating() { return window.findChild<CToolWnd *>(); }
    UserLock &Lock() override { return locks; }

    ShowBuilder desk;
    CPublishedMainWnd published{*this};
    Locks locks;
    // The actions, panes and tabs hold on to this window, so it is declared before them and
    // destroyed after them.
    QMainWindow window;
    CMainActions actions{window};
    CPaneLayout panes{window, actions};
    QLabel *pages;
    CToolsWnd *tools;
    std::unique_ptr<CToolTabs> tabs;
    QVector<QLabel *> labels;
};

}  // namespace

TEST_F(Panes, ChangeBetweenBesideAndBelow) {
    Show();
    tabs->Restore();
    const auto isBeside = [this] {
        // Both positions are taken in window coordinates, since the two widgets may have different
        // parents. With pages at 0 and 500 wide, their last column is 499 and the tools must start
        // at 500 or later.
        return tools->mapTo(&window, QPoint()).x() > pages->mapTo(&window, QPoint()).x() + pages->width() - 1;
    };
    EXPECT_TRUE(isBeside());
    for (const bool beside : {false, true}) {
        // Looked up again in each round, so the test doesn't depend on the same bar surviving the
        // change.
        auto *bar = window.findChild<CVNSplitBar *>();
        QTest::mouseClick(bar, Qt::LeftButton, {}, bar->rect().center());
        EXPECT_TRUE(QTest::qWaitFor([&, beside = beside] { return isBeside() == beside; }));
        EXPECT_EQ(desk.options.windowParams.sideBySide, beside);
    }
}

TEST_F(Panes, EachArrangementKeepsItsSizes) {
    Show();
    tabs->Restore();
    const auto turn = [this] {
        auto *bar = window.findChild<CVNSplitBar *>();
        QTest::mouseClick(bar, Qt::LeftButton, {}, bar->rect().center());
        // A busy machine lays the panes out later.
        EXPECT_TRUE(QTest::qWaitFor([this] { return pages->parentWidget()->width() == window.width(); }));
    };
    const auto splitter = [this] { return static_cast<QSplitter *>(pages->parentWidget()); };
    splitter()->setSizes({200, 700});
    // Read back instead of expecting 200 and 700: the splitter fits the sizes into its room, which
    // its handle shares.
    const QList<int> beside = splitter()->sizes();
    turn();
    splitter()->setSizes({150, 450});
    const QList<int> below = splitter()->sizes();
    // Back to beside, then below once more: each arrangement must bring back its own sizes and not
    // those just used by the other.
    turn();
    EXPECT_TRUE(QTest::qWaitFor([&] { return splitter()->sizes() == beside; }));
    turn();
    EXPECT_TRUE(QTest::qWaitFor([&] { return splitter()->sizes() == below; }));
}

TEST_F(Panes, TheLivePanelShowsThePagesAloneUntilTheLockOpens) {
    Show();
    QDialog dialog(&window);
    dialog.show();
    actions[Command::LivePanel].trigger();
    EXPECT_TRUE(dialog.isVisible());
    EXPECT_EQ(dialog.windowHandle()->transientParent(), window.windowHandle()) << "it would fall behind the desk";
    EXPECT_FALSE(window.menuBar()->isVisible());
    EXPECT_FALSE(actions.ToolBar().isVisible());
    EXPECT_TRUE(window.windowFlags().testFlag(Qt::FramelessWindowHint));
    EXPECT_TRUE(pages->isVisible());

    // The lock closes only now, so entering the live panel was free and leaving it is what gets
    // refused.
    locks.locked = {kLockLivePanel};
    actions[Command::LivePanel].trigger();
    EXPECT_FALSE(window.menuBar()->isVisible());
    // Triggering a checkable action flips its check mark first, so a refused change has to set it
    // again.
    EXPECT_TRUE(actions[Command::LivePanel].isChecked());
    panes.Minimize();
    EXPECT_FALSE(window.isMinimized()) << "the desktop lies behind it";

    locks.locked.clear();
    actions[Command::LivePanel].trigger();
    EXPECT_TRUE(window.menuBar()->isVisible());
    EXPECT_FALSE(window.windowFlags().testFlag(Qt::FramelessWindowHint));
    EXPECT_EQ(QApplication::activeWindow(), &window) << "it would show no tool tips";
}

TEST_F(Panes, ALockedToolLeavesTheFormerOneInFront) {
    Show();
    tabs->Restore();
    EXPECT_EQ(tabs->CurrentTool(), CToolTabs::Presets);
    locks.locked = {kLockCommands};
    // Tabs are addressed by their place, here 1 for Commands. The refusal must put back both the
    // tool in front and the mark in the tab bar.
    emit tools->tabs->tabChanged(1);
    EXPECT_EQ(tabs->CurrentTool(), CToolTabs::Presets);
    EXPECT_EQ(tools->tabs->Current(), 0);
    emit tools->tabs->tabChanged(2);
    EXPECT_EQ(tabs->CurrentTool(), CToolTabs::TimeLine);
    EXPECT_TRUE(labels[2]->isVisible());

    // The time line in front is locked now, and Commands is the only tool left to take its place.
    locks.locked = {kLockTimeLine, kLockPresets};
    tabs->ApplyLockToWindows();
    EXPECT_EQ(tabs->CurrentTool(), CToolTabs::Commands);
    locks.locked.append(kLockCommands);
    tabs->ApplyLockToWindows();
    // With each of the three tools locked there is none to show, and -1 says so.
    EXPECT_EQ(tabs->CurrentTool(), -1);
    EXPECT_FALSE(labels[1]->isVisible());

    locks.locked.clear();
    tabs->ApplyLockToWindows();
    EXPECT_EQ(tabs->CurrentTool(), CToolTabs::Presets);
}

TEST_F(Panes, ToolsFloatAndComeBack) {
    Show();
    tabs->Restore();
    for (int tab = 0; tab < 3; ++tab) {
        // The loop counts on a tab keeping its index after earlier ones have left; otherwise the
        // third would not be found.
        emit tools->tabs->tabDetached(tab);
    }
    EXPECT_FALSE(tools->isVisible());
    EXPECT_TRUE(labels[0]->isVisible());
    // With no tool docked the pages get the room: more than 810 of 900 pixels.
    EXPECT_TRUE(QTest::qWaitFor([this] { return pages->width() > window.width() * 9 / 10; }));
    tabs->StorePlaces();
    EXPECT_TRUE(desk.options.toolWindows[CToolTabs::Commands].isValid());

    Floating()->close();
    EXPECT_TRUE(tools->isVisible());
    EXPECT_EQ(tabs->CurrentTool(), CToolTabs::Presets);
    // A null rectangle means the tool is docked, so closing the floating window has brought it
    // home.
    EXPECT_TRUE(tabs->ToolRect(CToolTabs::Presets).isNull());
}

TEST_F(Panes, FloatingPlacesAreRestoredOnScreensThatAreThere) {
    desk.options.toolWindows[CToolTabs::Commands] = {50, 60, 820, 400};
    // No screen reaches to x = 50000, so this tool must come back as a tab instead of floating out
    // of sight.
    desk.options.toolWindows[CToolTabs::TimeLine] = {50000, 60, 820, 400};
    desk.options.windowParams.currentTab = CToolTabs::Commands;
    Show();
    tabs->Restore();
    EXPECT_EQ(tabs->ToolRect(CToolTabs::Commands).size(), QSize(820, 400));
    EXPECT_TRUE(tabs->ToolRect(CToolTabs::TimeLine).isNull());
    // Commands was stored as the current tab but floats now, so the first docked tool is in front.
    EXPECT_EQ(tabs->CurrentTool(), CToolTabs::Presets);
}

TEST_F(Panes, LockedToolsAskForNoPasswordAtTheStart) {
    desk.options.toolWindows[CToolTabs::Commands] = {50, 60, 820, 400};
    locks.locked = {kLockPresets};
    Show();
    tabs->Restore();
    EXPECT_EQ(locks.questions, 0);
    // Presets is locked and Commands floats, which leaves the time line. It is found without a
    // question, as nobody has clicked anything yet.
    EXPECT_EQ(tabs->CurrentTool(), CToolTabs::TimeLine);
    EXPECT_TRUE(tools->isVisible());
}

TEST_F(Panes, LockedToolsFloatOnlyWithTheirPassword) {
    Show();
    tabs->Restore();
    locks.locked = {kLockCommands};
    emit tools->tabs->tabDetached(0);
    // Presets has left and Commands, next in order, is locked: it is passed over silently.
    EXPECT_EQ(tabs->CurrentTool(), CToolTabs::TimeLine);
    EXPECT_EQ(locks.questions, 0) << "nobody has asked for that one";

    locks.locked.append(kLockTimeLine);
    tabs->ApplyLockToWindows();
    const QPoint locked = tools->tabs->TabRect(1).center(), outside(-300, 50);
    for (int i = 1; i <= 2; ++i) {
        QTest::mousePress(tools->tabs, Qt::LeftButton, {}, locked);
        // Built by hand so that the move carries the held left button, which makes it a drag out
        // of the tab bar.
        QMouseEvent move(QEvent::MouseMove, outside, Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(tools->tabs, &move);
        QTest::mouseRelease(tools->tabs, Qt::LeftButton, {}, outside);
        // One question for each drag, not one for each event, and a refused drag must not keep the
        // next from asking.
        EXPECT_EQ(locks.questions, i);
    }
    EXPECT_TRUE(tabs->ToolRect(CToolTabs::Commands).isNull());
}
