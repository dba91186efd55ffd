/*
 * Checks that the splash is one window, opened by the first message and reused by the next, and
 * that a message is painted on the screen before the call returns. The second test reads the
 * pixels from a screenshot.
 */
#include "common/windows/shell/splash.h"

#include <gtest/gtest.h>

#include <QGuiApplication>
#include <QPixmap>
#include <QScreen>
#include <QTemporaryDir>
#include <QTimer>

TEST(SplashTest, OpensWithTheFirstMessageAndClosesOnce) {
    CloseSplash();
    ShowSplashMessage("Loading");
    ASSERT_EQ(QGuiApplication::topLevelWindows().size(), 1);
    ShowSplashMessage("Loading more");
    EXPECT_EQ(QGuiApplication::topLevelWindows().size(), 1);
    CloseSplash();
    CloseSplash();
    EXPECT_TRUE(QGuiApplication::topLevelWindows().isEmpty());
}

TEST(SplashTest, ShowsItsMessageAtOnceAndLetsNothingElseHappen) {
    const QTemporaryDir folder;
    QPixmap picture(300, 200);
    picture.fill(Qt::darkBlue);
    ASSERT_TRUE(picture.save(folder.filePath("splash.png")));
    SetSplashPicture(folder.filePath("splash.png"));
    bool hasHappened = false;
    // Would fire as soon as timers were processed, so it shows whether a message call ran the
    // event loop.
    QTimer::singleShot(0, [&hasHappened] { hasHappened = true; });
    for (const char *message : {"Saving", "Saving more"}) {
        ShowSplashMessage(message);
        const QScreen &screen = *QGuiApplication::primaryScreen();
        const QImage shown = QGuiApplication::primaryScreen()->grabWindow(0).toImage();
        const QPoint center = screen.geometry().center();
        EXPECT_EQ(shown.pixelColor(center), QColor(Qt::darkBlue));
        int white = 0;
        for (int x = 0; x < 300; ++x) {
            for (int y = 80; y < 100; ++y) {
                // The strip covers the bottom 20 rows of the picture; dark blue has no red, so
                // high red values come from the text.
                white += shown.pixelColor(center + QPoint(x - 150, y)).red() > 100;
            }
        }
        EXPECT_GT(white, 20) << message;
    }
    EXPECT_FALSE(hasHappened);
    CloseSplash();
    SetSplashPicture({});
}
