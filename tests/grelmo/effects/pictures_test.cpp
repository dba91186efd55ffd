// Text, gradient, and the effects that show files.
#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include "grelmo/effects/pictures/gif_effect.h"
#include "grelmo/effects/pictures/gradient_effect.h"
#include "grelmo/effects/pictures/picture_effect.h"
#include "grelmo/effects/pictures/text_effect.h"
#include "grelmo/effects/pictures/video_effect.h"
#include "tests/common/support/media_files.h"
#include "tests/common/support/phone_photo.h"
#include "tests/grelmo/support/effects.h"

namespace {

// An upper limit for slow machines; the waits end as soon as their condition holds.
constexpr int kPatienceMs = 60'000;

std::string Lit(const QImage &image) {
    return Letters(image, {Qt::black, Qt::white});
}

int Grey(const CEffect &effect) {
    return qGreen(effect.image.pixel(0, 0));
}

QString Video() {
    return MakeMedia("greys.avi", Greys(2));
}

/// Three frames: black, grey, white.
QString Gif() {
    return MakeMedia("three.gif", {"-f", "lavfi", "-i", "color=s=8x8:r=3:d=1,format=gray,geq=lum=N*120"});
}

class Pictures : public testing::Test, public CEffectProject {
protected:
    // The body of a destructor runs before the members go, so the process has left the temporary
    // folder by the time that folder is deleted.
    ~Pictures() override { QDir::setCurrent(before); }

    const QString before = QDir::currentPath();
    QTemporaryDir folder;
};

}  // namespace

TEST(Text, StandsOrScrollsWordByWord) {
    // The offset acts across the direction of movement: it shifts rows for Still, Left and Right,
    // and columns for Up and Down. A scrolled text starts outside the area, so after 2 steps to
    // the left in 5 columns the L begins at column 5 - 2 = 3. A period of -1 is not compared.
    const struct {
        const char *text;
        TextMode mode;
        int offset;
        QSize size;
        int steps, period;
        const char *picture;
    } cases[] = {
        {"L", TextMode::Still, 1, {8, 4}, 3, -1, "00000000 00100000 00100000 00111000"},
        {"LT", TextMode::Left, 0, {5, 3}, 0, 13, "00000 00000 00000"},
        {"LT", TextMode::Left, 0, {5, 3}, 2, 13, "00010 00010 00011"},
        {"LT", TextMode::Right, -1, {5, 3}, 4, 13, "00100 00100 00000"},
        {"L T", TextMode::Up, 1, {4, 4}, 4, 11, "0100 0100 0111 0000"},
        {"L T", TextMode::Down, 0, {4, 4}, 3, 11, "0000 1000 1000 1110"},
    };
    for (const auto &test : cases) {
        CTextEffect effect;
        effect.font.setPointSize(3);
        effect.text = test.text;
        effect.mode = test.mode;
        effect.offset = test.offset;
        effect.InitSize(test.size.width(), test.size.height());
        for (int i = 0; i < test.steps; ++i) {
            effect.Step();
        }
        EXPECT_EQ(Lit(effect.image), test.picture) << int(test.mode);
        EXPECT_TRUE(test.period < 0 || effect.period == test.period) << effect.period;
    }
}

TEST(Text, ALargeOneStandsInTheMiddle) {
    CTextEffect effect;
    effect.text = "H";
    effect.font.setPointSize(20);
    effect.InitSize(61, 61);
    QRect ink;
    for (int i = 0; i < effect.pixelCount; ++i) {
        const QPoint point(i % 61, i / 61);
        // Only bright pixels count, which leaves out faint edges of the letter. Uniting with an
        // empty QRect changes nothing.
        ink |= qRed(effect.image.pixel(point)) > 128 ? QRect(point, point) : QRect();
    }
    EXPECT_GT(ink.height(), 14);
    EXPECT_LE((ink.center() - QPoint(30, 30)).manhattanLength(), 4);
}

