/*
 * Drives the time line window tick by tick, mostly with invented tick lengths instead of real
 * time, and compares the light, the position and the list of started scenes with what a case
 * expects. A case usually lays blocks and markers into the record, calls Open(), starts the
 * transport and lets RunTo() tick up to a place, while scenes started through the page play the
 * part of the user's hand. Light() names the lit colours by letter, and show.Output() gives the
 * level of one channel where a fade or an overlap matters. Cases that must start at 0 rather than
 * at the current position switch playFrom off. A Restart() in the middle checks that the saved
 * state brings back the same light.
 */
#include <QApplication>
#include <QMessageBox>
#include <QRandomGenerator>
#include <QScreen>
#include <QTemporaryDir>

#include "common/base/tick_clock.h"
#include "common/midi/midi_decoder.h"
#include "common/midi/midi_out_manager.h"
#include "common/midi/time_code_sender.h"
#include "common/triggers/fader_memory.h"
#include "common/widgets/program/window_places.h"
#include "common/widgets/video/video_player.h"
#include "common/windows/video/video_dlg.h"
#include "tests/common/support/fake_midi.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/media_files.h"
#include "tests/tarvik/windows/timeline/time_line_fixture.h"

namespace {

// Upper limit for waits that need the event loop. QTest::qWaitFor returns as soon as its condition
// holds, so a passing run does not use this time up.
constexpr int kPatienceMs = 60000;

// Builds the event that FireTrigger() gets for a key. Just the first combination of the sequence
// is taken, so the text has to name at least one key; keyText keeps it as written.
TriggerEvent Key(const char *text, TriggerEvent::Kind kind = TriggerEvent::KeyPress) {
    TriggerEvent event;
    event.kind = kind;
    event.key = QKeySequence(text)[0];
    event.keyText = text;
    return event;
}

// Returns the first visible top-level widget of the given class, or nullptr, which lets a wait
// poll it until a window appears. qobject_cast does the type check, so the class needs Q_OBJECT.
// If two such windows are visible, the order of Qt's list decides which one comes back.
template <class Window>
Window *ShownWindow() {
    for (QWidget *widget : QApplication::topLevelWidgets()) {
        if (widget->isVisible() && qobject_cast<Window *>(widget)) {
            return static_cast<Window *>(widget);
        }
    }
    return nullptr;
}

}  // namespace

// Red ends and blue begins exactly at the marker, and green lies just before it for a mere 40 ms.
// The pause has to come after everything before 2000 has been played and before anything that
// begins there.
TEST_F(TimeLineWindow, HoldsAtAPauseMarkerHoweverTheTicksFall) {
    AddBlock(red, 0, 2000);
    AddBlock(blue, 2000, 2000);
    AddBlock(green, 1800, 40, 1);
    AddMarker(2000, true);
    Record().playFrom = false;
    Open();
    // Steps of 25 ms meet 2000 exactly, while 26 and 39 pass it by a few milliseconds (77 * 26 =
    // 2002, 52 * 39 = 2028). Steps of 700 go from 1400 to 2100, over the whole green block and the
    // marker at once, and a step of 5000 passes blue's end as well.
    for (const int tickMs : {25, 26, 39, 700, 5000}) {
        SCOPED_TRACE(tickMs);
        desk.started.clear();
        Transport().StartPlaying();
        for (int i = 0; i < 100; ++i) {
            Tick(tickMs);
        }
        ASSERT_TRUE(Transport().IsPaused());
        // Red stays lit although its block ends at 2000, because the time stands at that end.
        // Green's 40 ms are over, so it is found in the list of started scenes but not in the
        // light.
        EXPECT_EQ(Light(), "R");
        EXPECT_EQ(desk.started, QStringList({"Red", "Green"}));

        // The first round leaves the pause with Go and the others by lifting the pause; both ways
        // have to lead into blue.
        tickMs == 25 ? Transport().GoMarker() : Transport().SetPaused(false);
        RunTo(3000);
        EXPECT_TRUE(Transport().IsRunning());
        EXPECT_EQ(Light(), "B");
        window->StopPlaying();
        show.Tick(25, 2);
        EXPECT_EQ(Light(), "");
    }
}

TEST_F(TimeLineWindow, ALateTickShowsEveryBlockThatItPassedAlsoAtTheEnd) {
    AddBlock(red, 100, 40);
    AddBlock(green, 200, 40);
    AddBlock(blue, 59800, 80);
    Open();
    Transport().StartPlaying();
    // This one tick runs over red (100 to 140) and green (200 to 240) from beginning to end. Both
    // must still be seen once, so a block may not be dropped because it is already over when the
    // tick arrives.
    Tick(1000);
    EXPECT_EQ(Light(), "RG");
    RunTo(59000);
    EXPECT_EQ(Light(), "");
    // Goes from about 59000 past blue (59800 to 59880) and past the end. Blue gets its light
    // first, and the return to the beginning waits for the tick after it.
    Tick(3000);
    EXPECT_EQ(Light(), "B");
    Tick();
    EXPECT_EQ(Transport().Position(), 0) << "it loops, without what was left over";

    desk.started.clear();
    window->GoTo(30000);
    RunTo(31000);
    EXPECT_EQ(desk.started, QStringList()) << "a jump plays nothing of what it passes";
}

