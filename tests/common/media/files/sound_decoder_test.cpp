/*
 * Opens generated files in many formats and checks that their clicks are heard at the right times.
 * ReadAll pulls blocks from the decoder until there are no more and turns samples into
 * milliseconds from the start of the file, so the same check works after a seek. The other tests
 * convert to another output format, refuse files without sound and play a damaged one.
 */
#include "common/media/files/sound_decoder.h"
#include <QFile>

#include <gtest/gtest.h>

#include <cmath>

#include "tests/common/support/media_files.h"

namespace {

struct Heard {
    double endMs = 0;
    std::vector<double> clicks;  ///< milliseconds
};

/// Reads to the end and notes where the sound rises out of silence.
Heard ReadAll(CSoundDecoder &decoder) {
    const QAudioFormat &format = decoder.GetOutputFormat();
    EXPECT_EQ(format.sampleSize(), 16);
    Heard heard;
    // Far enough before 0 that a click at the very start is counted.
    double lastLoud = -1000;
    SoundBlock block;
    while (decoder.Read(block)) {
        const auto *samples = reinterpret_cast<const qint16 *>(block.samples.constData());
        const int frames = block.samples.size() / format.bytesPerFrame();
        for (int i = 0; i < frames; ++i) {
            const double at = block.startMs + i * 1000.0 / format.sampleRate();
            // Only the first channel is looked at, and anything under 6000 of 32767 passes for
            // silence, which leaves room for coding noise.
            if (std::abs(int(samples[i * format.channelCount()])) < 6000) {
                continue;
            }
            // A click swings through silence many times, so a loud sample starts a new one only
            // after 100 ms without any. Clicks are 500 ms apart, so two never merge.
            if (at - lastLoud > 100) {
                heard.clicks.push_back(at);
            }
            lastLoud = at;
        }
        heard.endMs = block.startMs + frames * 1000.0 / format.sampleRate();
    }
    return heard;
}

struct SoundFile {
    const char *name;
    QStringList input;
    QStringList coding;
    int channels;
};

// Adds a one-frame picture as a second input and marks it as cover art, so the file has a video
// stream beside its sound. It has to stand above kSoundFiles, which copies it during
// initialization.
const QStringList kCover{"-f",  "lavfi", "-i",    "color=red:s=64x64:d=0.04", "-map",        "0:a", "-map",
                         "1:v", "-c:v",  "mjpeg", "-disposition:v",           "attached_pic"};

const SoundFile kSoundFiles[] = {
    {"plain.wav", Clicks(3), {}, 2},
    {"low.wav", Clicks(3, 11025, 1), {"-c:a", "pcm_s16le"}, 1},
    {"float.wav", Clicks(3, 96000), {"-c:a", "pcm_f32le"}, 2},
    {"tagged.mp3", Clicks(3), {}, 2},
    {"headless.mp3", Clicks(3, 48000), {"-write_xing", "0", "-id3v2_version", "0"}, 2},
    {"cover.mp3", Clicks(3), kCover, 2},
    {"music.m4a", Clicks(3, 32000), {"-c:a", "aac"}, 2},
    {"raw.aac", Clicks(3), {"-c:a", "aac"}, 2},
    {"music.flac", Clicks(3, 88200), {"-c:a", "flac", "-sample_fmt", "s16"}, 2},
    {"six.flac", Clicks(3, 48000, 6), {"-c:a", "flac", "-sample_fmt", "s16"}, 6},
    {"eight.wav", Clicks(3, 48000, 8), {"-c:a", "pcm_s16le"}, 8},
    {"music.ogg", Clicks(3), {"-c:a", "libvorbis"}, 2},
    {"music.opus", Clicks(3, 48000), {"-c:a", "libopus"}, 2},
};

/// A file that doesn't name its encoder's delay plays that much too late everywhere.
constexpr double kExactMs = 25;

}  // namespace

