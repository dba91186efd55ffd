/*
 * Drives CSoundPlayer and its exchangeable back ends through loading, playing, pausing and ending,
 * and measures the time until the finished signal. CSoundPlayer passes that signal on from the
 * back end it holds, so a spy on the front is enough. Since finished arrives while events are
 * processed, the tests wait with spies and qWait instead of sleeping. CFModSoundPlayer is also
 * tested alone, with an opener that notes which device it was asked for.
 */
#include "common/media/sound_player.h"

#include <gtest/gtest.h>

#include <QElapsedTimer>
#include <QFile>
#include <QSignalSpy>
#include <QTest>

#include "common/media/players/fmod_sound_player.h"
#include "common/platform/audio_devices.h"
#include "tests/common/support/media_files.h"

TEST(SoundPlayer, PlaysToTheEndInTimeWithoutASoundCard) {
    for (const int type : {kFfmpegSound, kStreamSound}) {
        CSoundPlayer front(type);
        QSignalSpy finished(&front, &CSoundPlayer::finished);
        OLSoundPlayer &player = front.BackEnd();
        EXPECT_FALSE(player.IsReady());
        player.Play();
        EXPECT_FALSE(player.IsPlaying());

        const QString file = MakeMedia("second.mp3", Clicks(1));
        ASSERT_TRUE(player.Load(file));
        EXPECT_TRUE(player.IsReady());
        EXPECT_NEAR(player.GetLength(), 1000, 60);
        player.SetPosition(300);
        QElapsedTimer timer;
        timer.start();
        player.Play();
        EXPECT_TRUE(player.IsPlaying());
        ASSERT_TRUE(finished.wait(3000));
        // From 300 of 1000 ms, 700 are left to play.
        EXPECT_NEAR(timer.elapsed(), 700, 80);
        EXPECT_FALSE(player.IsPlaying());

        // Again from the start, as looping owners do, with a pause on the way.
        ASSERT_TRUE(player.Load(file));
        timer.restart();
        player.Play();
        QTest::qWait(200);
        player.Pause();
        EXPECT_TRUE(player.IsPaused());
        QTest::qWait(200);
        player.Play();
        EXPECT_FALSE(player.IsPaused());
        ASSERT_TRUE(finished.wait(3000));
        // 200 ms played, 200 paused and the remaining 800 make 1200. A pause that lost its place
        // would end later, one that didn't hold the sound would end near 1000.
        EXPECT_NEAR(timer.elapsed(), 1200, 80);
        // Gives a second finished signal for the same end time to show up before they are counted.
        QTest::qWait(100);
        EXPECT_EQ(finished.count(), 2);

        player.Play();
        player.Stop();
        player.Close();
        EXPECT_FALSE(player.IsReady());
        ASSERT_TRUE(player.Load(file));
        // The good file is loaded first, so this shows that a failed load leaves nothing of it to
        // play.
        EXPECT_FALSE(player.Load(MakeFile("noise.mp3", "no sound in here")));
        EXPECT_FALSE(player.IsReady());
        player.Play();
        EXPECT_FALSE(player.IsPlaying());
    }
}

TEST(SoundPlayer, PlaysOnTheDeviceThatWasChosenLast) {
    // The system lists them, and nobody asks whether they are there.
    const QString devices = MakeFile("devices.conf", R"(
        pcm.stage { type hw card 31 hint.description "Stage" }
        pcm.monitor { type hw card 30 hint.description "Monitor" })");
    // Has to be set before FindAudioDevice looks the names up, as ALSA finds its configuration
    // through this variable.
    qputenv("ALSA_CONFIG_PATH", QFile::encodeName(devices));
    QString used;
    // The opener notes the chosen device but opens a default one, so neither of the two listed
    // cards has to exist.
    CFModSoundPlayer player([&used](const QAudioDeviceInfo &device, const QAudioFormat &format) {
        used = device.deviceName();
        return OpenAudioOutput({}, format);
    });
    QSignalSpy finished(&player, &OLSoundPlayer::finished);
    const QString file = MakeMedia("short.wav", Clicks(0.1));
    // One player serves both rounds, so the second fails if the player keeps to the device of the
    // first.
    for (const QString name : {"stage", "monitor"}) {
        player.SetOutputDevice(FindAudioDevice(QAudio::AudioOutput, name));
        ASSERT_TRUE(player.Load(file));
        player.Play();
        ASSERT_TRUE(finished.wait(5000));
        EXPECT_EQ(used, name);
    }
    qunsetenv("ALSA_CONFIG_PATH");
}

TEST(SoundPlayer, ChangesItsTypeOnlyForAnother) {
    CSoundPlayer front(kStreamSound);
    QSignalSpy finished(&front, &CSoundPlayer::finished);
    ASSERT_TRUE(front.BackEnd().Load(MakeMedia("second.mp3", Clicks(1))));
    front.BackEnd().Play();
    // Asking for the type already in use must leave the running sound alone. BackEnd() is called
    // anew after each change, because another type brings a player with nothing loaded.
    front.SetPlayerType(kStreamSound);
    EXPECT_TRUE(front.BackEnd().IsPlaying());
    front.SetPlayerType(kFfmpegSound);
    EXPECT_FALSE(front.BackEnd().IsReady());
    // Neither number brings a player that can load, yet BackEnd() can still be called and answers
    // with failure and a length of 0.
    for (const int silent : {0, 7}) {
        front.SetPlayerType(silent);
        EXPECT_FALSE(front.BackEnd().Load(MakeMedia("second.mp3", Clicks(1))));
        EXPECT_EQ(front.BackEnd().GetLength(), 0);
    }
    // A sound cut off by a change of type has not finished, and events need a moment to show that
    // no signal was on its way.
    QTest::qWait(50);
    EXPECT_EQ(finished.count(), 0);
}

TEST(SoundPlayer, PlaysThroughTheSystemsPlayer) {
    CSoundPlayer front(kQtSound);
    QSignalSpy finished(&front, &CSoundPlayer::finished);
    OLSoundPlayer &player = front.BackEnd();
    // The name holds a space, a # and a %20, which would be read as a fragment and an escape if
    // the path were taken for a URL as it stands.
    ASSERT_TRUE(player.Load(MakeMedia("half #1 100%20.wav", Clicks(0.5))));
    // Load returns before the system's player knows the file, so the length is asked for only once
    // it is ready.
    ASSERT_TRUE(QTest::qWaitFor([&] { return player.IsReady(); }, 10000));
    EXPECT_NEAR(player.GetLength(), 500, 50);
    player.Play();
    EXPECT_TRUE(finished.wait(10000));
}