// One normal pass records the light at twenty places. The same places are then reached by seeking
// between each pair of them in a pause, by starting right there, and by playing or jumping into a
// fade, and each way has to give the recorded levels.
TEST_F(TimeLineWindow, APlaceHasOneLightHoweverItWasReached) {
    CFixture &par = *show.show.Content().fixtures.At(0);
    CScene &chase = show.AddScene("Chase");
    for (int i = 0; i < 3; ++i) {
        std::vector<quint8> levels(3);
        levels[size_t(i)] = 240;
        show.AddStep(chase, 800, 400, {{par, levels}});
    }
    chase.fadeIn = 2000;
    chase.fadeOut = 3000;
    red->fadeIn = 4000;
    red->fadeOut = 2000;
    green->release = Release::All;
    // The blocks are laid so that places fall into awkward spots: chase and red overlap from 9000
    // to 10000, two chase blocks meet at 28000 and must play on as one, and green at 32000
    // releases what was on. The place 16000 lies in the middle of red's fade-out, which lasts from
    // 15000 to 17000.
    AddBlock(&chase, 1000, 9000);
    AddBlock(red, 9000, 6000, 1);
    AddBlock(&chase, 20000, 8000);
    AddBlock(&chase, 28000, 7000);
    AddBlock(green, 32000, 500, 1);
    CScene &wash = show.AddScene("Wash");
    show.AddStep(wash, 0, 1000, {{par, {120, 60, 30}}});
    show.AddStep(*blue, 0, 1000, {{par, {0, 200, 0}}});  // the fade behind it begins with this one
    AddBlock(blue, 40400, 6100);
    AddBlock(red, 46500, 3500);
    // Wash lies across the change at 46500, where blue ends and red begins its fade-in of 4000 ms.
    // The places 47000 and 48100 therefore fall into a fade that has another scene over it.
    AddBlock(&wash, 43000, 6000, 1);
    AddBlock(blue, 53000, 2000);
    AddBlock(red, 55000, 3000);
    Open();
    const auto light = [this] { return std::array<int, 3>{show.Output(0, 0), show.Output(0, 1), show.Output(0, 2)}; };
    // A chase step moves a colour by 240 within 800 ms, which is 7.5 levels in 25 ms. Two ways to
    // the same place may differ by such a tick, but not by more.
    constexpr int kTickOfAFade = 8;
    const auto expect = [&](const std::array<int, 3> &expected, int from, int ms) {
        for (size_t i = 0; i < 3; ++i) {
            EXPECT_NEAR(light()[i], expected[i], kTickOfAFade) << "at " << ms << " from " << from;
        }
    };
    std::map<int, std::array<int, 3>> lights;
    Transport().StartPlaying();
    for (const int ms : {500,   2000,  3600,  6500,  9500,  10400, 12000, 16000, 18000, 27700,
                         29300, 32400, 33500, 36000, 42000, 45600, 47000, 48100, 53500, 56500}) {
        RunTo(ms);
        lights[ms] = light();
    }
    // In a pause the ticks do not carry the position on, so the light compared below is that of
    // the place set with SetPos() and not of one a little later.
    Transport().SetPaused(true);
    for (const auto &[from, _] : lights) {
        for (const auto &[ms, expected] : lights) {
            Parts().scale.SetPos(from, true);
            Tick();
            Parts().scale.SetPos(ms, true);
            // The call of show.Tick() comes first in the expression and also renders the new
            // place, so Light() and the comparison after it see that tick. Playback may be
            // reported as stopped only where the place is dark.
            EXPECT_TRUE(!show.Tick().playbackStopped || Light().empty()) << ms;
            expect(expected, from, ms);
        }
    }
    // Starts at a place with nothing left over from before. The 200 ticks of 25 ms are 5 s, longer
    // than the longest fade-out here (3000 ms), and the position is set before the start because
    // playback begins from it.
    const auto start = [this](int ms) {
        window->StopPlaying();
        show.Tick(25, 200);
        Parts().scale.SetPos(ms, true);
        Transport().StartPlaying();
    };
    for (const auto &[ms, expected] : lights) {
        start(ms);
        // A single millisecond is enough to render, and it keeps the light comparable with the
        // place itself.
        Tick(1);
        expect(expected, ms, ms);
    }
    for (const auto &[fadeStart, ms] : {std::pair(9000, 9500), std::pair(46500, 47000)}) {
        // Starts once exactly where the fade begins and once 10 ms earlier, so that the beginning
        // falls inside a tick. The jump to 30000 and back repeats this without a stop in between.
        for (const int from : {fadeStart, fadeStart - 10}) {
            start(from);
            RunTo(ms);
            expect(lights[ms], from, ms);
            window->GoTo(30000);
            Tick();
            window->GoTo(from);
            RunTo(ms);
            expect(lights[ms], from, ms);
        }
    }
}

// Both blocks begin at 1000, and green on the second track releases red on the first. A jump to
// 5000 has to work out from the blocks alone that red was released at once, although red's block
// reaches to 10000.
TEST_F(TimeLineWindow, AJumpKnowsWhatWasReleasedAtTheVeryStartOfItsBlock) {
    green->release = Release::All;
    AddBlock(red, 1000, 9000);
    AddBlock(green, 1000, 500, 1);
    Open();
    Transport().StartPlaying();
    RunTo(5000);
    EXPECT_EQ(Light(), "");
    for (const int ms : {1200, 5000}) {
        Transport().SetPosition(ms);
        Tick();
        EXPECT_EQ(Light(), ms == 1200 ? "G" : "");
    }
}

TEST_F(TimeLineWindow, StepsToMarkersGoOnFromWhereItPlays) {
    for (const int ms : {10000, 20000, 30000}) {
        AddMarker(ms, false);
    }
    AddMarker(40000, true);
    Record().playFrom = false;
    Open();
    Transport().StartPlaying();
    Transport().NextMarker();
    // The second step follows without a tick in between, so it must count from the place that the
    // first one has just set: 10000, then 20000.
    Transport().NextMarker();
    EXPECT_EQ(Transport().Position(), 20000);
    Transport().GoToMarker(0);
    RunTo(35000);
    Transport().PrevMarker();
    EXPECT_EQ(Transport().Position(), 30000);
    Transport().GoToMarker(0);
    RunTo(35000);
    // The next marker after 35000 is the pause marker at 40000, and arriving there by a step
    // pauses just as playing up to it does.
    Transport().NextMarker();
    EXPECT_TRUE(Transport().IsPaused());
    Transport().SetPaused(false);
    RunTo(45000);
    Transport().NextMarker();
    EXPECT_TRUE(Transport().IsRunning()) << "there is none ahead";
    EXPECT_GE(Transport().Position(), 45000);
}

// Three cues of 10 s have a pause marker at each beginning. A click makes a marker the current one
// for editing, and Next must not take that one for the place where the show waits.
TEST_F(TimeLineWindow, NextAtAPauseMarkerIsTheCueThatIsDueWhateverIsSelected) {
    constexpr int kCueMs = 10000;
    int start = 0;
    for (CScene *scene : {red, green, blue}) {
        AddBlock(scene, start, kCueMs);
        AddMarker(start, true);
        start += kCueMs;
    }
    Record().playFrom = false;
    Open();
    CTimeScaleCtrl &scale = Parts().scale;
    // The two ticks give the scenes time to change before the light is read.
    const auto next = [this] {
        Transport().NextMarker();
        show.Tick(25, 2);
        return Light();
    };
    for (const int clicked : {-1, 0, 1, 2}) {
        SCOPED_TRACE(clicked);
        // 60000 lies beyond the last cue, so the run can end in a pause only at a marker. The
        // click comes after that, when the waiting place is already fixed.
        const auto wait = [&] {
            RunTo(60000);
            EXPECT_TRUE(Transport().IsPaused());
            if (clicked >= 0) {
                // The marker has to be scrolled into view first, since the click needs a point
                // inside the widget. The check after the click makes sure that it really hit the
                // marker.
                scale.ShowTime(clicked * kCueMs);
                QTest::mouseClick(&scale, Qt::LeftButton, {}, {scale.View().ToX(clicked * kCueMs), 25});
                EXPECT_EQ(scale.Markers().IndexOf(scale.Markers().Current()), clicked);
            }
        };
        Transport().StartPlaying();
        wait();
        EXPECT_EQ(next(), "R");
        EXPECT_EQ(next(), "G");

        Transport().GoToMarker(0);
        wait();
        // The show waits at 10000 with red still lit, so the cue that is due is green. Next has to
        // bring green first and blue only with the following press.
        EXPECT_EQ(Light(), "R");
        EXPECT_EQ(next(), "G");
        EXPECT_TRUE(Transport().IsPaused());
        EXPECT_EQ(next(), "B");

        Transport().GoToMarker(0);
        wait();
        Transport().SetPaused(false);
        // At 12000 green has been playing for 2 s and is no longer due, which makes blue at 20000
        // the next one.
        RunTo(12000);
        EXPECT_EQ(next(), "B") << "it has gone on past the second one";
        window->StopPlaying();
        show.Tick(25, 2);
    }
}

