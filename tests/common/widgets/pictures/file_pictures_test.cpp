/*
 * Checks how photos reach a widget that asks for them while it paints. Page calls GetPhoto in each
 * paint event and keeps the result, which stays null until the picture is there; IsThere() runs
 * the event loop until a later paint has got it. The test pictures have two different halves, so a
 * few pixels tell how they were turned and scaled.
 */
#include "common/widgets/pictures/file_pictures.h"

#include <gtest/gtest.h>

#include <QPainter>
#include <QTemporaryDir>
#include <QTest>

#include "tests/common/support/phone_photo.h"

namespace {

/// Draws a photo as buttons and pages do.
struct Page : QWidget {
    explicit Page(const QString &file, const QSize &place = {}, Qt::AspectRatioMode mode = Qt::IgnoreAspectRatio)
        : file(file), place(place), mode(mode) {
        show();
    }

    void paintEvent(QPaintEvent *) override {
        const QPainter painter(this);
        photo = GetPhoto(painter, file, place, mode);
        paints++;
    }
    bool IsThere() {
        return QTest::qWaitFor([this] { return !photo.isNull(); });
    }

    const QString file;
    const QSize place;
    const Qt::AspectRatioMode mode;
    QPixmap photo;
    int paints = 0;
};

/// Its upper half is lit.
void SavePhoto(const QString &path, const QColor &light) {
    // The image is lying, 400 by 320 with its left half lit, and is expected upright: 320 by 400
    // with the light on top.
    QImage lying(400, 320, QImage::Format_RGB32);
    lying.fill(Qt::black);
    QPainter(&lying).fillRect(0, 0, 200, 320, light);
    ASSERT_TRUE(SavePhonePhoto(path, lying));
}

}  // namespace

TEST(FilePictures, APhotoStandsAndIsAsLargeAsItsPlaceNeeds) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("IMG_0101.JPG");
    SavePhoto(file, Qt::white);
    // A larger place doesn't enlarge the photo: 1000 by 100 gives 320 by 100. When expanding, 160
    // by 100 needs half the size, 160 by 200, while 1000 by 100 would need more than the whole and
    // gets 320 by 400.
    const struct {
        QSize place, size;
        Qt::AspectRatioMode mode = Qt::IgnoreAspectRatio;
    } cases[] = {{{}, {320, 400}},
                 {{60, 30}, {60, 30}},
                 {{1000, 100}, {320, 100}},
                 {{160, 100}, {160, 200}, Qt::KeepAspectRatioByExpanding},
                 {{1000, 100}, {320, 400}, Qt::KeepAspectRatioByExpanding}};
    for (const auto &[place, size, mode] : cases) {
        Page page(file, place, mode), other(file, place, mode);
        ASSERT_TRUE(page.IsThere() && other.IsThere());
        EXPECT_EQ(page.photo.size(), size);
        const QImage image = page.photo.toImage();
        for (const int x : {0, size.width() - 1}) {
            EXPECT_GT(qGreen(image.pixel(x, 0)), 200);
            EXPECT_LT(qGreen(image.pixel(x, size.height() - 1)), 50);
        }
    }
    EXPECT_EQ(GetFilePicture(file).size(), QSize(320, 400));
}

TEST(FilePictures, ALogoHasNoLightEdges) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("logo.png");
    QImage logo(401, 401, QImage::Format_ARGB32);
    logo.fill(qRgba(255, 255, 255, 0));
    for (int x = 0; x < 203; ++x) {
        for (int y = 0; y < logo.height(); ++y) {
            logo.setPixel(x, y, qRgb(0, 0, 0));
        }
    }
    ASSERT_TRUE(logo.save(file));
    Page page(file, {50, 50});
    ASSERT_TRUE(page.IsThere());
    const QImage shown = page.photo.toImage();
    ASSERT_EQ(shown.size(), QSize(50, 50));
    EXPECT_EQ(shown.pixelColor(10, 10).alpha(), 255);
    EXPECT_EQ(shown.pixelColor(40, 10).alpha(), 0);
    // The black ends at 203 * 50 / 401, about 25.3, so column 25 mixes both halves. The white of
    // the transparent half must not show there.
    for (int x = 0; x < 50; ++x) {
        EXPECT_EQ(shown.pixelColor(x, 10).red(), 0) << x;
    }
}

TEST(FilePictures, APhotoThatIsChosenAgainIsReadAgainAndOneThatCannotBeReadIsLeftAlone) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("photo.jpg");
    SavePhoto(file, Qt::black);
    Page page(file, {60, 30});
    ASSERT_TRUE(page.IsThere());
    SavePhoto(file, Qt::white);
    ForgetPicture(file);
    page.update();
    // The page may still hold the black photo, so IsThere() alone could be true too early.
    EXPECT_TRUE(QTest::qWaitFor([&] { return page.IsThere() && qGreen(page.photo.toImage().pixel(0, 0)) > 200; }));

    Page missing(folder.filePath("missing.jpg"));
    QTest::qWait(200);
    EXPECT_TRUE(missing.photo.isNull());
    // A file that can't be read must not make the page repaint over and over.
    EXPECT_LT(missing.paints, 5);
}
