/*
 * Decodes small generated sound files and checks the loudness points, the status text, the length
 * and the beats that come out. Each Decode runs at 25 points a second, and the results are then
 * read from the decoder's getters. The length goes in as the milliseconds wanted and comes back as
 * the milliseconds found. FindBeats works on the points that Decode left behind, so it has to come
 * after it.
 */
#include "common/media/audio_decoder.h"

#include <gtest/gtest.h>

#include "tests/common/support/media_files.h"

namespace {

/// A sound of one steady value on each channel, in fractions of full scale.
QStringList Steady(const QString &values, double seconds) {
    // The quotes keep ffmpeg from taking a comma in the expression for the end of the filter,
    // which the beat expression in the last test needs. A bar separates channels.
    return {"-f", "lavfi", "-i", QString("aevalsrc='%1':s=44100:d=%2").arg(values).arg(seconds)};
}

}  // namespace

TEST(AudioDecoder, DrawsTheMeanLoudnessOfEachMoment) {
    const struct {
        const char *name;
        QStringList arguments;
        bool stereo;
        // Expected values follow the sample size: 0.25 is 8192 of 32768 in 16 bits but 32 of 128
        // in 8 bits, and float counts as 16 bits. Mixing gives (8192 + 16384) / 2 = 12288. A right
        // value of -1 means that no second channel is expected.
        int left;
        int right;
    } cases[] = {
        {"both.wav", Steady("0.25|-0.5", 2), true, 8192, 16384},
        {"mixed.wav", Steady("0.25|-0.5", 2), false, 12288, -1},
        {"single.wav", Steady("-0.25", 2), true, 8192, -1},
        {"deep.flac", Steady("0.25|0.5", 2) + QStringList{"-sample_fmt", "s32"}, true, 8192 << 16, 16384 << 16},
        {"bytes.wav", Steady("0.25|-0.5", 2) + QStringList{"-c:a", "pcm_u8"}, true, 32, 64},
        {"float.wav", Steady("0.25|-0.5", 2) + QStringList{"-c:a", "pcm_f32le"}, true, 8192, 16384},
        {"wide.wav", Steady("1|1|1|1|1|1|0|0", 2), false, 32767, -1},
    };
    for (const auto &one : cases) {
        SCOPED_TRACE(one.name);
        CAudioDecoder decoder;
        int length = 0;
        ASSERT_TRUE(decoder.Decode(MakeMedia(QString("wave-") + one.name, one.arguments), 25, length, one.stereo));
        EXPECT_EQ(decoder.GetStatus(), "Decoder succeed");
        EXPECT_EQ(length, 2000);
        ASSERT_EQ(decoder.GetPoints().size(), 50);
        EXPECT_NEAR(decoder.GetPoints()[25], one.left, one.left / 1000 + 1);
        EXPECT_NEAR(decoder.GetMaximum(), one.left, one.left / 1000 + 1);
        EXPECT_EQ(decoder.IsStereo(), one.right >= 0);
        EXPECT_EQ(decoder.GetRightPoints().size(), one.right >= 0 ? 50 : 0);
        EXPECT_NEAR(decoder.GetRightMaximum(), std::max(one.right, 0), one.right / 1000 + 1);
    }
}

TEST(AudioDecoder, ReadsNoMoreThanAskedFor) {
    const QString file = MakeMedia("long.mp3", Clicks(12));
    const struct {
        int asked;
        int length;
        int points;
    } cases[] = {{4000, 4000, 100}, {0, 12000, 300}, {60000, 12000, 300}};
    for (const auto &one : cases) {
        CAudioDecoder decoder;
        // Zero asks for the whole file. Asking for 60000 of a 12-second file gives back about
        // 12000, which makes 300 points.
        int length = one.asked;
        ASSERT_TRUE(decoder.Decode(file, 25, length, false));
        EXPECT_NEAR(length, one.length, 60);
        EXPECT_NEAR(decoder.GetPoints().size(), one.points, 2);
    }
}

TEST(AudioDecoder, TellsWhyItFails) {
    const struct {
        QString file;
        QString status;
        int duration;
    } cases[] = {
        {"/nowhere.mp3", "Error opening the file", -1},
        {MakeFile("letters.wav", "abcdefgh"), "Error opening the file", -1},
        {MakeMedia("brief.mp4", Greys(1)), "Could not find any audio stream in the file", 1000},
    };
    // One decoder goes through all the failures, so each Decode has to replace the status of the
    // one before.
    CAudioDecoder decoder;
    for (const auto &one : cases) {
        int length = 0;
        EXPECT_FALSE(decoder.Decode(one.file, 25, length, true));
        EXPECT_EQ(decoder.GetStatus(), one.status);
        EXPECT_TRUE(decoder.GetPoints().isEmpty());
        EXPECT_EQ(GetMediaDuration(one.file), one.duration);
    }
}

TEST(AudioDecoder, MeasuresFilesThatDontSayHowLongTheyAre) {
    for (const QString name : {"raw.aac", "headless.mp3", "live.webm"}) {
        SCOPED_TRACE(name.toStdString());
        const QStringList live{"-c:a", "libopus", "-live", "1"};
        // Without the Xing header an MP3 doesn't state its number of frames, and as -q:a varies
        // the bit rate, one frame's rate doesn't give the length either.
        const QStringList headless{"-write_xing", "0", "-id3v2_version", "0", "-q:a", "4"};
        const QStringList coding = name == "live.webm" ? live : name == "headless.mp3" ? headless : QStringList();
        EXPECT_NEAR(GetMediaDuration(MakeMedia("unsaid-" + name, Clicks(7, 48000) + coding)), 7000, 80);
    }
}

TEST(AudioDecoder, FiltersAndFindsBeats) {
    CAudioDecoder decoder;
    int length = 0;
    // Silence with a loud point of 40 ms after each 480 ms: every twelfth point.
    const QString beat = "if(lt(mod(t,0.48),0.04),0.9,0.01)";
    ASSERT_TRUE(decoder.Decode(MakeMedia("steps.wav", Steady(beat, 9.6)), 25, length, false));
    ASSERT_EQ(decoder.GetPoints().size(), 240);
    decoder.FindBeats(false);
    QVector<int> found;
    for (int i = 0; i < decoder.GetBeats().size(); ++i) {
        if (decoder.GetBeats()[i]) {
            found.append(i);
        }
    }
    // Twenty loud points lie at 0, 12, 24 and so on up to 228; one of them may be missed.
    ASSERT_GE(found.size(), 19);
    EXPECT_TRUE(found.contains(12));
    EXPECT_TRUE(found.contains(24));
    EXPECT_TRUE(found.contains(120));

    decoder.Filter(QVector<int>(100, 10000), 11025, 0);
    ASSERT_EQ(decoder.GetFiltered().size(), 100);
    EXPECT_NEAR(decoder.GetFiltered()[50], 10000, 200);
    // Empty input has to bring the maximum down to 0, not keep that of the run before.
    decoder.Filter({}, 11025, 0);
    EXPECT_EQ(decoder.GetFilteredMaximum(), 0);

    decoder.Clear();
    decoder.FindBeats(false);
    EXPECT_TRUE(decoder.GetBeats().isEmpty());
}