TEST_F(TimeLineWindow, NextAtAPauseWhereNothingIsDueIsTheNextMarker) {
    const QString music = MakeMedia("song.wav", Clicks(8));
    // Each case puts a pause marker somewhere before green, which begins at 6000 together with a
    // plain marker. Where nothing is due at the pause, Next goes to 6000 and runs with green.
    // Where a look ends there while another goes on, or a new one begins before 6000, that change
    // is the cue: its light comes and the transport stays paused. Offsets of 40 and 80 ms still
    // count as being at the pause, while music that ends 40 ms later is no cue.
    const struct {
        const char *what;
        int pause;
        std::function<void()> add;
        const char *light;
        bool isRunning;
    } cases[] = {
        {"behind a song, whose music ends a bit later", 4000,
         [&] { AddBlock(red, 0, 4000), AddMedia(kSoundTrack, music, 0, 4040); }, "G", true},
        {"within a look", 3000, [&] { AddBlock(red, 0, 4000); }, "G", true},
        {"before the first song", 0, [] {}, "G", true},
        {"one look ends and another goes on", 4000, [&] { AddBlock(red, 0, 4000), AddBlock(blue, 0, 5000, 1); }, "B",
         false},
        {"one look ends a bit later and another goes on", 4000,
         [&] { AddBlock(red, 0, 4080), AddBlock(blue, 0, 5000, 1); }, "B", false},
        {"a look begins before the next marker", 4000, [&] { AddBlock(red, 0, 4000), AddBlock(blue, 4040, 1000, 1); },
         "B", false},
    };
    Open();
    for (const auto &one : cases) {
        SCOPED_TRACE(one.what);
        // The window is told of the closing before the record is replaced, and of the loading only
        // when the new one is complete. Replacing the record also resets its options, so playFrom
        // is switched off again in each round.
        window->ShowClosing();
        show.Tick(25, 2);
        Record() = {};
        Record().length = 60000;
        Record().tracks.resize(2);
        one.add();
        AddBlock(green, 6000, 10000);
        AddMarker(one.pause, true);
        AddMarker(6000, false);
        Record().playFrom = false;
        window->ShowLoaded();
        Transport().StartPlaying();
        RunTo(60000);
        EXPECT_TRUE(Transport().IsPaused());
        Transport().NextMarker();
        show.Tick(25, 2);
        EXPECT_EQ(Light(), one.light);
        EXPECT_EQ(Transport().IsRunning(), one.isRunning);
    }
}

TEST_F(TimeLineWindow, StandsStillAfterARestartWhereItWasPausedAndGoesOnFromThere) {
    red->loops = 1;  // its block repeats it
    AddBlock(red, 0, 5000);
    AddBlock(green, 5000, 5000);
    AddBlock(blue, 10040, 10000);
    AddMarker(10000, true);
    Open();
    // The 400 ticks after the restart would carry a running time line about 10 s on. A pause that
    // was not kept would show in the position.
    const auto restart = [this] {
        Restart();
        for (int tick = 0; tick < 400; ++tick) {
            Tick();
        }
    };
    Transport().StartPlaying();
    RunTo(2000);
    Transport().SetPaused(true);
    restart();
    // The second restart saves what the first one restored, so nothing may get lost on the way
    // through a window that was itself restored.
    restart();
    EXPECT_EQ(Light(), "R");
    EXPECT_EQ(Parts().scale.Pos(), 2000);

    Transport().SetPaused(false);
    RunTo(6000);
    EXPECT_EQ(Light(), "G");
    // It was running at 6000, so it runs on after the restart. The ticks in restart() are enough
    // to reach the pause marker at 10000, where green is still lit.
    restart();
    EXPECT_TRUE(Transport().IsPaused()) << "it went on up to its marker";
    restart();
    EXPECT_EQ(Light(), "G");
    Transport().GoMarker();
    RunTo(11000);
    EXPECT_EQ(Light(), "B");

    Transport().SetPosition(2000);
    Transport().SetPaused(true);
    restart();
    Transport().NextMarker();
    Tick();
    // Blue begins at 10040, 40 ms behind the marker, and still counts as the cue of that marker.
    EXPECT_EQ(Light(), "B") << "a jump takes the scenes of the pause along";
    restart();
    EXPECT_EQ(Light(), "B") << "the cue has come already";
    Transport().SetPosition(6000);
    Tick();
    EXPECT_EQ(Light(), "G");
    Transport().NextMarker();
    restart();
    Transport().SetPaused(false);
    RunTo(11000);
    EXPECT_EQ(Light(), "B");
    Transport().SetPaused(true);
    restart();
    Transport().StopPlaying();
    Tick();
    EXPECT_EQ(Light(), "");
}

TEST_F(TimeLineWindow, TheLightThatAHandHasLeftInAPauseIsThereAfterARestart) {
    CScene &slow = show.AddScene("Slow");
    CFixture &par = *show.show.Content().fixtures.At(0);
    // The scene is dark for its first 1500 ms and blue after that. Started anew after a restart it
    // would stay dark for the few ticks made below, so the blue light proves that its place within
    // the scene was kept.
    show.AddStep(slow, 0, 1500, {{par, {0, 0, 0}}});
    show.AddStep(slow, 0, 60000, {{par, {0, 0, 255}}});
    AddBlock(red, 0, 5000);
    AddBlock(&slow, 0, 5000, 1);
    AddBlock(red, 5040, 5000);
    AddMarker(0, true);
    AddMarker(5000, true);
    Record().playFrom = false;
    Open();
    for (const int pause : {4000, 6000}) {  // by hand, and at the marker
        SCOPED_TRACE(pause);
        Transport().StartPlaying();
        Tick();
        Restart();
        Tick();
        EXPECT_EQ(Light(), "") << "it waits at its beginning";
        Transport().SetPaused(false);
        // With 4000 it is paused by hand below. With 6000 the marker at 5000 has already stopped
        // it, and setting the pause again changes nothing.
        RunTo(pause);
        Transport().SetPaused(true);
        EXPECT_EQ(Light(), "RB");

        // Puts red out and green on during the pause, against what the blocks say. The scenes are
        // taken from the page by their index, since the page has been through a restart by now.
        show.Page().ToggleScene(*show.Page().scenes.At(0), true, true);
        show.Page().StartScene(show.Page().scenes.At(1));
        Restart();
        for (int tick = 0; tick < 4; ++tick) {
            Tick();
        }
        // Coming from 4000 it takes two rounds, because the marker at 5000 stops the first one;
        // coming from that marker it takes one. The light left by the hand has to hold at each
        // stop.
        while (Transport().Position() < 6000) {
            EXPECT_TRUE(Transport().IsPaused());
            EXPECT_EQ(Light(), "GB");
            Transport().SetPaused(false);
            RunTo(6000);
        }
        EXPECT_EQ(Light(), "RG") << "the song goes on, and the hand's light stays";
        window->StopPlaying();
        show.Tick(25, 2);
    }
}

// Blue's block is added at the paused place, 2000, and is not lit as long as the pause lasts.
// After the restart it must still count as one that is to come, or it would be skipped when the
// time goes on.
TEST_F(TimeLineWindow, ABlockThatCameInAPausePlaysAfterARestart) {
    AddBlock(red, 0, 10000);
    // Blue's block goes to the track with index 1, which has to exist before it is added.
    Record().tracks.emplace_back();
    Open();
    Transport().StartPlaying();
    RunTo(2000);
    Transport().SetPaused(true);
    show.Page().StartScene(green);
    window->AddSceneBlock(show.Page(), *blue, 1);
    Restart();
    Tick();
    EXPECT_EQ(Light(), "RG");
    Transport().SetPaused(false);
    RunTo(3000);
    EXPECT_EQ(Light(), "RGB");
}

