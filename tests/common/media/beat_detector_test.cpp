/*
 * Feeds made-up samples to the beat detector through a fake input and counts the beats it signals,
 * without needing a sound device. The fixture gives the detector a factory; when the detector
 * opens an input, the factory keeps a pointer to it and the format asked for. Tests then push
 * blocks through that pointer into the detector's sink, and newBeat and refresh come back as
 * signals. The last test leaves the detector out and measures raw bytes with CAudioInfo alone.
 */
#include "common/media/beat_detector.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <cmath>
#include <random>

namespace {

constexpr int kRate = 44100;

/// An input that records what the test hands it.
class FakeInput : public AudioInput {
public:
    explicit FakeInput(QIODevice &sink) : sink(sink) {}
    void Suspend() override { active = false; }
    void Resume() override { active = true; }
    bool IsActive() const override { return active; }

    void Record(const std::vector<qint16> &samples) {
        sink.write(reinterpret_cast<const char *>(samples.data()), qint64(samples.size() * sizeof(qint16)));
    }

    QIODevice &sink;
    bool active = true;
};

struct BeatDetectorTest : testing::Test {
    // The detector owns the input that the factory returns, and the fixture only borrows it. The
    // pointer is good for as long as the detector keeps that input.
    BeatDetectorTest()
        : detector([this](const QAudioDeviceInfo &, const QAudioFormat &opened, QIODevice &sink) {
              format = opened;
              auto made = std::make_unique<FakeInput>(sink);
              input = made.get();
              return made;
          }) {}

    /// A block of 10 ms with one level throughout and one sample that is louder.
    void Block(double peak, double mean, int blocks = 1) {
        // 441 samples make 10 ms. The one louder sample hardly moves the mean: a peak of 0.8 over
        // 0.2 gives about 0.2014.
        std::vector<qint16> samples(kRate / 100, qint16(std::lround(mean * 32767)));
        samples[0] = qint16(std::lround(peak * 32767));
        for (int i = 0; i < blocks; ++i) {
            input->Record(samples);
        }
    }

    FakeInput *input = nullptr;
    QAudioFormat format;
    // Must stay the last member. The factory writes to input and format, and if these were
    // declared later, their own initialization would wipe out what it stored while the detector
    // was being built.
    CBeatDetector detector;
};

// Clicks are bursts of a 1 kHz sine that fade from 0.7 to half of that over clickMs, the first one
// at time 0. With noise of 0.02 the sum stays below 1, so it fits into 16 bits.
std::vector<qint16> ClickTrack(double bpm, double seconds, double clickMs, double noise) {
    std::vector<qint16> samples(size_t(seconds * kRate));
    // A fixed seed gives the same noise on every run, so a failure can be repeated.
    std::minstd_rand random(1);
    std::uniform_real_distribution<double> hiss(-noise, noise);
    const double period = 60.0 / bpm;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double at = std::fmod(double(i) / kRate, period) * 1000;
        const double click = at < clickMs ? 0.7 * std::sin(at * 2 * M_PI) * (1 - at / clickMs / 2) : 0;
        samples[i] = qint16(std::lround((click + hiss(random)) * 32767));
    }
    return samples;
}

}  // namespace

