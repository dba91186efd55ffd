/*
 * Checks where a rectangle counts as on the screen and which pixels a drawn picture covers.
 * Pictures are painted into an image in memory and read back pixel by pixel, so just the first
 * test depends on the real screen.
 */
#include "tarvik/widgets/window_utils.h"

#include <gtest/gtest.h>

#include <QGuiApplication>
#include <QImage>
#include <QScreen>

namespace {

TEST(WindowUtilsTest, APlaceIsOnScreenWhenOneScreenHoldsAllOfIt) {
    const QRect screen = QGuiApplication::primaryScreen()->geometry();
    EXPECT_TRUE(IsRectOnScreen(screen));
    EXPECT_TRUE(IsRectOnScreen(QRect(screen.center(), QSize(10, 10))));
    EXPECT_FALSE(IsRectOnScreen(screen.adjusted(0, 0, 1, 0)));
    EXPECT_FALSE(IsRectOnScreen(screen.translated(-5, 0)));
    // Its right edge is left of its left one, a width of 50 - 100 + 1 = -49, and such a rectangle
    // is refused.
    EXPECT_FALSE(IsRectOnScreen(QRect(QPoint(100, 100), QPoint(50, 200))));
}

/// What of a white area is covered by a black picture.
QRect Covered(const QSize &picture, const QRect &area, int mode) {
    QImage image(200, 200, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    QPixmap pixmap(picture);
    pixmap.fill(Qt::black);
    DrawPicture(painter, area, pixmap, mode);
    painter.end();
    QRect covered;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (image.pixelColor(x, y) == QColor(Qt::black)) {
                // Grows a bounding box, so gaps inside the picture don't show. Without a black
                // pixel it stays null.
                covered |= QRect(x, y, 1, 1);
            }
        }
    }
    return covered;
}

TEST(WindowUtilsTest, PicturesLieInTheirRectangle) {
    EXPECT_EQ(Covered({10, 10}, {20, 30, 40, 50}, kStretchPicture), QRect(20, 30, 40, 50));
    // Halved to 100 x 50 to fit, then centred: (100 - 50) / 2 = 25 pixels from the top.
    EXPECT_EQ(Covered({200, 100}, {0, 0, 100, 100}, kFitPicture), QRect(0, 25, 100, 50));
    EXPECT_EQ(Covered({50, 100}, {0, 0, 100, 100}, kFitPicture), QRect(25, 0, 50, 100));
    // Centring neither scales nor clips: the picture is 19 pixels larger than its area and begins
    // 9 before it, at 20 - 9 = 11.
    EXPECT_EQ(Covered({40, 40}, {20, 20, 21, 21}, kCenterPicture), QRect(11, 11, 40, 40));
    EXPECT_TRUE(Covered({0, 0}, {0, 0, 100, 100}, kFitPicture).isNull());
}

TEST(WindowUtilsTest, ThinLinesOfALargePictureStay) {
    QPixmap picture(300, 300);
    picture.fill(Qt::white);
    QPainter pen(&picture);
    for (const int x : {50, 150}) {
        pen.fillRect(x, 0, 1, 300, Qt::black);
    }
    pen.end();
    QImage image(100, 100, QImage::Format_RGB32);
    QPainter painter(&image);
    painter.scale(0.5, 0.5);
    DrawPicture(painter, {0, 0, 200, 200}, picture, kStretchPicture);
    painter.end();
    for (const int x : {16, 50}) {
        EXPECT_NEAR(image.pixelColor(x, 40).lightness(), 170, 10) << x;
    }
    EXPECT_EQ(image.pixelColor(30, 40), QColor(Qt::white));
}

}  // namespace
