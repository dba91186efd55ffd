/*
 * Checks that the music of scenes follows what is played although its disk takes time to wake, and
 * that the event loop never stands still for it. Party holds two scenes with music and a timer
 * that measures the gaps between its own calls. Each case starts Red, does something at once or
 * after hearing it, and then Plays waits for what should be heard in the end.
 */
#include <gtest/gtest.h>

#include <QElapsedTimer>
#include <QFile>
#include <QTest>
#include <QTimer>
#include <cstdio>

#include "tests/common/support/media_files.h"
#include "tests/common/support/sleeping_disk.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

constexpr int kWakesMs = 300;

/// The music of its scenes lies on a disk that sleeps.
struct Party : ShowBuilder {
    Party() {
        // The timer runs in the event loop, so anything that blocks the loop shows up as a long
        // gap between two calls.
        QObject::connect(&ticker, &QTimer::timeout, [this] { longestTick = std::max(longestTick, clock.restart()); });
        clock.start();
        ticker.start(10);
    }
    CScene &AddMusicScene(const QString &name, const QString &file) {
        CScene &scene = AddScene(name);
        AddStep(scene, 0, 1000, {{lamp, {255}}});
        // Red goes on under Blue, so it can be heard again when Blue is stopped.
        scene.release = Release::Nothing;
        scene.playSound = true;
        scene.soundFile = file;
        return scene;
    }
    void Stop(CScene &scene) {
        Page().StopScene(scene, StopFlag::Disarm);
        Tick();
    }
    /// That takes its time on a busy disk, but no light waits for it.
    void Rename(const QByteArray &from, const QByteArray &to) {
        ASSERT_EQ(std::rename(from, to), 0);
        clock.restart();
    }
    /// Also what would come a bit later.
    bool Plays(const QString &name) {
        // An expected silence is there at once, so this wait alone would prove nothing. The 900 ms
        // after it leave time for a sound that was still waiting for the disk.
        const bool isHeard = QTest::qWaitFor([&] { return Heard() == name; }, 20000);
        QTest::qWait(3 * kWakesMs);
        return isHeard && Heard() == name;
    }
    QString Heard() const {
        const QString name = show.sceneSound.Plays(red) ? "Red" : show.sceneSound.Plays(blue) ? "Blue" : "";
        return show.soundPlayer.BackEnd().IsPlaying() ? name : "";
    }

    // The order of these members matters: the scenes below are made from the files and the lamp,
    // which have to exist by then.
    const QString file = MakeMedia("asleep.wav", Clicks(60)), other = MakeMedia("asleep too.wav", Clicks(61));
    CFixture &lamp = AddFixture(GenericProfile::Dimmer, 0, 0);
    CScene &red = AddMusicScene("Red", file), &blue = AddMusicScene("Blue", other);
    QTimer ticker;
    QElapsedTimer clock;
    qint64 longestTick = 0;
};

}  // namespace

TEST(SceneSound, FollowsOnceItsDiskIsAwakeAndNoLightWaitsForIt) {
    const struct {
        const char *what;
        std::function<void(Party &)> happens;
        QString heard;
    } cases[] = {
        {"started", [](Party &) {}, "Red"},
        {"pressed twice", [](Party &it) { it.Start(it.red); }, "Red"},
        {"stopped", [](Party &it) { it.Stop(it.red); }, ""},
        {"stopped, and started again", [](Party &it) { it.Stop(it.red), it.Start(it.red); }, "Red"},
        {"removed", [](Party &it) { it.show.pages.RemoveScene(0); }, ""},
        {"followed by another one", [](Party &it) { it.Start(it.blue); }, "Blue"},
        {"followed by another one, which is stopped", [](Party &it) { it.Start(it.blue), it.Stop(it.blue); }, "Red"},
        {"another show made", [](Party &it) { it.show.NewShow(); }, ""},
        {"heard, and followed by one whose file is away",
         [](Party &it) {
             EXPECT_TRUE(it.Plays("Red"));
             it.blue.soundFile = "/nowhere/asleep.wav";
             it.Start(it.blue);
         },
         "Red"},
        {"followed by one whose file is away, and comes back",
         [](Party &it) {
             const QByteArray file = QFile::encodeName(it.other), pocket = file + ".pocket";
             it.Rename(file, pocket);
             it.Start(it.blue);
             // The file of Blue is away, so Red is still heard. Only the second start, with the
             // file back in its place, brings Blue.
             EXPECT_TRUE(it.Plays("Red"));
             it.Rename(pocket, file);
             it.Start(it.blue);
         },
         "Blue"},
        {"heard, and started again on another output",
         [](Party &it) {
             EXPECT_TRUE(it.Plays("Red"));
             it.show.soundPlayer.SetOutputDevice({});
             it.Start(it.red);
         },
         "Red"},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(test.what);
        Party it;
        // Comes after Party, so the media files are made before the disk falls asleep.
        const CSleepingDisk disk(kWakesMs, "asleep");
        it.Start(it.red);
        // A case that doesn't wait itself acts before the event loop runs again, while the first
        // file is still being waited for.
        test.happens(it);
        EXPECT_TRUE(it.Plays(test.heard));
        EXPECT_LT(it.longestTick, kWakesMs) << "who waits for the disk waits at least so long";
    }
}