TEST(Gradient, StandsScrollsOrCyclesThroughItsPegs) {
    CGradientEffect effect;
    effect.pegs = {{Qt::red, 0, false}, {Qt::green, 0.5, true}, {Qt::blue, 1, true}};
    const auto at = [&effect](int x) { return effect.image.pixel(x, 0); };
    effect.moving = false;
    effect.InitSize(101, 1);
    // The flag belongs to the stretch that a peg begins. Red has it off, so red stands unmixed up
    // to 0.5, while green runs evenly into blue and is half mixed at 0.75.
    EXPECT_EQ(at(48), qRgb(255, 0, 0));
    EXPECT_TRUE(IsNear(at(75), qRgb(0, 125, 130), 4));

    effect.moving = true;
    effect.Setup(true);
    effect.Play(12'500);  // a cycle and a quarter
    // The colours have moved right by a quarter, so column x shows the place x / 100 - 0.25,
    // wrapped round. Column 0 shows 0.75, column 23 is almost blue at 0.98, and column 26 is back
    // at red.
    EXPECT_TRUE(IsNear(at(0), qRgb(0, 125, 130), 4));
    EXPECT_TRUE(IsNear(at(100), qRgb(0, 127, 127), 4));
    EXPECT_TRUE(IsNear(at(23), qRgb(0, 8, 247), 4));
    EXPECT_EQ(at(26), qRgb(255, 0, 0));

    effect.direction = GradientDirection::None;
    effect.length = 100;
    effect.Setup(true);
    std::vector<QRgb> colors;
    for (int tick = 0; tick < 5; ++tick) {
        effect.Play(25);
        // Without a direction the whole area has one colour, so any column will do. Four ticks of
        // 25 ms make a cycle of 100: the places are 0.25, 0.5, 0.75, 1 and again 0.25.
        colors.push_back(at(7) & RGB_MASK);
    }
    EXPECT_EQ(colors, (std::vector<QRgb>{0xff0000, 0x00ff00, 0x007f7f, 0x0000ff, 0xff0000}));
}

TEST_F(Pictures, APictureComesFromTheMediaFolderWithoutBeingWaitedFor) {
    QDir::setCurrent(folder.path());
    QDir().mkdir("Media");
    QImage picture(4000, 2000, QImage::Format_RGB32);
    picture.fill(Qt::blue);
    QPainter(&picture).fillRect(0, 0, 2000, 2000, Qt::red);
    picture.save("Media/a.b.png");

    CPictureEffect effect;
    effect.beatMode = BeatMode::Beat;
    // This path does not exist, so the name alone has to be found in the Media folder of the
    // current directory. The dot inside the name must not be taken for its extension.
    effect.file = "C:/gone/a.b.png";
    // The picture fits into the 400 by 400 frame as 400 by 200, from y = 100 to 300. The part
    // chosen, x from 100 to 300 and y from 0 to 200, thus has an empty upper half, and below it
    // red meets blue in the middle.
    effect.part = {true, {100, 0, 200, 200}, {0, 0, 400, 400}};
    const QSize iconSize = effect.Icon().image.size();
    EXPECT_EQ(iconSize.width(), 2 * iconSize.height());
    EXPECT_LT(iconSize.width(), 400);
    effect.InitSize(2, 2);
    // In beat mode the effect asks for time only until its picture has arrived, so it is played
    // until it no longer does.
    ASSERT_TRUE(QTest::qWaitFor([&] { return effect.Play(25), !effect.IsTimeDriven(); }, kPatienceMs));
    EXPECT_EQ(effect.Icon().image.size(), iconSize);
    EXPECT_EQ(Letters(effect.image, {QColor(0, 0, 0, 0), Qt::red, Qt::blue}), "00 12");
    EXPECT_EQ(effect.file, QDir::currentPath() + "/Media/a.b.png");

    effect.SetFile("nowhere.png");
    AwaitPicture(effect);
    EXPECT_EQ(effect.file, "nowhere.png");
}

TEST_F(Pictures, APhotoStandsAsItsPhoneWasHeld) {
    QImage lying(80, 40, QImage::Format_RGB32);
    lying.fill(Qt::black);
    QPainter(&lying).fillRect(0, 0, 40, 40, Qt::white);
    CPictureEffect effect;
    effect.file = folder.filePath("photo.jpg");
    ASSERT_TRUE(SavePhonePhoto(effect.file, lying));

    EXPECT_EQ(effect.Icon().image.size(), QSize(40, 80));
    effect.InitSize(2, 2);
    AwaitPicture(effect);
    // The white left half of the stored image is the top once the photo is turned upright. The
    // icon must be turned too, both before and after the picture is loaded.
    EXPECT_EQ(Lit(effect.image), "11 00");
    EXPECT_EQ(effect.Icon().image.size(), QSize(40, 80));
}

TEST_F(Pictures, AGifFadesFromFrameToFrameOrStepsOnBeats) {
    CGifEffect effect;
    effect.file = Gif();
    effect.InitSize(3, 2);
    AwaitPicture(effect);
    // Five ticks lead from one frame to the next: 120 / 5 = 24 a tick on the way up, and 240 / 5 =
    // 48 from the last frame back to the first.
    const int expected[] = {0, 24, 48, 72, 96, 120, 144, 168, 192, 216, 240, 192, 144, 96, 48, 0, 24};
    for (const int grey : expected) {
        effect.Play(25);
        EXPECT_NEAR(Grey(effect), grey, 4);
    }

    CGifEffect onBeats(effect);
    onBeats.beatMode = BeatMode::Beat;
    onBeats.InitSize(2, 2);
    ASSERT_TRUE(QTest::qWaitFor([&] { return onBeats.Play(25), !onBeats.IsTimeDriven(); }, kPatienceMs));
    EXPECT_EQ(onBeats.image.pixel(0, 0), qRgb(0, 0, 0));
    for (const int grey : {120, 240, 0}) {
        onBeats.Step();
        EXPECT_NEAR(Grey(onBeats), grey, 2);
    }
}

TEST_F(Pictures, AVideoShowsTheFrameOfTheTimeThatWasCounted) {
    const struct {
        // A frame lasts 40 ms, so 400 ms is frame 10 and 200 ms more is frame 15. Reaching the
        // stop at 1000 leads back to the start. A stop beyond the end of the video wraps at 2000
        // ms, and one before the start leaves the picture standing.
        int start, stop;
        std::vector<int> frames;  // 200 ms apart
    } cases[] = {{400, 1000, {10, 15, 20, 10, 15}}, {1600, 9000, {40, 45, 40}}, {800, 0, {20, 20, 20}}};
    for (const auto &test : cases) {
        CVideoEffect effect;
        effect.file = Video();
        effect.start = test.start;
        effect.stop = test.stop;
        effect.InitSize(4, 4);
        for (const int frame : test.frames) {
            AwaitPicture(effect);
            EXPECT_EQ(FrameShown(Grey(effect)), frame) << test.start;
            effect.Play(200);
        }
        effect.Rewind();
        // Playing 0 ms asks for the frame at the start without moving the time on.
        effect.Play(0);
        AwaitPicture(effect);
        EXPECT_EQ(FrameShown(Grey(effect)), test.frames.front());
    }
}

TEST_F(Pictures, TheAreasOfAVideoShowTheSameFrameInEveryTick) {
    CVideoEffect layer;
    layer.file = Video();
    layer.stop = 2000;
    std::vector<std::unique_ptr<CEffect>> copies;
    for (EffectArea area({4, 4}); area.index < 20; ++area.index) {
        copies.emplace_back(CloneEffect(&layer))->Init(area);
    }
    QSet<int> seen;
    const auto tick = [&] {
        for (const auto &copy : copies) {
            copy->Play(40);
            // Whatever the first copy shows, the others must show in the same tick, even while
            // frames are still being decoded.
            EXPECT_EQ(Grey(*copy), Grey(*copies.front()));
        }
        seen.insert(Grey(*copies.front()));
        // More than ten different greys prove that the video runs; copies that all stayed on one
        // frame would agree as well.
        return seen.size() > 10;
    };
    EXPECT_TRUE(QTest::qWaitFor(tick, kPatienceMs));
}