TEST_F(BeatDetectorTest, FindsTheTempoOfClickTracks) {
    const struct {
        double clickMs;
        double noise;
        size_t block;  ///< samples
    } cases[] = {{2, 0, 441}, {10, 0, 441}, {10, 0.02, 1024}, {30, 0, 2205}, {60, 0.02, 441}, {60, 0, 2205}};
    for (const auto &one : cases) {
        for (int bpm = 60; bpm <= 180; bpm += 15) {
            SCOPED_TRACE(testing::Message() << bpm << " BPM, clicks of " << one.clickMs << " ms, noise " << one.noise
                                            << ", blocks of " << one.block);
            detector.StopCapture();
            detector.SetBpmMode(kBpmAuto);
            std::vector<int> intervals;
            const auto connection = QObject::connect(&detector, &CBeatDetector::newBeat,
                                                     [&] { intervals.push_back(detector.GetBeatInterval()); });
            const std::vector<qint16> track = ClickTrack(bpm, 10, one.clickMs, one.noise);
            // Only whole blocks are handed over; what is left at the end of the track is dropped.
            for (size_t i = 0; i + one.block <= track.size(); i += one.block) {
                input->Record({track.begin() + long(i), track.begin() + long(i + one.block)});
            }
            // The lambda refers to intervals, which ends with this pass while the detector lives
            // on, so the connection has to go first.
            QObject::disconnect(connection);
            // Ten seconds hold bpm / 6 clicks, such as 20 at 120 BPM.
            ASSERT_NEAR(intervals.size(), bpm / 6.0, 2);
            std::sort(intervals.begin(), intervals.end());
            // The median shrugs off a few odd intervals at the start or after a missed click. At
            // 120 BPM it should be near 500 ms, and 2% allows 2.4 BPM either way.
            EXPECT_NEAR(60000.0 / intervals[intervals.size() / 2], bpm, bpm * 0.02);
        }
    }
}

TEST_F(BeatDetectorTest, ExpectsLessOfABeatThatComesInTime) {
    detector.SetBpmMode(kBpmAuto);
    QSignalSpy beats(&detector, &CBeatDetector::newBeat);
    QSignalSpy levels(&detector, &CBeatDetector::refresh);
    // Peaks of twice the mean are the background here and give no beat. The first beat then comes
    // after half a second, at four times the mean.
    Block(0.4, 0.2, 50);
    Block(0.8, 0.2);
    EXPECT_EQ(beats.count(), 1);
    Block(0.4, 0.2, 20);
    Block(0.9, 0.2);  // loud, but only 210 ms later
    EXPECT_EQ(beats.count(), 1);
    Block(0.4, 0.2, 30);
    // This is 20 + 1 + 30 + 1 blocks, or 520 ms, after the first beat, about as long as that one
    // took to come.
    Block(0.5, 0.2);  // in time: more than twice the mean is enough
    EXPECT_EQ(beats.count(), 2);
    Block(0.4, 0.2, 60);
    // The same loudness 610 ms after the last beat is not enough.
    Block(0.5, 0.2);  // out of time
    EXPECT_EQ(beats.count(), 2);
    EXPECT_EQ(levels.count(), 50 + 1 + 20 + 1 + 30 + 1 + 60 + 1);
}

TEST_F(BeatDetectorTest, CountsCrossingsOfTheThreshold) {
    detector.SetBpmMode(kBpmThreshold);
    detector.SetThreshold(0.5);
    QSignalSpy beats(&detector, &CBeatDetector::newBeat);
    std::vector<int> counts;
    // Only a rise through 0.5 counts: 0.6 is a beat, 0.7 stays above and is none, and 0.4 has to
    // come before 0.8 can count again.
    for (const double level : {0.2, 0.6, 0.7, 0.4, 0.8}) {
        Block(level, 0);
        counts.push_back(beats.count());
    }
    EXPECT_EQ(counts, (std::vector<int>{0, 1, 1, 1, 2}));
}

TEST_F(BeatDetectorTest, ListensToTheChosenSourceOnly) {
    QSignalSpy beats(&detector, &CBeatDetector::newBeat);
    detector.SetBpmMode(kBpmThreshold);
    EXPECT_TRUE(detector.IsCapturing());
    detector.SetBpmMode(kBpmTimeLine);
    EXPECT_FALSE(detector.IsCapturing());
    // Block still writes through the old pointer, so the detector must keep the input object while
    // it isn't capturing.
    Block(0.9, 0.1);
    detector.ExternalBeat(kBpmMidiClock);
    detector.AddSpectrumLevel(1);
    EXPECT_EQ(beats.count(), 0);
    detector.ExternalBeat(kBpmTimeLine);
    EXPECT_EQ(beats.count(), 1);

    // Cleared so that the check below can only pass if the factory has run again, even though the
    // time line is the chosen source.
    input = nullptr;
    detector.SetInputDevice(QAudioDeviceInfo());
    ASSERT_TRUE(input) << "it opens the new device";
    detector.SetBpmMode(kBpmThreshold);
    Block(0.9, 0.1);
    EXPECT_EQ(beats.count(), 2);
}

