/*
 * Drives a media lane with a fake player, and reads small real files with the media library. The
 * lane tests add blocks to a time line and then step or seek: each step moves a world clock and
 * the time line by separate amounts before the lane acts, so the player's position can be compared
 * with the time. Counters in the player show how often a file was loaded or placed. The library
 * test has to wait for its answers, and works in a temporary folder that it makes the current one.
 */
#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include "common/timeline/media_lane.h"
#include "common/timeline/media_library.h"
#include "tests/common/support/media_files.h"

namespace {

constexpr int kHourMs = 3600000;

/// Plays by the test's own clock. Files open only when the test lets them.
class CFakePlayer : public LanePlayer {
public:
    // The name is noted even when the answer is false, so a test can tell a file that is asked for
    // but not open yet from one that has been loaded.
    bool Prepare(const QString &name) override {
        prepared = name;
        return opens;
    }
    bool Load(const QString &name) override {
        ++loads;
        file = name;
        return name != "broken";
    }
    bool IsReady() const override { return true; }
    void SetPosition(int ms) override {
        ++placings;
        position = ms;
    }
    void Play() override { plays = true; }
    void Pause() override { plays = false; }
    void Stop() override { plays = false; }

    QString file, prepared;
    bool opens = true, plays = false;
    int position = 0, loads = 0, placings = 0;
};

class MediaLane : public testing::Test {
protected:
    // The line owns the block, and each block is allocated by itself, so the reference stays good
    // when the vector grows. A length of -1 leaves the end to UpdateEnds.
    CMediaTimeBlock &Add(const QString &file, int start, int length, int fileLength) {
        auto block = std::make_unique<CMediaTimeBlock>();
        block->media.file = file;
        block->media.length = fileLength;
        block->start = start;
        block->length = length;
        line.blocks.push_back(std::move(block));
        line.UpdateEnds();
        return *line.blocks.back()->AsMedia();
    }
    /// `ms` pass in the world, and `timeLineMs` on the time line.
    void Step(int ms, int timeLineMs) {
        now += std::chrono::milliseconds(ms);
        // The player moves on before the lane looks, by its state from the last step. A file that
        // starts in this step therefore gains its first milliseconds in the next one.
        player.position += player.plays ? ms : 0;
        time += timeLineMs;
        lane.Play(&line, time, kHourMs, now);
    }
    void RunTo(int end) {
        while (time < end) {
            Step(25, 25);
        }
    }
    void Seek(int ms) { lane.Hold(&line, time = ms, kHourMs); }

    CTimeLine line{"Music", kSoundTrack};
    CFakePlayer player;
    CMediaLane lane{player};
    CMediaClock::Time now;
    int time = 0;
};

}  // namespace

TEST_F(MediaLane, StaysWithTheTimeLineThroughSeeksPausesAndLoopsWithoutBeingPlacedInBetween) {
    Add("song", 1000, 900000, 700000);
    RunTo(600000);
    EXPECT_EQ(player.position, time - 1000);
    EXPECT_EQ(player.placings, 1) << "each placing is heard";

    lane.Pause();
    EXPECT_FALSE(player.plays);
    // The world goes on for 5 s and the time line for 80 ms. The player stood still, so the lane
    // has to make up the 80 ms and not the 5000.
    Step(5000, 80);
    EXPECT_TRUE(player.plays);
    EXPECT_EQ(player.position, time - 1000);

    Seek(700000);
    EXPECT_FALSE(player.plays);
    RunTo(702000);
    // The file is 700000 ms long and began at 1000, so its second pass begins at 701000. At 702000
    // it is at 1000 again.
    EXPECT_EQ(player.position, time - 701000) << "the file has begun again";
    Seek(900000);  // in its last seconds
    RunTo(900500);
    EXPECT_EQ(player.position, time - 701000);
    RunTo(901000);
    EXPECT_FALSE(player.plays);
    EXPECT_EQ(player.loads, 1);
}

