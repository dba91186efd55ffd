/*
 * Renders transitions between two plain pictures and reads the frames as text. At makes a
 * transition at a given percentage, and Picture paints it and turns each pixel into a character,
 * so expectations can be written as small drawings. Further tests go through every kind that
 * ForEachKind finds, at awkward sizes and with a transparent scene. The last test is apart from
 * these: it builds a stand-alone page from blocks and applies its triggers back to them.
 */
#include <gtest/gtest.h>

#include "grelmo/effects/effect.h"
#include "grelmo/project/playing/transition_painter.h"
#include "grelmo/project/scenes/transition.h"
#include "grelmo/project/standalone/stand_alone_data.h"

namespace {

using Family = TransitionFamily;
// Opaque blue and opaque red as 0xAARRGGBB. They share no channel, so a mix equals neither of
// them.
constexpr QRgb kBelow = 0xff0000ff, kOwn = 0xffff0000;

QImage Filled(QSize size, QRgb color) {
    // A new QImage holds arbitrary pixels until it is filled.
    QImage image(size, kImageFormat);
    image.fill(color);
    return image;
}

CTransition At(Family family, int kind, int percent, int number = 2) {
    CTransition transition("", family, kind);
    transition.number = number;
    transition.SetProgress(percent);
    return transition;
}

/// '#' for the scene, '.' for what lies below, '+' for a mix and ' ' for black.
QString Picture(const CTransition &transition, QSize size, bool closing = false) {
    CTransitionPainter painter;
    const QImage below = Filled(size, kBelow), own = Filled(size, kOwn);
    // The frame is a reference, so the painter and both pictures have to live until the text is
    // done.
    const QImage &frame = painter.Render(transition, below, own, closing);
    QString rows;
    // The '/' ends each row, so pixel (x, y) stands at y * (width + 1) + x.
    for (int y = 0; y < size.height(); ++y, rows += '/') {
        for (int x = 0; x < size.width(); ++x) {
            const QRgb pixel = frame.pixel(x, y);
            // The mask drops alpha, so black counts as black however transparent it is.
            rows += pixel == kOwn ? '#' : pixel == kBelow ? '.' : (pixel & RGB_MASK) ? '+' : ' ';
        }
    }
    return rows;
}

template <class Check>
void ForEachKind(Check check) {
    // Takes Circles as the last family; one added behind it would not be visited.
    for (int family = 0; family <= int(Family::Circles); ++family) {
        for (int kind = 0; kind < KindCount(Family(family)); ++kind) {
            SCOPED_TRACE(testing::Message() << "family " << family << ", kind " << kind);
            check(Family(family), kind);
        }
    }
}

}  // namespace

TEST(Transitions, ShowWhatTheirKindSays) {
    // On 4 by 4 pixels, 25 percent is one column or row: Move 0 brings the scene in from the right
    // as "...#". Fade 1 is black halfway. Fade 2 has half its squares in at 50 percent and mixes
    // the others at 75. At 10 percent a Scale has not reached a pixel yet.
    const struct {
        Family family;
        int kind, percent;
        const char *picture;
    } cases[] = {
        {Family::Fade, 0, 25, "++++/++++/++++/++++/"},  {Family::Fade, 1, 50, "    /    /    /    /"},
        {Family::Fade, 2, 50, "##../##../..##/..##/"},  {Family::Fade, 2, 75, "##++/##++/++##/++##/"},
        {Family::Move, 0, 25, "...#/...#/...#/...#/"},  {Family::Move, 1, 25, "#.../#.../#.../#.../"},
        {Family::Move, 2, 25, "..../..../..../####/"},  {Family::Move, 3, 25, "####/..../..../..../"},
        {Family::Move, 5, 50, "..../..../##../##../"},  {Family::Move, 6, 50, "..##/..##/..../..../"},
        {Family::Scale, 0, 50, "..../.##./.##./..../"}, {Family::Scale, 1, 50, "####/#..#/#..#/####/"},
        {Family::Scale, 2, 50, ".##./.##./.##./.##./"}, {Family::Scale, 4, 25, "...#/...#/...#/...#/"},
        {Family::Scale, 6, 25, "####/..../..../..../"}, {Family::Scale, 0, 10, "..../..../..../..../"},
        {Family::Scale, 1, 90, "####/####/####/####/"}, {Family::Rotate, 0, 50, "..../.##./.##./..../"},
        {Family::Lines, 0, 25, "#.../...#/#.../...#/"}, {Family::Lines, 1, 25, "#.#./..../..../.#.#/"},
        {Family::Lines, 2, 25, "#.../#.../..#./..#./"}, {Family::Lines, 2, 10, "..../..../..../..../"},
        {Family::Lines, 3, 25, "##../..../..##/..../"},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(Picture(At(c.family, c.kind, c.percent), {4, 4}), c.picture) << &c - cases;
    }
    // An odd size has a middle pixel, (10, 10), which stands at 10 * 22 + 10.
    const QString disc = Picture(At(Family::Circles, 0, 25), {21, 21});
    EXPECT_TRUE(disc[0] == '.' && disc[10 * 22 + 10] == '#');
    // A radius of 5.5 covers about 95 pixels; 12 more or less allow for the jagged rim.
    EXPECT_NEAR(disc.count('#'), 3.14 * 5.5 * 5.5, 12);
    // The other kind closes in from outside, so at 75 percent it leaves as much of what lies below
    // as this disc covers.
    EXPECT_EQ(Picture(At(Family::Circles, 1, 75), {21, 21}).count('.'), disc.count('#'));

    CTransition slow = At(Family::Circles, 0, 0);
    slow.SetTiming(1000, 5000, true);
    EXPECT_TRUE(Picture(slow, {41, 41}).contains('+'));
    // The rim is soft from a duration of 5000 on, and one less makes it hard.
    slow.duration = 4999;
    EXPECT_FALSE(Picture(slow, {41, 41}).contains('+'));
}