TEST_F(BeatDetectorTest, AnotherInputIsHeardInItsOwnFormat) {
    detector.SetBpmMode(kBpmAuto);
    // On a machine without audio inputs this loop has nothing to do and the test passes.
    for (const QAudioDeviceInfo &device : QAudioDeviceInfo::availableDevices(QAudio::AudioInput)) {
        detector.SetInputDevice(device);
        const QAudioFormat exchanged = format;
        detector.StopCapture();
        detector.Start();
        EXPECT_EQ(exchanged, format) << device.deviceName().toStdString();
    }
}

TEST(AudioInfo, MeasuresTheFirstChannelInAnyFormat) {
    const float half = 0.5f;
    const float loud = -7.0f;
    const struct {
        int bits;
        QAudioFormat::SampleType type;
        // The length is given because the bytes contain zeros, at which a plain string would end.
        // In the first row the left samples are 0x4000 = 16384 and 0, so the mean is 8192; the
        // right ones are at full scale and must not count.
        QByteArray frames;  ///< two of two channels
        // Each sample is limited to 1 after the gain and before averaging: 16384 times 4 is over
        // full scale and counts as 1, and with a 0 beside it the mean is 0.5.
        double gain;
        double peak;
        double mean;
    } cases[] = {
        {16, QAudioFormat::SignedInt, QByteArray("\x00\x40\xff\x7f\x00\x00\xff\x7f", 8), 1, 16384 / 32767.0,
         8192 / 32767.0},
        {16, QAudioFormat::SignedInt, QByteArray("\x00\xc0\xff\x7f\x00\x00\xff\x7f", 8), 4, 1, 0.5},
        {16, QAudioFormat::SignedInt, QByteArray("\x00\x80\x00\x00\x00\x80\x00\x00", 8), 1, 1, 1},
        {8, QAudioFormat::UnSignedInt, QByteArray("\x33\xff\x00\xff", 4), 1, 0.2, 0.1},
        {32, QAudioFormat::Float,
         QByteArray(reinterpret_cast<const char *>(&half), 4) + QByteArray(8, 0) + QByteArray(4, 0), 1, 0.5, 0.25},
        {32, QAudioFormat::Float,
         QByteArray(reinterpret_cast<const char *>(&loud), 4) + QByteArray(8, 0) + QByteArray(4, 0), 1, 1, 0.5},
        {24, QAudioFormat::SignedInt, QByteArray(12, 0x7f), 1, 0, 0},
    };
    for (const auto &one : cases) {
        QAudioFormat format;
        format.setCodec("audio/pcm");
        format.setByteOrder(QAudioFormat::LittleEndian);
        format.setSampleRate(44100);
        format.setChannelCount(2);
        format.setSampleSize(one.bits);
        format.setSampleType(one.type);
        CAudioInfo info(format);
        info.SetGain(one.gain);
        // A QIODevice refuses writes until it is open.
        info.open(QIODevice::WriteOnly);
        QSignalSpy updates(&info, &CAudioInfo::update);
        // All bytes count as taken even in 24 bits, where no update follows and both levels stay
        // 0.
        EXPECT_EQ(info.write(one.frames), one.frames.size());
        EXPECT_EQ(updates.count(), one.bits == 24 ? 0 : 1);
        EXPECT_NEAR(info.GetPeak(), one.peak, 1e-6) << one.bits;
        EXPECT_NEAR(info.GetMean(), one.mean, 1e-6) << one.bits;
    }
}