TEST(SoundDecoder, ReadsWhatPeoplePlay) {
    for (const SoundFile &kind : kSoundFiles) {
        SCOPED_TRACE(kind.name);
        CSoundDecoder decoder;
        ASSERT_EQ(decoder.Open(MakeMedia(kind.name, kind.input + kind.coding)), CMediaFile::kOpened);
        EXPECT_EQ(decoder.GetFileFormat().channelCount(), kind.channels);
        const Heard whole = ReadAll(decoder);
        EXPECT_NEAR(whole.endMs, 3000, 80);
        ASSERT_EQ(whole.clicks.size(), 6u);
        // Six clicks are due at 0, 500, 1000, 1500, 2000 and 2500 ms.
        for (size_t i = 0; i < whole.clicks.size(); ++i) {
            EXPECT_NEAR(whole.clicks[i], i * 500.0, kExactMs);
        }

        // The decoder has just reached the end and must still be able to go back. 1700 lies in the
        // silence after the click at 1500, so only those at 2000 and 2500 remain.
        ASSERT_TRUE(decoder.Seek(1700));
        const Heard rest = ReadAll(decoder);
        ASSERT_EQ(rest.clicks.size(), 2u);
        EXPECT_NEAR(rest.clicks[0], 2000, kExactMs);
    }
}

TEST(SoundDecoder, DeliversTheFormatOfTheDevice) {
    CSoundDecoder decoder;
    ASSERT_EQ(decoder.Open(MakeMedia("many.wav", Clicks(3, 48000, 6))), CMediaFile::kOpened);
    QAudioFormat format = decoder.GetFileFormat();
    format.setChannelCount(2);
    format.setSampleRate(44100);
    ASSERT_TRUE(CSoundDecoder::CanDeliver(format));
    // The format is set before the seek and the first read, so all blocks arrive in it.
    decoder.SetOutputFormat(format);
    ASSERT_TRUE(decoder.Seek(0));
    const Heard heard = ReadAll(decoder);
    EXPECT_NEAR(heard.endMs, 3000, 30);
    ASSERT_EQ(heard.clicks.size(), 6u);
    // The last click shows an error in the rate most clearly: 48000 samples a second counted as
    // 44100 would put it at about 2721 ms.
    EXPECT_NEAR(heard.clicks[5], 2500, 15);
}

TEST(SoundDecoder, RefusesWhatHoldsNoSound) {
    QFile music(MakeMedia("tagged.mp3", Clicks(3)));
    ASSERT_TRUE(music.open(QIODevice::ReadOnly));
    const QByteArray bytes = music.readAll();
    // A file that can't be read as media gives kNoFile, just like a missing one; kNoStream is for
    // a proper file that has no sound in it.
    const struct {
        QString file;
        CMediaFile::Result result;
    } cases[] = {
        {"/nowhere/to/be/found.mp3", CMediaFile::kNoFile},
        {MakeFile("empty.mp3", ""), CMediaFile::kNoFile},
        {MakeFile("text.mp3", "This is no music at all. "), CMediaFile::kNoFile},
        {MakeMedia("brief.mp4", Greys(1)), CMediaFile::kNoStream},
    };
    for (const auto &one : cases) {
        CSoundDecoder decoder;
        EXPECT_EQ(decoder.Open(one.file), one.result) << one.file.toStdString();
    }
    // A damaged file plays what is left of it.
    QByteArray damaged = bytes.left(bytes.size() * 2 / 3);
    // Overwrites 500 bytes in the middle without changing the size.
    damaged.replace(damaged.size() / 2, 500, QByteArray(500, '\x55'));
    CSoundDecoder decoder;
    ASSERT_EQ(decoder.Open(MakeFile("damaged.mp3", damaged)), CMediaFile::kOpened);
    // Two thirds of the file hold about two seconds, so four clicks, and the damage may cost one
    // of them.
    EXPECT_GE(ReadAll(decoder).clicks.size(), 3u);
}
