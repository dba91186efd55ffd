/*
 * Plays generated videos whose grey tells the number of each picture, so that a test can read from
 * GetFrame() which picture is shown and compare it with the clock. CAvVideoManager reports through
 * frameChanged and finished, which arrive while events are processed; the tests therefore wait
 * with spies. Open() answers at once whether a file can be played, while PlayFile() opens it later
 * and then plays. The same list of containers and codecs runs through both the timing test and the
 * seeking test, and the last tests look at single pixels.
 */
#include "common/media/video_manager.h"

#include <gtest/gtest.h>

#include <QElapsedTimer>
#include <QSignalSpy>
#include <QTest>
#include <set>

#include "tests/common/support/media_files.h"

namespace {

// Matches the 25 pictures per second of the generated files: picture 30 is due at 1200 ms.
constexpr double kFrameMs = 40;

// The ending of the name also picks the container, as ffmpeg goes by it unless told otherwise.
struct VideoFile {
    const char *name;
    QStringList arguments;
};

// The silence has no end of its own, so -shortest stops the file together with its pictures.
const QStringList kSilence{"-f", "lavfi", "-i", "anullsrc=r=22050:cl=mono", "-shortest"};

// PlaysAFileOnceItIsOpenWithoutWaitingForIt takes the first two entries by their place. With -g
// 100 a key picture may be further away than the 50 pictures of the file, so a seek has to decode
// its way from the start.
const VideoFile kVideoFiles[] = {
    {"mute.mp4", Greys(2)},
    {"sound.mp4", Greys(2) + kSilence},
    {"odd.avi", Greys(2, 25, "61x47") + kSilence + QStringList{"-c:v", "mpeg4", "-bf", "2", "-pix_fmt", "yuv420p"}},
    {"old.avi", Greys(2) + QStringList{"-c:v", "mjpeg"}},
    {"phone.mov", Greys(2) + QStringList{"-g", "100"}},
    {"web.webm", Greys(2) + QStringList{"-c:v", "libvpx", "-b:v", "1M"}},
    {"live.mkv", Greys(2) + QStringList{"-f", "matroska", "-live", "1"}},
    {"broadcast.ts", Greys(2) + kSilence},
    // Every third picture is missing, the others keep their times.
    {"uneven.mp4", Greys(2) + QStringList{"-vf", "select='mod(n,3)'", "-fps_mode", "vfr"}},
};

// The middle pixel is enough, as the whole picture has one grey. No picture gives -1, which no
// real picture has.
int ShownIn(const QImage &image) {
    return image.isNull() ? -1 : FrameShown(qGreen(image.pixel(image.width() / 2, image.height() / 2)));
}

int Shown(const CAvVideoManager &video) {
    return ShownIn(video.GetFrame());
}

}  // namespace

TEST(VideoManager, ShowsEachPictureWhenItsTimeHasCome) {
    constexpr int kStartMs = 1000, kEndMs = 2000, kMostPlays = 10;
    for (const VideoFile &kind : kVideoFiles) {
        SCOPED_TRACE(kind.name);
        std::set<int> missing;  // the first ones after a seek may be over when they are found
        // Playing starts at 1000 ms, which is picture 25, so 25 and 26 are the ones let off. In
        // uneven.mp4 the multiples of three were dropped and can't be waited for.
        for (int picture = 27; picture < 50; ++picture) {
            if (picture % 3 != 0 || kind.name != QString("uneven.mp4")) {
                missing.insert(picture);
            }
        }
        CAvVideoManager video;
        ASSERT_TRUE(video.Open(MakeMedia(kind.name, kind.arguments), true));
        QElapsedTimer timer;
        QObject::connect(&video, &CAvVideoManager::frameChanged, [&] {
            // Picture 30 is due at 1200 ms; shown 210 ms after the start at 1000, it is 10 ms
            // late. The empty frame at the end counts as -1 and gives about 2040, which passes the
            // first check and removes nothing from the set.
            const double late = kStartMs + timer.nsecsElapsed() / 1e6 - Shown(video) * kFrameMs;
            EXPECT_GE(late, -41) << Shown(video);
            // Up to 40 ms late, a picture still appears within its own time, before the next one
            // is due.
            if (late <= 40) {
                missing.erase(Shown(video));
            }
        });
        bool endsInTime = false;
        // A busy machine holds some up, but not the same ones each time.
        for (int play = 0; play < kMostPlays && !(missing.empty() && endsInTime); ++play) {
            QSignalSpy finished(&video, &CAvVideoManager::finished);
            video.Seek(kStartMs);
            // Starts after the seek and just before Play, so the time spent on seeking doesn't
            // count as lateness.
            timer.start();
            video.Play();
            ASSERT_TRUE(finished.wait(5000));
            const qint64 end = kStartMs + timer.elapsed();
            // Ending early is wrong in each play, whereas ending late is forgiven as long as one
            // play ends in time.
            EXPECT_GE(end, kEndMs - 90);
            endsInTime = endsInTime || end <= kEndMs + 90;
            EXPECT_TRUE(video.GetFrame().isNull());
            EXPECT_EQ(video.GetPosition(), 0);
            EXPECT_EQ(finished.count(), 1);
        }
        EXPECT_TRUE(endsInTime);
        EXPECT_TRUE(missing.empty()) << "late each time: " << testing::PrintToString(missing);
    }
}

