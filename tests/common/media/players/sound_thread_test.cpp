/*
 * Plays generated click tracks through CSoundThread into a simulated card and compares the time of
 * each click with the clock. The fixture's opener hands out a FakeCard, which works out when each
 * loud sample would be heard and notes it in the shared Listener. The tests read those notes under
 * a lock, because sound is still being written while they sleep. The Listener has to outlive each
 * CSoundThread, as the card keeps a reference to it.
 */
#include "common/media/players/sound_thread.h"

#include <gtest/gtest.h>

#include <QThread>
#include <atomic>
#include <cmath>

#include "tests/common/support/media_files.h"

namespace {

using Clock = CMediaClock;

double MsBetween(Clock::Time from, Clock::Time to) {
    return std::chrono::duration<double, std::milli>(to - from).count();
}

/// What a listener in front of the sound card would hear, and when.
struct Listener {
    std::mutex mutex;
    std::vector<Clock::Time> clicks;
    std::atomic<int> outputs{0};
    std::atomic<double> volume{0};

    std::vector<Clock::Time> Clicks() {
        const std::lock_guard guard(mutex);
        return clicks;
    }
};

/// A sound card whose own clock is wrong by some percent, and which takes a while to open.
class FakeCard : public AudioOutput {
public:
    FakeCard(Listener &listener, const QAudioFormat &format, double skew, int openMs)
        : listener(listener), format(format), skew(skew) {
        QThread::msleep(ulong(openMs));
        // From here on playedAt is the moment at which the last sample written so far will have
        // been heard. It is set after the sleep, so a slow opening doesn't count as playing time.
        playedAt = Clock::Now();
        ++listener.outputs;
    }

    // The card holds at most 80 ms: with 30 ms still waiting, there is room for 50. The factor of
    // 1000 is there because bytesForDuration takes microseconds.
    int Room() override { return format.bytesForDuration(std::max(0, 80 - WaitingMs()) * 1000); }
    int WaitingMs() override { return std::max(0, int(MsBetween(Clock::Now(), playedAt))); }
    void SetVolume(double volume) override { listener.volume = volume; }

    void Write(const char *samples, int bytes) override {
        // After a gap the card has run dry, so new samples start now and not in the past.
        playedAt = std::max(playedAt, Clock::Now());
        const int frames = bytes / format.bytesPerFrame();
        const auto *values = reinterpret_cast<const qint16 *>(samples);
        // A skew of 1.005 stretches one second of sound to 1005 ms, as a slow card would.
        const double msPerFrame = 1000.0 / format.sampleRate() * skew;
        for (int i = 0; i < frames; ++i) {
            if (std::abs(int(values[i * format.channelCount()])) > 6000) {
                Hear(playedAt + After(i * msPerFrame));
            }
        }
        playedAt += After(frames * msPerFrame);
    }

private:
    static Clock::Time::duration After(double ms) {
        return std::chrono::duration_cast<Clock::Time::duration>(std::chrono::duration<double, std::milli>(ms));
    }

    void Hear(Clock::Time at) {
        // One click has many loud samples. Each of them moves lastLoud on, so a click is noted
        // just once, at its start, after more than 100 ms of quiet.
        if (MsBetween(lastLoud, at) > 100) {
            const std::lock_guard guard(listener.mutex);
            listener.clicks.push_back(at);
        }
        lastLoud = at;
    }

    Listener &listener;
    QAudioFormat format;
    double skew;
    Clock::Time playedAt;
    Clock::Time lastLoud;
};

struct SoundThreadTest : testing::Test {
    AudioOutputOpener Card(double skew, int openMs) {
        return [this, skew, openMs](const QAudioDeviceInfo &, const QAudioFormat &format) {
            return std::make_unique<FakeCard>(listener, format, skew, openMs);
        };
    }

    Listener listener;
    unsigned length = 0;
};

/// The file clicks at each half second; each click heard must come when the clock says so.
void ExpectInTime(const std::vector<Clock::Time> &clicks, Clock::Time start, double startMs) {
    for (const Clock::Time &click : clicks) {
        // With a start at 750, a click heard 260 ms later stands at 1010, which is 10 ms off the
        // nearest half second. An empty list passes, so the callers check the number of clicks
        // themselves.
        const double position = startMs + MsBetween(start, click);
        EXPECT_LT(std::abs(position - std::round(position / 500) * 500), 40) << "heard at " << position;
    }
}

}  // namespace