TEST_F(MediaLane, KeepsUpWithTimeCodeThatRunsAtItsOwnPace) {
    Add("song", 0, -1, kHourMs);
    for (int frame = 0; frame < 15000; ++frame) {
        // Every 25 frames, a second of the world, the time line gains 1 ms. Over 15000 frames that
        // makes 600 ms, so fewer than 30 placings means more than 20 ms of drift for each.
        Step(40, frame % 25 == 0 ? 41 : 40);
        ASSERT_LT(std::abs(player.position - time), 40) << frame;
    }
    EXPECT_LT(player.placings, 30);
}

TEST_F(MediaLane, ASlowFileStartsLateAtTheRightPlaceAndTheNextOneIsOpenedAhead) {
    Add("first", 0, -1, 10000).media.loop = false;
    Add("second", 20000, -1, 10000);
    player.opens = false;
    RunTo(3000);
    EXPECT_EQ(player.loads, 0);
    EXPECT_EQ(player.prepared, "first");
    player.opens = true;
    // The time line hasn't waited for the file: one step after it opens, it starts at 3025 and not
    // at 0.
    RunTo(3025);
    EXPECT_TRUE(player.plays);
    EXPECT_EQ(player.position, 3025);
    EXPECT_EQ(player.prepared, "second");
}

TEST_F(MediaLane, ABrokenFileIsTriedOnceAndNoneBeginsInItsLastTwoSeconds) {
    Add("broken", 0, 10000, 10000);
    Add("song", 10000, 50000, 20000).media.loop = false;
    QStringList failed;
    lane.failed = [&failed](const QString &file) { failed << file; };
    RunTo(9000);
    EXPECT_EQ(failed, QStringList{"broken"});
    RunTo(11000);
    EXPECT_TRUE(player.plays);
    RunTo(30000);
    EXPECT_FALSE(player.plays) << "it doesn't loop";

    line.blocks[1]->AsMedia()->media.loop = true;
    // The block ends at 60000. The step after a seek to 58500 leaves 1475 ms, too few to begin,
    // while the one after 57900 leaves 2075.
    for (const auto &[ms, plays] : {std::pair(58500, false), std::pair(57900, true)}) {
        lane.Release();
        Seek(ms);
        Step(25, 25);
        EXPECT_EQ(player.plays, plays) << ms;
    }
}

TEST(MediaLibrary, ReadsBesideTheCallerAndFindsAFileThatMovedIntoTheMediaFolder) {
    QTemporaryDir folder;
    const QString before = QDir::currentPath();
    ASSERT_TRUE(QDir::setCurrent(folder.path()) && QDir().mkdir("Media"));
    ASSERT_TRUE(QFile::copy(MakeMedia("library.wav", Clicks(4)), "Media/song.wav"));
    const QString broken = MakeFile("broken.mp3", "no music");
    CMediaLibrary library;
    TimeMedia media;
    media.file = "/gone/song.wav";
    media.stereo = true;
    EXPECT_FALSE(library.Facts(media.file));
    ASSERT_TRUE(QTest::qWaitFor([&] { return library.Facts("/gone/other.wav") && library.Facts(broken); }, 60000));
    EXPECT_EQ(library.Facts("/gone/other.wav")->path, QString());
    EXPECT_EQ(library.Facts(broken)->length, 0);
    EXPECT_EQ(library.Facts(media.file)->path, QDir::currentPath() + "/Media/song.wav");
    EXPECT_EQ(library.Facts(media.file)->length, 4000);

    ASSERT_TRUE(QTest::qWaitFor([&] { return library.Wave(media) != nullptr; }, 60000));
    const MediaWave plain = *library.Wave(media);
    ASSERT_EQ(plain.channels.size(), 2);
    // The file lasts 4000 ms, so 100 levels are 40 ms each.
    EXPECT_EQ(plain.channels[0].levels.size(), 100);

    // Another filter needs the file no more.
    QFile::remove("Media/song.wav");
    media.filter = true;
    ASSERT_TRUE(QTest::qWaitFor([&] { return library.Wave(media) != nullptr; }, 60000));
    ASSERT_EQ(library.Wave(media)->channels.size(), 2);
    EXPECT_NE(library.Wave(media)->channels[0].levels, plain.channels[0].levels);
    // The temporary folder goes at the end of the test, so the process has to leave it first.
    QDir::setCurrent(before);
}
