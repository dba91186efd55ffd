/*
 * Plays a short generated clip and checks what CVideoPlayer shows and signals. The picture is
 * plain white on a black widget, so its place and size can be read from a screenshot by looking
 * for bright pixels. Other tests switch the player type at run time, to see which settings outlive
 * the back end, and follow the finished and menu signals. BackEnd() is called anew for each step,
 * because the object behind it may change with the type.
 */
#include "common/widgets/video/video_player.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

#include "tests/common/support/media_files.h"

namespace {

/// A white picture of 200 x 100, two seconds long
QString White() {
    // ffmpeg's lavfi input makes the clip without a source file: 25 frames per second for 2
    // seconds are 50 frames.
    return MakeMedia("white.mp4", {"-f", "lavfi", "-i", "color=white:s=200x100:r=25:d=2"});
}

/// The white part of the widget; null when all is black.
QRect WhitePart(QWidget &widget) {
    const QImage picture = widget.grab().toImage();
    QRect part;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            if (qGreen(picture.pixel(x, y)) > 128) {
                // Uniting a null rectangle with a pixel gives that pixel, so the result grows from
                // nothing to the bounds of all bright pixels. The threshold of 128 leaves room for
                // the small color errors of video compression.
                part |= QRect(x, y, 1, 1);
            }
        }
    }
    return part;
}

}  // namespace

TEST(VideoPlayer, ShowsThePictureInTheChosenMode) {
    CVideoPlayer player(kFfmpegVideo);
    player.resize(400, 100);
    player.show();
    ASSERT_TRUE(player.BackEnd().Load(White(), true));
    // Loading alone shows no picture; the widget stays black until Play.
    EXPECT_EQ(WhitePart(player), QRect());
    player.BackEnd().Play();
    // The clip is 2:1. In 400 x 100 it fits as 200 x 100 with (400 - 200) / 2 = 100 on the left;
    // in 400 x 400 as 400 x 200, 100 from the top. At its own size in 300 x 160 the margins are 50
    // and 30, and a smaller widget is filled entirely.
    const struct {
        QSize size;
        int mode;
        QRect white;
    } cases[] = {
        {{400, 100}, kKeepRatio, {100, 0, 200, 100}}, {{400, 400}, kKeepRatio, {0, 100, 400, 200}},
        {{300, 60}, kStretch, {0, 0, 300, 60}},       {{300, 160}, kOwnSize, {50, 30, 200, 100}},
        {{100, 50}, kOwnSize, {0, 0, 100, 50}},
    };
    for (const auto &one : cases) {
        player.resize(one.size);
        player.SetDisplayMode(one.mode);
        EXPECT_EQ(WhitePart(player), one.white);
    }
    player.BackEnd().Stop();
    EXPECT_EQ(WhitePart(player), QRect());
}

TEST(VideoPlayer, KeepsItsSettingsWhenThePlayerChanges) {
    CVideoPlayer player(kFfmpegVideo);
    QSignalSpy finished(&player, &CVideoPlayer::finished);
    player.SetDisplayMode(kStretch);
    player.SetVolume(30);
    ASSERT_TRUE(player.BackEnd().Load(White(), false));
    // Setting the type already in use must keep the loaded clip.
    player.SetPlayerType(kFfmpegVideo);
    EXPECT_TRUE(player.BackEnd().IsReady());
    player.BackEnd().Play();
    // Each change starts without a clip, also for 9, which is given as a bare number. The last
    // type returns to ffmpeg for the checks below.
    for (const int type : {int(kQtVideo), 9, int(kFfmpegVideo)}) {
        player.SetPlayerType(type);
        EXPECT_FALSE(player.BackEnd().IsReady());
    }
    EXPECT_EQ(player.BackEnd().GetDisplayMode(), kStretch);
    // Dropping a player in the middle of the clip is not its end.
    EXPECT_EQ(finished.count(), 0);

    ASSERT_TRUE(player.BackEnd().Load(White(), false));
    // Leaves 100 ms of the two seconds to play.
    player.BackEnd().SetPosition(1900);
    player.BackEnd().Play();
    EXPECT_TRUE(finished.wait(3000));
}

TEST(VideoPlayer, AsksForItsMenuWithTheRightButton) {
    for (const int type : {int(kFfmpegVideo), int(kQtVideo)}) {
        CVideoPlayer player(type);
        player.resize(200, 100);
        player.show();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&player));
        QSignalSpy menu(&player, &CVideoPlayer::showMenu);
        // The click must hit the child that covers this point, in the child's own coordinates; the
        // signal has to give the position in those of the player.
        QWidget *const target = player.childAt(50, 40);
        QTest::mouseClick(target, Qt::LeftButton, {}, target->mapFrom(&player, QPoint(50, 40)));
        EXPECT_EQ(menu.count(), 0);
        QTest::mouseClick(target, Qt::RightButton, {}, target->mapFrom(&player, QPoint(50, 40)));
        ASSERT_EQ(menu.count(), 1);
        EXPECT_EQ(menu[0][0].toPoint(), QPoint(50, 40));
    }
}

TEST(VideoPlayer, PlaysThroughTheSystemsPlayer) {
    CVideoPlayer player(kQtVideo);
    player.resize(200, 100);
    player.show();
    QSignalSpy finished(&player, &CVideoPlayer::finished);
    ASSERT_TRUE(player.BackEnd().Load(White(), true));
    // This back end gets ready some time after Load returns, and the length is read after that.
    ASSERT_TRUE(QTest::qWaitFor([&] { return player.BackEnd().IsReady(); }, 10000));
    EXPECT_NEAR(player.BackEnd().GetLength(), 2000, 100);
    player.BackEnd().Play();
    EXPECT_TRUE(finished.wait(10000));
}