TEST_F(TimeLineWindow, WhatLiesOverOthersInAPauseDoesSoAfterARestart) {
    blue->release = Release::All;
    blue->fadeIn = red->fadeOut = 1000;
    AddBlock(red, 0, 20000);
    AddBlock(blue, 5000, 10000, 1);
    // Gives the blue channel just 50, less than the blue scene does. An output of 50 is therefore
    // possible only if this scene lies over the other one.
    show.AddStep(show.AddScene("Dim"), 0, 1000, {{*show.show.Content().fixtures.At(0), {0, 0, 50}}});
    Open();
    Transport().StartPlaying();
    RunTo(5500);
    Transport().SetPaused(true);
    Restart();
    Tick();
    // 60 ticks are 1.5 s, longer than the fades of 1000 ms. They go on during the pause, so red,
    // which blue released, is gone at the end although its block lasts until 20000.
    show.Tick(25, 60);
    EXPECT_EQ(Light(), "B") << "the song's own fade";
    show.Page().StartScene(show.Page().scenes.At(3));
    Restart();
    Tick();
    EXPECT_EQ(show.Output(0, 2), 50) << "a hand's";
}

// Red was already on by hand when its block came at 1000, so that block started nothing and
// released nothing. Light rebuilt from the blocks alone would start red there and put green out.
TEST_F(TimeLineWindow, WhatAHandHadStartedBeforeItsBlockReleasesNothingAfterARestart) {
    red->release = Release::All;
    AddBlock(green, 0, 20000);
    AddBlock(red, 1000, 20000, 1);
    Open();
    show.Page().StartScene(red);
    Transport().StartPlaying();
    RunTo(2000);
    Transport().SetPaused(true);
    Restart();
    Tick();
    EXPECT_EQ(Light(), "RG");
}

// In the first pass dim comes after red and lies over it, and keepPlaying leaves it on after the
// stop. In the second pass red starts anew over the dim that is still on, which gives 255. The
// order of the blocks alone would give 50 after the restart, so the real order has to be saved.
TEST_F(TimeLineWindow, WhatTheLastPassLeftOnLiesWhereItDidAfterARestart) {
    CScene &dim = show.AddScene("Dim");
    show.AddStep(dim, 0, 1000, {{*show.show.Content().fixtures.At(0), {50, 0, 0}}});
    AddBlock(red, 0, 20000);
    AddBlock(&dim, 1000, 20000, 1);
    Record().keepPlaying = true;
    Record().playFrom = false;
    Open();
    Transport().StartPlaying();
    RunTo(2000);
    Transport().StopPlaying();
    show.Page().StopScene(*red, StopFlag::Disarm);
    Tick();
    EXPECT_EQ(show.Output(0, 0), 50);
    Transport().StartPlaying();
    RunTo(2000);
    Transport().SetPaused(true);
    EXPECT_EQ(show.Output(0, 0), 255);
    Restart();
    Tick();
    EXPECT_EQ(show.Output(0, 0), 255);
}

// The time stands on the marker at 0, which therefore is not the target: Go has to look for one
// that lies truly ahead.
TEST_F(TimeLineWindow, GoLeadsFromTheBeginningToTheNextMarker) {
    AddMarker(0, false);
    AddMarker(10000, false);
    Open();
    Transport().StartPlaying();
    Transport().SetPaused(true);
    Transport().GoMarker();
    EXPECT_EQ(Transport().Position(), 10000);
}

TEST_F(TimeLineWindow, APauseAtTheVeryBeginningKeepsTheLightOfTheLastPass) {
    AddBlock(red, 0, 2000);
    AddBlock(blue, 50000, 10000);
    AddMarker(0, true);
    Record().playFrom = false;
    Open();
    Transport().StartPlaying();
    Tick();
    ASSERT_TRUE(Transport().IsPaused());
    EXPECT_EQ(Light(), "");
    Transport().GoMarker();
    RunTo(1000);
    EXPECT_EQ(Light(), "R");
    // 70000 is beyond the end, so the run comes back to 0 and is caught by the pause marker there.
    // Blue, which was lit at the end of the pass, stays on until Go lets red replace it.
    RunTo(70000);
    EXPECT_TRUE(Transport().IsPaused());
    Tick();
    EXPECT_EQ(Light(), "B");
    Transport().GoMarker();
    RunTo(1000);
    EXPECT_EQ(Light(), "R");
}

// With playLength on, playback ends with the last block. From 2000 the 160 ticks make 4000 ms,
// which leads past red's end at 5000 and round to about 1000. Had the end not moved, the position
// would be near 6000. Without blocks there is nothing to loop, so it has to stop.
TEST_F(TimeLineWindow, WhatIsSwitchedOrEditedWhileItPlaysMovesItsEnd) {
    AddBlock(red, 0, 5000);
    Open();
    for (const bool isEmpty : {false, true}) {
        Editor().options.playLength = false;
        Transport().StartPlaying();
        RunTo(2000);
        Editor().options.playLength = true;
        if (isEmpty) {
            Editor().RemoveBlocks([](const CTimeBlock &) { return true; });
        }
        Editor().Commit();
        for (int i = 0; i < 4000; i += 25) {
            Tick();
        }
        EXPECT_EQ(window->IsPlaying(), !isEmpty) << "it loops as long as there is something to play";
        EXPECT_LE(Transport().Position(), 2000);
        window->StopPlaying();
    }
}

TEST_F(TimeLineWindow, InAPauseScenesPlayOnAndAnUndoEndsOnlyWhatNoBlockPlaysAnyMore) {
    show.AddStep(*red, 0, 1000, {{*show.show.Content().fixtures.At(0), {0, 0, 255}}});
    AddBlock(red, 0, 5000);
    Open();
    window->AddSceneBlock(show.Page(), *green, 1);
    Transport().StartPlaying();
    RunTo(2200);
    EXPECT_EQ(Light(), "RG");
    Transport().SetPaused(true);
    // Red has two steps of 1000 ms. At 2200 it is 200 ms into its first one, and 40 ticks later it
    // is 1000 ms further and shows the second, blue, while the position stands still.
    show.Tick(25, 40);
    EXPECT_EQ(Light(), "GB");
    Button(*window, "Undo").click();
    EXPECT_EQ(Blocks(1), "");
    Tick();
    Tick();
    EXPECT_EQ(Light(), "B");
    // No block lies at 20000, so red has to go out once the time runs on from there.
    Parts().scale.SetPos(20000, true);
    Transport().SetPaused(false);
    Tick();
    Tick();
    EXPECT_EQ(Light(), "");
}

TEST_F(TimeLineWindow, ABlockThatAnUndoBringsBackInAPauseHasItsLightAtOnce) {
    AddBlock(red, 0, 5000);
    AddBlock(green, 2000, 5000, 1);
    AddMarker(2000, true);
    Open();
    Transport().StartPlaying();
    RunTo(3000);
    ASSERT_TRUE(Transport().IsPaused());
    // Takes the blocks away and brings them back while the time stands still, so the returned
    // light can come only from the blocks themselves. The dark moment in between shows that the
    // scenes had really ended.
    const auto removeAndUndo = [this] {
        Editor().RemoveBlocks([](const CTimeBlock &) { return true; });
        Editor().Commit();
        Tick();
        Tick();
        EXPECT_EQ(Light(), "");
        Button(*window, "Undo").click();
        Tick();
        Tick();
        return Light();
    };
    EXPECT_EQ(removeAndUndo(), "R") << "what begins at the marker is still to come";
    Transport().SetPaused(false);
    RunTo(3000);
    Transport().SetPaused(true);
    EXPECT_EQ(removeAndUndo(), "RG");
}