TEST_F(SoundThreadTest, StaysInTimeWithACardThatRunsWrong) {
    for (const double skew : {0.995, 1.005}) {
        listener.clicks.clear();
        CSoundThread sound(Card(skew, 20));
        ASSERT_TRUE(sound.Load(MakeMedia("long.mp3", Clicks(12)), length));
        EXPECT_NEAR(length, 12000, 60);
        sound.SetPosition(750);
        const Clock::Time start = Clock::Now();
        sound.Play();
        QThread::msleep(4000);
        EXPECT_NEAR(sound.Position(), 750 + MsBetween(start, Clock::Now()), 5);
        sound.Stop();
        const std::vector<Clock::Time> clicks = listener.Clicks();
        // Playing from 750 to about 4750 passes eight half seconds, 1000 to 4500, of which one may
        // be missing.
        EXPECT_GE(clicks.size(), 7u);
        ExpectInTime(clicks, start, 750);
    }
}

TEST_F(SoundThreadTest, MovesPausesAndStopsAtOnceWithoutHoldingUpTheCaller) {
    CSoundThread sound(Card(1, 30));
    ASSERT_TRUE(sound.Load(MakeMedia("long.mp3", Clicks(12)), length));
    double longest = 0;
    const auto timed = [&longest](auto call) {
        const Clock::Time before = Clock::Now();
        call();
        longest = std::max(longest, MsBetween(before, Clock::Now()));
    };
    timed([&] { sound.SetVolume(0.5f); });
    timed([&] { sound.Play(); });
    for (int i = 0; i < 20; ++i) {
        timed([&] { sound.SetPosition(unsigned(i * 500)); });
        QThread::msleep(3);
    }
    QThread::msleep(100);
    EXPECT_EQ(listener.volume, 0.5);
    // The sound is still playing, so the list is emptied under the lock that the card takes to add
    // to it.
    listener.mutex.lock();
    listener.clicks.clear();
    listener.mutex.unlock();

    Clock::Time moved = Clock::Now();
    timed([&] { sound.SetPosition(7900); });
    QThread::msleep(300);
    timed([&] { sound.SetPaused(true); });
    // A click is noted when it is written, up to 80 ms before it is heard. From 7900, 300 ms of
    // playing and those 80 ms reach about 8280, so the click at 8000 is in the list and the one at
    // 8500 isn't.
    ASSERT_EQ(listener.Clicks().size(), 1u);
    ExpectInTime(listener.Clicks(), moved, 7900);
    const unsigned pausedAt = sound.Position();
    QThread::msleep(100);
    EXPECT_TRUE(sound.IsPaused());
    EXPECT_EQ(sound.Position(), pausedAt);

    moved = Clock::Now();
    timed([&] { sound.SetPaused(false); });
    QThread::msleep(500);
    timed([&] { sound.Stop(); });
    EXPECT_EQ(sound.Position(), 0u);
    EXPECT_FALSE(sound.IsPlaying());
    // Going on from about 8200 for half a second adds the click at 8500 alone.
    ASSERT_EQ(listener.Clicks().size(), 2u);
    ExpectInTime({listener.Clicks().back()}, moved, pausedAt);
    // The card takes 30 ms to open, so a call that waited for it would break this limit.
    EXPECT_LT(longest, 20);
}

TEST_F(SoundThreadTest, EndsWithTheLastSample) {
    CSoundThread sound(Card(1, 0));
    ASSERT_TRUE(sound.Load(MakeMedia("short.flac", Clicks(0.6)), length));
    for (int round = 0; round < 2; ++round) {
        const Clock::Time start = Clock::Now();
        EXPECT_TRUE(sound.Play());
        // The limit of 5 seconds keeps a sound that doesn't end from hanging the test.
        while (sound.IsPlaying() && MsBetween(start, Clock::Now()) < 5000) {
            QThread::msleep(1);
        }
        EXPECT_NEAR(MsBetween(start, Clock::Now()), 600, 40);
        EXPECT_EQ(sound.Position(), 0u);
    }
    // A load that fails also lets go of the file loaded before, so Play has nothing to start.
    EXPECT_FALSE(sound.Load("/nowhere.mp3", length));
    EXPECT_FALSE(sound.Play());
}