TEST(Transitions, ASceneLeavesBackwardsOrIsPushedAway) {
    // Coming in, this would be "...#". Leaving backwards, the scene goes out to the right where it
    // came from and uncovers the left column. Without reverse it is pushed on to the left and
    // uncovers the right one.
    CTransition move = At(Family::Move, 0, 25);
    EXPECT_EQ(Picture(move, {4, 1}, true), ".###/");
    move.reverse = false;
    EXPECT_EQ(Picture(move, {4, 1}, true), "###./");
}

TEST(Transitions, BeginAndEndWholeOnPicturesOfAnySize) {
    ForEachKind([](Family family, int kind) {
        for (const QSize size : {QSize(1, 1), QSize(1, 30), QSize(30, 1), QSize(7, 5)}) {
            const int pixels = size.width() * size.height();
            // 0 has to work like any number, and 10 is more than some of these pictures have
            // pixels.
            for (const int number : {0, 2, 10}) {
                EXPECT_EQ(Picture(At(family, kind, 0, number), size).count('.'), pixels);
                EXPECT_EQ(Picture(At(family, kind, 100, number), size).count('#'), pixels);
                EXPECT_EQ(Picture(At(family, kind, 100, number), size, true).count('.'), pixels);
                // Not at 50, where the fade through black has no light at all.
                EXPECT_FALSE(Picture(At(family, kind, 60, number), size).contains(' '));
            }
        }
    });
}

TEST(Transitions, NeverPutOutOrLightUpWhatLiesAroundAShape) {
    // The scene is transparent all over, so whatever moves where, what lies below has to stay.
    const QImage below = Filled({20, 12}, kBelow), own = Filled({20, 12}, 0);
    ForEachKind([&](Family family, int kind) {
        if (family == Family::Fade && kind == 1) {
            return;  // through black
        }
        // One painter serves all percentages, so anything left from an earlier frame would show in
        // the next.
        CTransitionPainter painter;
        for (const int percent : {0, 30, 70, 100}) {
            CTransition transition = At(family, kind, percent);
            EXPECT_TRUE(painter.Render(transition, below, own, false) == below) << percent;
            transition.reverse = false;
            const QRgb corner = painter.Render(transition, below, own, true).pixel(19, 11);
            // The last pixel of 20 by 12. Blending may round it down by up to 2 from 255.
            EXPECT_GE(qBlue(corner), 253) << percent;
        }
    });
}

TEST(Transitions, DiscsAreCutByAListedShape) {
    const QImage below = Filled({3, 1}, kBelow), own = Filled({3, 1}, kOwn);
    QImage shape = Filled({3, 1}, 0xffffffff);
    // The first pixel is cut away, the second let through by half and the third kept whole. Half
    // of red 255 gives 128.
    shape.setPixel(0, 0, 0);
    shape.setPixel(1, 0, 0x80808080);
    CTransitionPainter painter;
    painter.SetShape(shape);
    const QImage &frame = painter.Render(At(Family::Circles, 0, 90), below, own, false);
    EXPECT_EQ(frame.pixel(0, 0), kBelow);
    EXPECT_NEAR(qRed(frame.pixel(1, 0)), 128, 1);
    EXPECT_EQ(frame.pixel(2, 0), kOwn);
}

TEST(StandAlonePage, ListsBlocksAndGivesTriggersBack) {
    std::vector<CSaPageItem> blocks{CSaPageItem("Intro")};
    CStandAloneData data;
    data.BuildStandAlonePage(blocks, 1, {});
    // Built a second time, the page has to be replaced and not extended: one block and the time
    // line make 2 items.
    data.BuildStandAlonePage(blocks, 61500, {});
    ASSERT_EQ(data.pages.at(0).items.Count(), 2);
    CSaPageItem &timeLine = *data.pages[0].items.At(1);
    // 3723004 ms are 1 h, 2 min, 3 s and 4 ms. From a day on, the milliseconds are left out, so
    // the last 1 of 90061001 doesn't show.
    for (const auto &[length, text] :
         {std::pair{61500, "01m 01s 500"}, {3723004, "01h 02m 03s 004"}, {90061001, "01d 01h 01m 01s"}}) {
        timeLine.length = length;
        EXPECT_EQ(timeLine.LengthText(), text);
    }

    // Belongs to the page, so changes reach the block only through ApplyStandAlonePage.
    CSaTimeTrigger &trigger = data.pages[0].items.At(0)->trigger;
    trigger.hasStart = trigger.hasEnd = true;
    trigger.startDate = trigger.endDate = QDate(2030, 1, 1);
    trigger.startTime = trigger.endTime = QTime(20, 0);
    data.ApplyStandAlonePage(blocks);
    // Start and end are the same moment, which makes no period; one minute more does.
    EXPECT_FALSE(blocks[0].HasCalendarPeriod());
    trigger.endTime = QTime(20, 1);
    data.ApplyStandAlonePage(blocks);
    EXPECT_TRUE(blocks[0].HasCalendarPeriod());
}