TEST_F(TimeLineWindow, AScenePlaysOnAcrossItsBlocksAndComesBackFromItsFadeOut) {
    red->fadeOut = 3000;
    AddBlock(red, 0, 5000);
    AddBlock(red, 5000, 4000);
    AddBlock(red, 8000, 1000, 1);
    AddBlock(red, 10000, 10000);
    Record().playLength = Record().keepPlaying = true;
    Record().loop = false;
    Open();
    Transport().StartPlaying();
    RunTo(9900);
    EXPECT_EQ(desk.started, QStringList{"Red"});
    // Red's last blocks end at 9000, so 900 of the 3000 ms of fade-out have passed and about 255 *
    // 0.7 = 178 is left, less what a tick or two takes. A second fade-out on top of the first
    // would lead far below that.
    EXPECT_NEAR(show.Output(0, 0), 175, 15) << "two blocks that end together make one fade-out";
    RunTo(30000);
    EXPECT_FALSE(window->IsPlaying());
    EXPECT_EQ(Parts().scale.Pos(), 0);
    // 200 ticks are 5 s, longer than the fade-out. Full light after them means that keepPlaying
    // left the scene on and not merely fading.
    show.Tick(25, 200);
    EXPECT_EQ(show.Output(0, 0), 255);
}

TEST_F(TimeLineWindow, ScenesPlayAsLongAsTheirBlocksWhateverTheyDoByThemselves) {
    // Red and green would end after one pass, jump to blue and play a sound if they were started
    // by hand. Inside a block none of this may happen.
    for (CScene *scene : {red, green}) {
        scene->loops = 1;
        scene->jumpMode = Jump::Target;
        scene->jumpTarget = blue;
        scene->playSound = true;
        scene->soundFile = MakeMedia("scene.wav", Clicks(10));
    }
    blue->release = Release::All;
    AddBlock(red, 1000, 5000);
    AddBlock(green, 1000, 5000, 1);
    AddBlock(blue, 8000, 1000);
    AddBlock(red, 7000, 1500, 1);
    Open();
    Transport().StartPlaying();
    RunTo(900);
    show.Start(*green);  // by hand, just before its block begins
    // Green's start by hand may have begun its sound. Stopping it here leaves the check below to
    // deal with what the blocks do.
    show.show.sceneSound.Stop();
    while (Transport().Position() < 5900) {
        Tick();
        ASSERT_EQ(Light(), Transport().Position() < 1000 ? "G" : "RG") << Transport().Position();
    }
    EXPECT_FALSE(show.show.sceneSound.Plays(*red));
    RunTo(6500);
    EXPECT_EQ(Light(), "");
    RunTo(8500);
    EXPECT_EQ(Light(), "B");
    RunTo(12000);
    EXPECT_EQ(Light(), "") << "what a block's scene released has no follower";
    // Green appears once, because its block took over the scene that was already on. Red appears
    // for each of its two blocks, and blue once, so no jump has started it.
    EXPECT_EQ(desk.started, QStringList({"Green", "Red", "Red", "Blue"}));
}

TEST_F(TimeLineWindow, ASceneThatEndsByItselfPlaysAsByHandUntilItsBlockIsGivenALength) {
    for (CScene *scene : {red, green}) {
        scene->loops = 1;
        scene->fadeIn = 3000;
    }
    // The -1 stands in the place of the length, so the scene decides when it ends. In the calls of
    // AddSceneBlock() below, -1 stands in the place of the track.
    AddBlock(red, 2000, -1);
    Open();
    window->AddSceneBlock(show.Page(), *green, -1);  // at 0
    blue->loops = 1;
    blue->jumpMode = Jump::Hold;
    window->AddSceneBlock(show.Page(), *blue, -1);
    Transport().StartPlaying();
    const struct {
        // Green begins at 0 and fades in over 3000 ms: 255 * 1500 / 3000 = 127. Its step lasts
        // 1000 ms more, so it is out at 4100. Red does the same 2000 ms later: 255 * 1900 / 3000 =
        // 161 at 3900, full at 5900 and out at 6100.
        int ms, red, green, blue;
    } light[] = {{1500, 0, 127, 255}, {3900, 161, 255, 255}, {4100, 178, 0, 255}, {5900, 255, 0, 255}, {6100, 0, 0, 0}};
    for (const auto &at : light) {
        RunTo(at.ms);
        EXPECT_NEAR(show.Output(0, 0), at.red, 5) << at.ms;
        EXPECT_NEAR(show.Output(0, 1), at.green, 5) << at.ms;
        EXPECT_EQ(show.Output(0, 2), at.blue) << at.ms;
    }
}

// Each beat switches the scene's light over, so after one beat it is dark though still playing.
// The beat after the end or the jump must not bring it back, which would happen if being dark were
// taken for having ended.
TEST_F(TimeLineWindow, ASceneThatFlashesOnTheBeatEndsWithItsBlockAndWithAJump) {
    red->beatMode = BeatMode::Toggle;
    AddBlock(red, 0, 5000);
    Open();
    for (const int beats : {0, 1, 2}) {
        for (const bool jumps : {false, true}) {
            SCOPED_TRACE(testing::Message() << beats << (jumps ? " beats, a jump" : " beats, its end"));
            Transport().StartPlaying();
            RunTo(2000);
            for (int beat = 0; beat < beats; ++beat) {
                show.Page().OnBeat();
                Tick();
            }
            EXPECT_EQ(Light(), beats == 1 ? "" : "R");
            jumps ? Transport().SetPosition(20000) : RunTo(5100);
            Tick();
            show.Page().OnBeat();
            Tick();
            EXPECT_EQ(Light(), "");
            // Back to 0 by hand, since the next round starts from the current position.
            Transport().StopPlaying();
            Transport().SetPosition(0);
            Tick();
        }
    }
}

