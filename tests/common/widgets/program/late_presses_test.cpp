/*
 * Sends mouse and key events straight to windows that have been hidden and checks which of them
 * still have an effect while CLatePresses exists.
 */
#include "common/widgets/program/late_presses.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QLineEdit>
#include <QPushButton>
#include <QShortcut>
#include <QTest>
#include <QWindow>

namespace {

constexpr int kPatienceMs = 20000;

}  // namespace

TEST(LatePresses, AClosedWindowOnlyHearsWhatEndsAPressFromBefore) {
    const CLatePresses latePresses(qApp);
    QWidget show;
    int runs = 0;
    QShortcut shortcut(Qt::Key_Q, &show);
    // Without this context the shortcut would work only while its own window is active, but here
    // the other one is.
    shortcut.setContext(Qt::ApplicationShortcut);
    QObject::connect(&shortcut, &QShortcut::activated, [&runs] { ++runs; });
    show.show();
    QPushButton closing;
    int clicks = 0;
    QObject::connect(&closing, &QPushButton::clicked, [&clicks] { ++clicks; });
    closing.show();
    closing.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&closing, kPatienceMs));
    QWindow *const window = closing.windowHandle();
    const QPoint middle = closing.rect().center();
    // Click and Space each press the button and Q runs the shortcut, so one round gives two clicks
    // and one run.
    const auto press = [&] {
        QTest::mouseClick(window, Qt::LeftButton, {}, middle);
        QTest::keyClick(window, Qt::Key_Space);
        QTest::keyClick(window, Qt::Key_Q);
    };
    press();
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(runs, 1);

    QTest::mousePress(window, Qt::LeftButton, {}, middle);
    closing.hide();
    // The release must still lift the button that went down before hiding, but without a click.
    QTest::mouseRelease(window, Qt::LeftButton, {}, middle);
    EXPECT_FALSE(closing.isDown());
    EXPECT_EQ(clicks, 2);
    clicks = 0;
    press();
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(runs, 1) << "the shortcut of a window that is still there";
    closing.show();
    press();
    EXPECT_EQ(clicks, 2);
}

/// While a list completes what is typed, its letters reach the field through that list, which may have just closed.
TEST(LatePresses, ALetterOnItsWayThroughAClosedListIsKept) {
    const CLatePresses latePresses(qApp);
    QLineEdit list;
    list.setWindowFlags(Qt::Popup);
    list.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&list, kPatienceMs));
    list.hide();
    // This popup is the exception: the letter must arrive though the window is hidden.
    QTest::keyClick(list.windowHandle(), Qt::Key_A);
    EXPECT_EQ(list.text(), "a");
}