TEST(VideoManager, PlaysAFileOnceItIsOpenWithoutWaitingForIt) {
    const VideoFile &kind = kVideoFiles[0], &other = kVideoFiles[1];
    const QString file = MakeMedia(kind.name, kind.arguments), second = MakeMedia(other.name, other.arguments);
    CAvVideoManager video;
    QSignalSpy changed(&video, &CAvVideoManager::frameChanged), finished(&video, &CAvVideoManager::finished);

    video.PlayFile(file);
    // Opening is still to come at this point, so a caller can't ask for length or position right
    // after PlayFile.
    EXPECT_FALSE(video.IsOpen()) << "the caller goes on";
    ASSERT_TRUE(changed.wait(5000));
    EXPECT_TRUE(video.IsPlaying());
    EXPECT_EQ(Shown(video), 0);
    ASSERT_TRUE(finished.wait(5000));

    video.Close();
    changed.clear();
    // Close also has to call off an opening that is still under way. The missing file after it
    // must not bring the first one back, and 300 ms are left for a late picture to show itself.
    video.PlayFile(file);
    video.Close();
    video.PlayFile("/no/such/file.mp4");
    QTest::qWait(300);
    EXPECT_FALSE(video.IsOpen());
    EXPECT_EQ(changed.count(), 0) << "closed before it was open";

    video.PlayFile(file);
    video.PlayFile(second);
    ASSERT_TRUE(changed.wait(5000));
    ASSERT_TRUE(finished.wait(5000));
    // The spy was not cleared, so one of the two is the play at the top. Had the first file of
    // this pair played to its end as well, there would be three.
    EXPECT_EQ(finished.count(), 2) << "only the second one plays";
}

TEST(VideoManager, FindsThePictureOfAnyTime) {
    for (const VideoFile &kind : kVideoFiles) {
        // Where a picture is missing, the one before it stays, so number and time don't match
        // there.
        if (QString(kind.name) == "uneven.mp4") {
            continue;
        }
        SCOPED_TRACE(kind.name);
        CAvVideoManager video;
        ASSERT_TRUE(video.Open(MakeMedia(kind.name, kind.arguments), false));
        QSignalSpy changed(&video, &CAvVideoManager::frameChanged);
        video.Pause();
        // The order makes it jump forwards, far back, on to the very next picture, to the start
        // and ahead again.
        for (const int frame : {30, 49, 12, 13, 0, 44}) {
            // Picture 30 lasts from 1200 to 1240, and 1230 is late within it. Rounding to the
            // nearest picture would give 31.
            video.Seek(int(frame * kFrameMs + 30));
            ASSERT_TRUE(changed.wait(5000));
            EXPECT_EQ(Shown(video), frame);
        }
        // A time beyond the end shows the last picture instead of none.
        video.Seek(60000);
        ASSERT_TRUE(changed.wait(5000));
        EXPECT_EQ(Shown(video), 49);
    }
}

TEST(VideoManager, FindsPicturesThatStandForSeconds) {
    // Pictures 0, 7 and 13 of a show of one picture each second, with nothing between them
    const QStringList slides =
        Greys(20, 1) +
        QStringList{"-vf", "select='eq(n,0)+eq(n,7)+eq(n,13)+eq(n,19)'", "-fps_mode", "vfr", "-bf", "2", "-g", "50"};
    CAvVideoManager video;
    ASSERT_TRUE(video.Open(MakeMedia("slides.mp4", slides), false));
    QSignalSpy changed(&video, &CAvVideoManager::frameChanged);
    video.Pause();
    // A picture stands until the next one that was kept: 12.5 s lies between 7 and 13 and shows 7.
    // At 18.5 s it is still 13, because 19 was kept too and follows it.
    const struct {
        int seconds;
        int picture;
    } cases[] = {{12, 7}, {18, 13}, {3, 0}, {8, 7}, {6, 0}};
    for (const auto &one : cases) {
        video.Seek(one.seconds * 1000 + 500);
        ASSERT_TRUE(changed.wait(5000));
        EXPECT_EQ(Shown(video), one.picture);
    }
}