TEST_F(TimeLineWindow, FollowsTheTimeCodeThatAnotherOneSendsAtEachRate) {
    AddBlock(red, 0, 2000);
    AddBlock(green, 20000, 2000);
    AddBlock(blue, 40000, 10000);
    show.options.midiTimeCode.in = true;
    Open();
    // The periods are whole milliseconds of one frame: 1000 / 24 gives 41, 1000 / 25 gives 40, and
    // about 30 frames a second give 33.
    for (const auto &[rateCode, periodMs] : {std::pair(0, 41), std::pair(1, 40), std::pair(2, 33)}) {
        SCOPED_TRACE(rateCode);
        FakeMidi midi;
        MidiPortChoices ports;
        ports.Set("Keys", true);
        CMidiOutManager out(ports, nullptr, midi);
        out.OpenDevices();
        CTimeCodeSender::Source master{rateCode, 0};
        CTimeCodeSender sender(out);
        // The sender asks for the source at each frame, and the reference lets it see each change
        // that send() makes to master.ms.
        sender.Start([&master] { return master; });
        EXPECT_EQ(sender.PeriodMs(), periodMs);
        MidiDecoder decoder;
        // Before C++20 a lambda cannot capture a structured binding, hence the copy under the same
        // name.
        const auto send = [&, periodMs = periodMs](int from, int to) {
            for (int ms = from; ms < to; ms += periodMs) {
                master.ms = ms;
                sender.SendFrame();
                // Takes the messages out and leaves an empty list, so that none is decoded twice.
                // The decoder gives nothing for a message that does not complete a time.
                for (const Bytes &message : std::exchange(midi.sent["Keys"], {})) {
                    if (const std::optional<MidiEvent> code = decoder.Feed(message)) {
                        window->AdvanceTime(((code->a * 60 + code->b) * 60 + code->c) * 1000 + code->d, true);
                    }
                }
                show.Tick(periodMs);
            }
        };
        Transport().StartPlaying();
        desk.started.clear();
        // Goes from 1000 to 41000 and then back to 500. Green at 20000 lies in between and must
        // not start, as a leap of the time code is a jump and not a very long tick.
        for (const auto &[from, light] : {std::pair(0, "R"), std::pair(41000, "B"), std::pair(500, "R")}) {
            send(from, from + 1000);
            EXPECT_NEAR(Transport().Position(), *master.ms, 1000 / TimeCodeRate(rateCode) + 1);
            EXPECT_EQ(Light(), light);
        }
        EXPECT_FALSE(desk.started.contains("Green"));
        send(70000, 71000);
        EXPECT_LT(Transport().Position(), 2000) << "past its end it holds";
        EXPECT_TRUE(Transport().IsRunning());
        window->StopPlaying();
    }
}

// While time code is expected, a pause made before its arrival has no valid place yet, so an
// incoming time does not light anything. Without time code the same pause is an ordinary one at 0,
// inside red's block.
TEST_F(TimeLineWindow, StaysDarkInAPauseFromBeforeItsTimeCodeCame) {
    AddBlock(red, 0, 5000);
    show.options.midiTimeCode.in = true;
    Open();
    Transport().StartPlaying();
    Transport().SetPaused(true);
    window->AdvanceTime(1000, true);
    show.Tick(25, 2);
    EXPECT_EQ(Light(), "");
    show.options.midiTimeCode.in = false;
    Tick();
    EXPECT_EQ(Light(), "R") << "a pause has the light of its place";
}

TEST_F(TimeLineWindow, TimeCodeLeadsOnWhatWasSavedInAPauseWithoutIt) {
    AddBlock(red, 0, 5000);
    AddBlock(green, 20000, 5000);
    Open();
    Transport().StartPlaying();
    RunTo(2000);
    Transport().SetPaused(true);
    Restart(true);
    EXPECT_TRUE(Transport().IsPaused()) << "until it comes";
    desk.locked = {kLockPlayTimeLine};
    // In the first round the lock keeps the time code from moving the time line, so it stays dark.
    // The lock is lifted at the end of that round, and the same time then leads to green.
    for (const char *light : {"", "G"}) {
        window->AdvanceTime(21000, true);
        show.Tick(25, 2);
        EXPECT_EQ(Light(), light);
        desk.locked.clear();
    }
}

TEST_F(TimeLineWindow, TriggersAndRemoteControlsDriveIt) {
    AddMarker(10000, false).triggers.SetShortCut("M");
    AddMarker(20000, true);
    AddMarker(30000, false).triggers.SetShortCut("M");
    auto &triggers = show.options.commandTriggers;
    triggers[COptionsStore::PlayTimeLine].SetShortCut("P");
    triggers[COptionsStore::StopTimeLine].SetShortCut("S");
    triggers[COptionsStore::NextTimeLine].SetShortCut("N");
    // A reference into the options, so that the kind set here belongs to the trigger that plays
    // the time line. level() reads channel and number from the same object.
    CMidiTrigger &fader = triggers[COptionsStore::PlayTimeLine].midiIn;
    fader.kind = CMidiTrigger::Controller;
    Record().playFrom = false;
    Open();

    const auto key = [this](const char *text, TriggerEvent::Kind kind = TriggerEvent::KeyPress) {
        return [=] { window->FireTrigger(Key(text, kind)); };
    };
    // Shared by the steps with a fader, so that each level is judged together with the one before
    // it.
    CFaderMemory faders;
    const auto level = [this, &fader, &faders](int value) {
        return [=, &fader, &faders] { window->FireTrigger(faders.Controller(fader.channel, fader.number, value)); };
    };
    // Sets the named flags in one command. Several at once show which one wins.
    const auto remote = [this](std::initializer_list<bool SpTimeLine::*> flags) {
        SpTimeLine command;
        for (const auto flag : flags) {
            command.*flag = true;
        }
        return [=] { window->OnRemoteCommand(command); };
    };
    // The steps build on each other, so their order matters, and no tick comes between them. P
    // switches between running and pausing, whereas a fader sets the state: 127 changes nothing
    // while it runs. Of combined flags, play wins over stop and pause over play, and go together
    // with next moves on by one marker, not two.
    const std::pair<std::function<void()>, const char *> steps[] = {
        {key("P"), "runs 0"},
        {key("P", TriggerEvent::KeyRelease), "runs 0"},
        {key("P"), "pauses 0"},
        {key("M"), "runs 10080"},
        {key("N"), "pauses 20160"},
        {key("N"), "runs 30080"},
        {level(127), "runs 30080"},
        {level(0), "pauses 30080"},
        {level(100), "runs 30080"},
        {key("S"), "stands"},
        {remote({&SpTimeLine::play, &SpTimeLine::stop}), "runs 0"},
        {remote({&SpTimeLine::go, &SpTimeLine::next}), "runs 10000"},
        {remote({&SpTimeLine::go}), "runs 20080"},
        {remote({&SpTimeLine::play, &SpTimeLine::pause}), "pauses 20080"},
        {remote({&SpTimeLine::stop}), "stands"},
        {[this] { window->GoTo(5000); }, "runs 5000"},
    };
    for (const auto &[act, expected] : steps) {
        act();
        const std::string state =
            (Transport().IsPaused() ? "pauses " : "runs ") + std::to_string(Transport().Position());
        EXPECT_EQ(window->IsPlaying() ? state : "stands", expected);
    }
    Tick(30);
    // Return sets a new marker ahead of the one at 10000. It stands at 5000 although the tick has
    // carried the time on by 30 ms.
    window->FireTrigger(Key("Return"));
    EXPECT_EQ(window->Markers().first()->time, 5000);
}

TEST_F(TimeLineWindow, TheLockIsNeverAskedFromWithinATickOrASocket) {
    AddMarker(1000, true);
    Open();
    Transport().StartPlaying();
    desk.locked = {kLockPlayTimeLine};
    RunTo(2000);
    EXPECT_TRUE(Transport().IsPaused());
    window->StopPlaying();

    SpTimeLine play;
    play.play = true;
    window->OnRemoteCommand(play);
    // Two commands arrive before the event loop runs. The question waits for the loop, which
    // qWaitFor() lets run, and is then asked once for both.
    window->OnRemoteCommand(play);
    EXPECT_EQ(desk.questions, 0);
    ASSERT_TRUE(QTest::qWaitFor([this] { return desk.questions > 0; }, kPatienceMs));
    EXPECT_EQ(desk.questions, 1);
    Transport().Record();
    EXPECT_FALSE(window->IsPlaying());
    EXPECT_FALSE(Transport().IsRecording());
}

