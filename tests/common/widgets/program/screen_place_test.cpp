/*
 * Opens windows that lie partly or wholly outside the primary screen's free area, lets them grow,
 * and checks that they end up within it. KeepAllWindowsOnScreen() runs in both tests before the
 * first window exists. The places are waited for rather than read at once, because a window
 * manager moves windows in its own time.
 */
#include "common/widgets/program/screen_place.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDialog>
#include <QScreen>
#include <QTest>

TEST(ScreenPlace, EveryWindowOpensAndGrowsWithinTheScreen) {
    KeepAllWindowsOnScreen();
    const QRect room = QGuiApplication::primaryScreen()->availableGeometry();
    const QRect places[] = {
        {room.bottomRight() - QPoint(50, 50), QSize(300, 200)},
        {-5000, -5000, 300, 200},              // on a screen that is unplugged
        {100, 100, 300, room.height() + 200},  // too tall for any place
    };
    for (const Qt::WindowType type : {Qt::Tool, Qt::Dialog, Qt::Popup}) {
        for (const QRect &place : places) {
            QDialog window(nullptr, type);
            // This minimum stands in the way of simply shrinking the window: the third one demands
            // 200 pixels more than the screen has, and still must fit.
            window.setMinimumSize(place.size());
            window.setGeometry(place);
            window.show();
            ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
            // Not the frame's geometry: Qt keeps a wrong one when it has asked while the frame was being made.
            const QRect belowTitle = room.adjusted(0, type == Qt::Popup ? 0 : 15, 0, 0);
            // The 15 pixels at the top are for a title bar, which the geometry leaves out; a popup
            // has none.
            const auto isInside = [&] { return belowTitle.contains(window.geometry()); };
            EXPECT_TRUE(QTest::qWaitFor(isInside)) << type << " at " << place.x();
            window.resize(600, window.height());
            EXPECT_TRUE(QTest::qWaitFor(isInside)) << type << " grown at " << place.x();
        }
    }
}

TEST(ScreenPlace, ADialogOverAMaximisedWindowKeepsItsTitleOnTheScreen) {
    KeepAllWindowsOnScreen();
    const QRect room = QGuiApplication::primaryScreen()->availableGeometry();
    QWidget parent;
    parent.showMaximized();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&parent));
    QDialog dialog(&parent, Qt::Tool);
    dialog.resize(300, room.height() - 80);
    dialog.show();
    EXPECT_TRUE(QTest::qWaitFor([&] { return dialog.geometry().top() >= room.top() + 15; }));
}