TEST(VideoManager, TurnsThePicturesOfPhonesUpright) {
    QFile flat(MakeMedia("flat.mp4",
                         {"-f", "lavfi", "-i", "color=black:s=64x32:r=25:d=0.2,drawbox=w=32:h=32:c=white:t=fill"}));
    ASSERT_TRUE(flat.open(QIODevice::ReadOnly));
    QByteArray lying = flat.readAll();
    // The matrix of its track turns to the left.
    const QByteArray turn = QByteArray::fromHex("000000000001000000000000ffff000000000000");
    // As many bytes are put in as are taken out, so sizes and offsets elsewhere in the file still
    // hold.
    lying.replace(lying.indexOf("tkhd") + 44, turn.size(), turn);
    CAvVideoManager video;
    ASSERT_TRUE(video.Open(MakeFile("lying.mp4", lying), false));
    video.Play();
    // Play has the first picture ready when it returns, so nothing is waited for. The white left
    // half has to come out on top; a turn the other way would put it at the bottom.
    ASSERT_EQ(video.GetFrame().size(), QSize(32, 64));
    EXPECT_GT(qGreen(video.GetFrame().pixel(16, 5)), 200);
    EXPECT_LT(qGreen(video.GetFrame().pixel(16, 58)), 50);
}

TEST(VideoManager, SeeksLoopsAndChangesSpeedAtOnce) {
    CAvVideoManager video;
    ASSERT_TRUE(video.Open(MakeMedia("sound.mp4", Greys(2) + kSilence), true));
    QSignalSpy finished(&video, &CAvVideoManager::finished);
    QElapsedTimer call;
    qint64 longest = 0;
    const auto timed = [&](auto action) {
        call.start();
        action();
        longest = std::max(longest, call.elapsed());
    };
    timed([&] { video.Play(); });
    QTest::qWait(200);
    timed([&] { video.Seek(1000); });
    QTest::qWait(60);
    // 60 ms after a seek to 1000 it is 1060, within picture 26, which lasts from 1040 to 1080.
    EXPECT_NEAR(Shown(video), 26, 1);
    timed([&] { video.SetSpeed(100); });
    QTest::qWait(100);
    // At speed 100 the 100 ms of waiting count as 600, six times as fast. The picture may lag
    // further behind than the position does.
    EXPECT_NEAR(video.GetPosition(), 1060 + 600, 80);
    EXPECT_NEAR(Shown(video) * kFrameMs, video.GetPosition(), 150);
    timed([&] { video.SetSpeed(0); });
    const int before = video.GetPosition();
    QTest::qWait(200);
    // Speed 0 is slow but no standstill: 200 ms move the position by 10, a twentieth of the normal
    // pace.
    EXPECT_NEAR(video.GetPosition(), before + 10, 5);

    timed([&] { video.Pause(); });
    const int paused = video.GetPosition();
    QTest::qWait(50);
    EXPECT_EQ(video.GetPosition(), paused);
    timed([&] { video.SetSpeed(50); });
    // Leaves 100 ms at normal speed until the end, so the loop comes round soon.
    timed([&] { video.Seek(1900); });
    timed([&] { video.Play(); });
    // Who loops starts again as soon as the end is there; no dark moment lies between.
    int dark = 0;
    // Play is called from within the finished signal, so the manager has to be ready for a new
    // start while it is still reporting the end. The handler has run by the time wait returns,
    // hence picture 0 is expected at once.
    QObject::connect(&video, &CAvVideoManager::finished, [&] { timed([&] { video.Play(); }); });
    QObject::connect(&video, &CAvVideoManager::frameChanged, [&] { dark += video.GetFrame().isNull(); });
    ASSERT_TRUE(finished.wait(3000));
    EXPECT_EQ(Shown(video), 0);
    QTest::qWait(300);
    // 300 ms after the new start is 7.5 pictures in, which also shows that the speed of 50 is the
    // normal one.
    EXPECT_NEAR(Shown(video), 7, 1);
    EXPECT_EQ(dark, 0);

    timed([&] { video.Stop(); });
    EXPECT_TRUE(video.GetFrame().isNull());
    // After Stop a seek moves the position but brings no picture back.
    video.Seek(500);
    QTest::qWait(50);
    EXPECT_TRUE(video.GetFrame().isNull());
    EXPECT_EQ(video.GetPosition(), 500);
    timed([&] { video.StopAndClose(); });
    EXPECT_FALSE(video.IsOpen());
    EXPECT_LE(longest, 20);
}