TEST_F(TimeLineWindow, RecordsWhatTheUserPlaysButNotItsOwnBlocks) {
    AddBlock(blue, 0, 10000);
    Open();
    Transport().Record();
    EXPECT_TRUE(desk.state.recording);
    // The page toggles, so the first press of a scene begins its block and the next one ends it:
    // red from 1000 to 3000, green from 2000 to 4000 and again from 5000 to 6000.
    for (const auto &[ms, scene] : {std::pair(1000, red), std::pair(2000, green), std::pair(3000, red),
                                    std::pair(4000, green), std::pair(5000, green), std::pair(6000, green)}) {
        RunTo(ms);
        show.Page().ToggleScene(*scene, true, true);
    }
    RunTo(11000);
    window->StopPlaying();
    EXPECT_EQ(Blocks(0), "Blue 0-10000");
    EXPECT_EQ(Blocks(1), "Red 1000-3000");
    EXPECT_EQ(Blocks(2), "Green 2000-4000, Green 5000-6000");
    // One event for each of the six presses; blue, which its own block played, adds none.
    EXPECT_EQ(Editor().events.rowCount(), 6);
    EXPECT_EQ(Editor().events.index(1, CTimeEventList::TimeColumn).data().toString(), "0h 0m 2s 0");

    // The recording can be undone only after the event loop has run, so the test has to wait
    // before it calls Undo().
    ASSERT_TRUE(QTest::qWaitFor([this] { return Editor().CanUndo(); }, kPatienceMs));
    Editor().Undo();
    EXPECT_EQ(Editor().events.rowCount(), 0);
    Editor().Redo();
    // Compares addresses: after the redo the last event has to point to the block that is in the
    // track now, not to one from before the undo.
    EXPECT_EQ(Editor().events.All().back().block, Editor().Lines()[2]->blocks[1].get());
}

// Red shows its first step for 1000 ms and green for another 1000. The block without a length ends
// after both, and the one of 5000 ms repeats them, so 12500 is 500 ms into the second round and
// red. Started by hand at 20000 it holds its last step: 22500 would be red if it repeated, but has
// to be green.
TEST_F(TimeLineWindow, ASceneThatHoldsAtItsEndRepeatsInABlockUnlessItWasRecorded) {
    show.AddStep(*red, 0, 1000, {{*show.show.Content().fixtures.At(0), {0, 255, 0}}});
    red->loops = 1;
    red->jumpMode = Jump::Hold;
    AddBlock(red, 0, -1);
    AddBlock(red, 10000, 5000);
    Open();
    Transport().Record();
    RunTo(1500);
    EXPECT_EQ(Light(), "G");
    RunTo(2500);
    EXPECT_EQ(Light(), "");
    RunTo(12500);
    EXPECT_EQ(Light(), "R");
    RunTo(20000);
    show.Page().StartScene(red);
    RunTo(22500);
    EXPECT_EQ(Light(), "G");
    RunTo(25000);
    show.Page().StopScene(*red, StopFlag::Disarm);
    RunTo(26000);
    window->StopPlaying();

    // Closes and loads the record again, so that the difference between a repeating and a recorded
    // block must come from the record and not from the window's memory.
    window->StoreView();
    window->ShowClosing();
    window->ShowLoaded();
    Transport().SetPosition(0);
    for (const auto &[ms, light] : {std::pair(2500, ""), {12500, "R"}, {22500, "G"}, {25500, ""}}) {
        RunTo(ms);
        EXPECT_EQ(Light(), light) << ms;
    }
    for (const auto &[ms, light] : {std::pair(2500, ""), {12500, "R"}, {22500, "G"}, {25500, ""}}) {
        Transport().SetPosition(ms);
        Tick();
        EXPECT_EQ(Light(), light) << "a jump to " << ms;
    }
}

// Green's own block releases red at 2000, and no hand switches red off. The recording must take
// that as red's end, so that the press at 4000 begins a second block and 3500 is dark in the
// replay.
TEST_F(TimeLineWindow, RecordsASceneAgainThatItsOwnBlocksReleased) {
    green->release = Release::All;
    AddBlock(green, 2000, 1000);
    Open();
    Transport().Record();
    RunTo(1000);
    show.Page().StartScene(red);
    RunTo(4000);
    EXPECT_EQ(Light(), "");
    show.Page().StartScene(red);
    RunTo(6000);
    EXPECT_EQ(Light(), "R");
    window->StopPlaying();
    Transport().SetPosition(0);
    for (const auto &[ms, light] : {std::pair(1500, "R"), {2500, "G"}, {3500, ""}, {5000, "R"}}) {
        RunTo(ms);
        EXPECT_EQ(Light(), light) << ms;
    }
}

