/*
 * Checks how a tool bar moves the items it has no room for into a pop-up and takes them back.
 * BarWindow fills a bar with buttons of a fixed size and keeps window and bar equally large. The
 * tests shrink or grow both, click the expand button and count the buttons whose parent has become
 * the pop-up. Visibility and screen positions are real ones, so the window has to be shown and
 * exposed before they are looked at.
 */
#include "common/widgets/bars/tool_bar.h"

#include <gtest/gtest.h>

#include <QPushButton>
#include <QScreen>
#include <QToolButton>
#include <QtTest>

#include "common/widgets/bars/custom_bar.h"
#include "common/widgets/bars/custom_expand_bar.h"

namespace {

/// A window as long as its bar, with items of one length each.
struct BarWindow {
    BarWindow(bool vertical, int lines, int items, int itemLength) : bar(new CCustomToolBar(vertical, 60, &window)) {
        for (int line = 0; line < lines; ++line) {
            for (int i = 0; i < items; ++i) {
                auto *button = new QToolButton;
                button->setFixedSize(vertical ? QSize(20, itemLength) : QSize(itemLength, 20));
                bar->AddItem(button, vertical ? i : line, vertical ? line : i);
                buttons.push_back(button);
            }
        }
        window.move(50, 50);
    }
    void SetLength(int width, int height) {
        window.resize(width, height);
        bar->resize(width, height);
    }
    void Show() {
        window.show();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
    }
    QPushButton *Expand() { return bar->findChild<QPushButton *>(); }
    CCustomExpandBar *PopUp() { return bar->findChild<CCustomExpandBar *>(); }
    int InPopUp() {
        return int(std::count_if(buttons.begin(), buttons.end(),
                                 [this](QToolButton *button) { return button->parentWidget() == PopUp(); }));
    }

    // Has to stay declared before bar, because the constructor hands its address to the new bar.
    QWidget window;
    CCustomToolBar *bar;
    std::vector<QToolButton *> buttons;
};

}  // namespace

TEST(ToolBar, ShowsWhatHasNoRoomInAPopUp) {
    BarWindow one(false, 1, 10, 40);
    one.SetLength(400, 60);
    one.Show();
    EXPECT_FALSE(one.Expand()->isVisible());
    // 300 / 40 gives seven whole buttons, 0 to 6, with 20 pixels over, so the other three have to
    // go to the pop-up.
    one.SetLength(300, 60);
    EXPECT_TRUE(one.Expand()->isVisible());
    // An item counts as shown when the bar finds it one pixel inside its own top left corner. One
    // that is hidden, covered or cut off there isn't found.
    const auto isAt = [&one](size_t item) {
        const QPoint start = one.buttons[item]->mapTo(one.bar, QPoint(1, 1));
        return one.bar->childAt(start) == one.buttons[item];
    };
    EXPECT_TRUE(isAt(6) && !isAt(7)) << "no half of a button is left over";

    QTest::mouseClick(one.Expand(), Qt::LeftButton);
    ASSERT_TRUE(QTest::qWaitForWindowExposed(one.PopUp()));
    EXPECT_EQ(one.InPopUp(), 3);
    EXPECT_EQ(one.PopUp()->size(), QSize(132, 60));
    EXPECT_EQ(one.PopUp()->pos(), one.bar->mapToGlobal(QPoint(300, 0)));
    EXPECT_TRUE(QTest::qWaitFor([&one] { return one.buttons[9]->isVisible(); }));

    // A press on the expand button reaches only the pop-up, which takes it as one outside.
    const QPoint outside = one.PopUp()->mapFromGlobal(one.Expand()->mapToGlobal(QPoint(5, 5)));
    QTest::mousePress(one.PopUp(), Qt::LeftButton, {}, outside);
    EXPECT_FALSE(one.PopUp()->isVisible());
    EXPECT_EQ(one.InPopUp(), 0);
    EXPECT_TRUE(QTest::qWaitFor([&one] { return one.buttons[9]->isVisible(); }));
}

TEST(ToolBar, ResizingPutsTheItemsBack) {
    BarWindow one(true, 2, 4, 50);
    // At 120 two rows of 50 fit, so the other two rows with two buttons each move to the pop-up.
    // At 300 all four rows, 200 long, have room again.
    one.SetLength(60, 120);
    one.Show();
    QTest::mouseClick(one.Expand(), Qt::LeftButton);
    EXPECT_EQ(one.InPopUp(), 4);
    one.SetLength(60, 300);
    EXPECT_EQ(one.InPopUp(), 0);
    EXPECT_FALSE(one.Expand()->isVisible());
}

TEST(ToolBar, PopUpStaysOnTheScreen) {
    BarWindow one(false, 1, 10, 40);
    one.SetLength(300, 60);
    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    // The bar ends ten pixels before the right edge of the screen, so a pop-up that simply began
    // at its end would stick out.
    one.window.move(screen.right() - 310, 100);
    one.Show();
    QTest::mouseClick(one.Expand(), Qt::LeftButton);
    ASSERT_TRUE(QTest::qWaitForWindowExposed(one.PopUp()));
    EXPECT_TRUE(screen.contains(one.PopUp()->geometry()));
    EXPECT_FALSE(one.PopUp()->geometry().contains(one.Expand()->mapToGlobal(QPoint(8, 8))));
}