TEST(VideoManager, SeeksAtEveryTickStillShowAPicture) {
    CAvVideoManager video;
    ASSERT_TRUE(video.Open(MakeMedia("big.mp4", Greys(2, 25, "1280x720") + QStringList{"-g", "100"}), false));
    QSignalSpy changed(&video, &CAvVideoManager::frameChanged);
    video.Play();
    for (int tick = 0; tick < 40; ++tick) {
        // Picture 45 of a large video with few key pictures takes a while to reach. If each new
        // seek threw away the work of the one before, 40 seeks in a second would show nothing
        // until they stopped.
        video.Seek(1800);
        QTest::qWait(25);
    }
    EXPECT_GE(changed.count(), 3);
    EXPECT_NEAR(Shown(video), 45, 1);
}

TEST(VideoManager, RefusesWhatHoldsNoPictures) {
    QFile whole(MakeMedia("mute.mp4", Greys(2)));
    ASSERT_TRUE(whole.open(QIODevice::ReadOnly));
    const QByteArray bytes = whole.readAll();
    QByteArray spoilt = bytes;
    // The first 64 bytes stay, so the file still starts like a video. The damage is computed and
    // not random, which makes it the same in each run.
    for (int i = 64; i < spoilt.size(); i += 7) {
        spoilt[i] = char(i * 31);
    }
    // Sound comes from the first input and one red picture from the second, marked as a cover. A
    // file like that has a video stream and still isn't a video.
    const QStringList cover{"-f",  "lavfi", "-i",    "color=red:s=64x64:d=0.04", "-map",        "0:a", "-map",
                            "1:v", "-c:v",  "mjpeg", "-disposition:v",           "attached_pic"};
    const QString refused[] = {
        "/nowhere.mp4",
        MakeFile("empty.mp4", ""),
        MakeFile("cut.mp4", bytes.left(bytes.size() / 2)),
        MakeFile("spoilt.mp4", spoilt),
        MakeMedia("cover.mp3", Clicks(3) + cover),
    };
    CAvVideoManager video;
    for (const QString &file : refused) {
        // A good video is open before each attempt, so a refusal is also shown to close what was
        // there. Play and Seek then have to do nothing.
        ASSERT_TRUE(video.Open(MakeMedia("mute.mp4", Greys(2)), false));
        EXPECT_FALSE(video.Open(file, true)) << file.toStdString();
        EXPECT_FALSE(video.IsOpen());
        video.Play();
        video.Seek(100);
        EXPECT_FALSE(video.IsPlaying());
    }
}

TEST(VideoManager, CutsOutWhatADisplayShowsUnderASelection) {
    CAvVideoManager video;
    // Left half white, right half black, 60 x 30
    ASSERT_TRUE(video.Open(
        MakeMedia("halves.avi", {"-f", "lavfi", "-i", "color=black:s=60x30:r=25:d=0.2,drawbox=w=30:h=30:c=white:t=fill",
                                 "-c:v", "rawvideo", "-pix_fmt", "bgr24"}),
        false));
    // Opened without playing, there is no picture yet; Play brings the first.
    EXPECT_TRUE(video.GetFrame().isNull());
    video.Play();
    ASSERT_EQ(video.GetFrame().size(), QSize(60, 30));
    EXPECT_EQ(video.GetFrame().format(), QImage::Format_RGB888);
    // Raw video loses nothing, so exact values can be expected. Columns 29 and 30 are the last
    // white and the first black one, so a shift by a single pixel shows.
    EXPECT_EQ(qGreen(video.GetFrame().pixel(29, 5)), 255);
    EXPECT_EQ(qGreen(video.GetFrame().pixel(30, 5)), 0);
}

TEST(VideoManager, ShowsTheRightEdgeOfAVideoOfAnyWidth) {
    // None of the widths is a multiple of 8, so code that converts pixels in blocks has a rest to
    // deal with at the right edge: 100 is 12 blocks of 8 and 4 more.
    for (const int width : {60, 100, 854}) {
        CAvVideoManager video;
        ASSERT_TRUE(video.Open(MakeMedia(QString("white-%1.avi").arg(width),
                                         {"-f", "lavfi", "-i", QString("color=white:s=%1x32:r=25:d=0.2").arg(width),
                                          "-c:v", "rawvideo", "-pix_fmt", "yuv420p"}),
                               false));
        video.Play();
        ASSERT_EQ(video.GetFrame().width(), width);
        for (int x = width - 8; x < width; ++x) {
            // Not exactly 255, since the way from YUV to RGB may round.
            EXPECT_GT(qGreen(video.GetFrame().pixel(x, 5)), 250) << x << " of " << width;
        }
    }
}