// Each seed gives three runs: the presses without a recording, the same presses while recording,
// and the replay. The first two show that recording does not disturb what is seen, the last two
// that the replay matches it. Each scene has a lamp of its own, so a difference names the scene.
TEST_F(TimeLineWindow, RandomRecordingsReplayAsTheyWereSeen) {
    constexpr int kLamps = 6, kTicks = 320, kTicksApart = 3;
    using Frame = std::array<int, kLamps>;
    const std::vector<CFixture *> lamps = show.AddFixtures(GenericProfile::Dimmer, kLamps, 1);
    std::vector<CScene *> scenes;
    for (CFixture *lamp : lamps) {
        scenes.push_back(&show.AddScene(QString("Lamp %1").arg(scenes.size())));
        show.AddStep(*scenes.back(), 0, 400, {{*lamp, {200}}});
    }
    // std::tie gives a tuple of references, so setting plain.fadeIn changes the scene itself.
    const auto &[plain, held, jumps, then, twice, releases] =
        std::tie(*scenes[0], *scenes[1], *scenes[2], *scenes[3], *scenes[4], *scenes[5]);
    plain.fadeIn = plain.fadeOut = 300;
    // A second level lets the frames tell a scene that holds at its end from one that repeats.
    show.AddStep(held, 0, 400, {{*lamps[1], {90}}});
    held.fadeOut = 200;
    held.loops = jumps.loops = 1;
    held.jumpMode = Jump::Hold;
    jumps.fadeOut = 250;
    jumps.jumpMode = Jump::Target;
    jumps.jumpTarget = &then;
    twice.loops = 2;
    twice.fadeOut = 300;
    releases.release = Release::List;
    releases.releaseScenes = {&plain, &twice};
    Record().playFrom = false;
    Open();

    CPage &page = show.Page();
    // Records the output before it acts, so a press shows from the next tick on in each of the
    // runs alike. At the end it stops and releases what is on and waits 40 ticks, about 1 s, which
    // is longer than the longest fade of 300 ms, so nothing shines into the next run.
    const auto run = [&](const std::function<void()> &act) {
        std::vector<Frame> frames;
        for (int tick = 0; tick < kTicks; ++tick) {
            Tick();
            Frame &frame = frames.emplace_back();
            for (int lamp = 0; lamp < kLamps; ++lamp) {
                frame[size_t(lamp)] = show.Output(1, lamp);
            }
            act();
        }
        window->StopPlaying();
        page.ReleaseScenes();
        show.Tick(25, 40);
        return frames;
    };
    for (quint32 seed = 1; seed <= 30; ++seed) {
        QRandomGenerator random(seed);
        const auto press = [&] {
            // Presses something in about one tick out of eight.
            if (random.bounded(8) > 0) {
                return;
            }
            CScene &scene = *scenes[random.bounded(quint32(scenes.size()))];
            if (scene.stopping && !page.IsEnding(scene)) {
                return;  // nobody is told when it begins to fade out by itself
            }
            const bool isOn = page.GoesOn(scene);
            // Starting a scene that is already on leaves no trace only for these two, and only
            // when they have finished fading in.
            const bool isSteady = (&scene == &plain || &scene == &then) && !scene.fadingIn;  // else it begins anew
            if (isOn && isSteady && random.bounded(2) == 0) {
                page.StartScene(&scene);  // by a second button
            } else if (isOn || page.FindEntry(&scene)) {
                isOn ? page.ToggleScene(scene, true, true) : page.StartScene(&scene);
            } else {
                const int presses = random.bounded(3) == 0 ? 2 : 1;  // on, or on and off
                for (int i = 0; i < presses; ++i) {
                    page.ToggleScene(scene, true, true);
                }
            }
        };
        Editor().RemoveBlocks([](const CTimeBlock &) { return true; });
        const std::vector<Frame> withoutRecording = run(press);
        // The same seed gives the same presses, as long as the page answers in the same way.
        random.seed(seed);
        Transport().Record();
        const std::vector<Frame> seen = run(press);
        Transport().StartPlaying();
        const std::vector<Frame> replayed = run([] {});
        // Leaves out the first and last three ticks, so that the neighbours looked at stay within
        // 0 to 319.
        for (int tick = kTicksApart; tick < kTicks - kTicksApart; ++tick) {
            for (size_t lamp = 0; lamp < kLamps; ++lamp) {
                bool isSame = false, isDisturbed = true;
                for (int other = tick - kTicksApart; other <= tick + kTicksApart; ++other) {
                    // A fade-out from 200 within 200 ms drops 25 levels a tick, so a shift by one
                    // tick would already exceed 12. A match with any frame up to three ticks away
                    // is therefore enough.
                    isSame |= std::abs(seen[size_t(tick)][lamp] - replayed[size_t(other)][lamp]) <= 12;
                    isDisturbed &= std::abs(seen[size_t(tick)][lamp] - withoutRecording[size_t(other)][lamp]) > 12;
                }
                ASSERT_FALSE(isDisturbed)
                    << "by the recording: seed " << seed << ", tick " << tick << ", lamp " << lamp;
                ASSERT_TRUE(isSame) << "seed " << seed << ", tick " << tick << ", lamp " << lamp << ": "
                                    << seen[size_t(tick)][lamp] << " became " << replayed[size_t(tick)][lamp];
            }
        }
    }
}

TEST_F(TimeLineWindow, AVideoWhoseScreenIsMissingStaysAWindow) {
    CWindowPlaces places(qApp);
    AddMedia(kVideoTrack, MakeMedia("time_line.mp4", Greys(4)), 0, 60000);
    Set().visible = Set().maximized = true;
    // Lies far to the right, where the test expects no screen to be. The window has to open on an
    // existing one, and closing it must leave the stored place and the maximized state as they are
    // for when that screen is back.
    const QRect home = Set().videoRect = {5000, 300, 480, 270};
    Open();
    CVideoDlg *const screen = ShownWindow<CVideoDlg>();
    ASSERT_TRUE(screen);
    EXPECT_FALSE(screen->isFullScreen());
    EXPECT_TRUE(screen->screen()->geometry().contains(screen->geometry()));
    QTest::keyClick(screen, Qt::Key_Escape);
    EXPECT_FALSE(screen->isVisible());
    EXPECT_TRUE(Set().maximized);
    EXPECT_EQ(Set().videoRect, home);
}

TEST_F(TimeLineWindow, ThePictureFollowsSeeksPausesAndLoopsAndBadFilesAreToldOnce) {
    const QString film = MakeMedia("time_line.mp4", Greys(4));
    AddBlock(red, 0, 60000);
    AddMedia(kSoundTrack, "/gone/song.mp3", 0, 20000);
    AddMedia(kSoundTrack, MakeFile("noise.mp3", "no music"), 20000, 20000);
    AddMedia(kVideoTrack, film, 0, 60000);
    Set().visible = true;
    Open();
    CVideoDlg *const screen = ShownWindow<CVideoDlg>();
    ASSERT_TRUE(screen);
    // The film repeats after 2000 ms and has a frame for each 40 ms, and its grey tells which
    // frame is shown. At 6400 that is 400 / 40 = frame 10, with one frame of tolerance.
    const auto showsTheTime = [&] {
        const QImage picture = screen->Player().grab().toImage();
        const int shown = FrameShown(qGray(picture.pixel(picture.rect().center())));
        return shown > 0 && std::abs(shown - Parts().scale.Pos() % 2000 / 40) <= 1;
    };
    Parts().scale.SetPos(6400, true);
    EXPECT_TRUE(QTest::qWaitFor(showsTheTime, kPatienceMs)) << "while it is stopped";

    CTickClock clock;
    // The film plays in real time, so the ticks take their length from a real clock here. The
    // upper limit of 50000 is for the start at 59700: that place is already greater than 300, and
    // only after the loop does the condition hold.
    const auto runsInStepAfter = [&](int ms) {
        clock.Start();
        return QTest::qWaitFor(
            [&] {
                Tick(clock.TakeMs());
                return Transport().Position() > ms && Transport().Position() < 50000 && showsTheTime();
            },
            kPatienceMs);
    };
    // The film begins anew at 24000, twelve times its 2000 ms, which the run crosses on its way to
    // 24200.
    window->GoTo(23700);
    EXPECT_TRUE(runsInStepAfter(24200)) << "the file loops";
    window->Pause(true);
    Parts().scale.SetPos(2800, true);
    EXPECT_TRUE(QTest::qWaitFor(showsTheTime, kPatienceMs)) << "in a pause";
    window->GoTo(59700);
    EXPECT_TRUE(runsInStepAfter(300)) << "the time line loops";
    EXPECT_EQ(Light(), "R");

    // The message appears only when the event loop runs. By now the time line has looped, yet each
    // bad file may be named just once, and the box must not be modal, since that would block the
    // show.
    ASSERT_TRUE(QTest::qWaitFor([] { return ShownWindow<QMessageBox>() != nullptr; }, kPatienceMs));
    const QString told = ShownWindow<QMessageBox>()->text();
    EXPECT_EQ(told.count("song.mp3"), 1);
    EXPECT_EQ(told.count("noise.mp3"), 1);
    EXPECT_FALSE(QApplication::activeModalWidget());

    // What plays is deleted in a pause.
    window->Pause(true);
    Editor().RemoveBlocks([](const CTimeBlock &) { return true; });
    window->Pause(false);
    Tick();
    Tick();
    EXPECT_EQ(Light(), "");
    EXPECT_EQ(screen->Player().BackEnd().GetPosition(), 0);
    // Marks the show as saved first, so that the unsaved change found below can come only from
    // closing the screen.
    desk.state.showChanges.SetSaved();
    screen->close();
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved()) << "the show keeps whether it was open";
    // Shows the screen once more, so that its disappearance afterwards is due to the removed line.
    Parts().media.SetVideoVisible(true, false);
    Editor().RemoveLine(3);
    EXPECT_FALSE(screen->isVisible());
}
