/*
 * Plays scenes of a page tick by tick and compares the light that comes out with levels worked out
 * by hand. Scenes are started through the ShowBuilder or the page, a tick then moves their time
 * on, and Levels reads a lamp after each tick. A tick shows the time reached before it, so the
 * first one after a start shows time 0. Stops, jumps, releases and beats change what runs between
 * ticks, and tests in a loop release everything and tick once more, so that the next case starts
 * from darkness.
 */
#include <gtest/gtest.h>

#include <QTest>
#include <functional>

#include "common/triggers/fader_memory.h"
#include "common/triggers/trigger_match.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/pages/page.h"
#include "tests/common/support/media_files.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

/// The fades last 640 ms, so that the parts of the first ticks are exact: 0, 25, 50 ... of 640.
constexpr int kFade = 640;

// The page and the lamps are taken from the desk, so the desk has to be declared first. The lamps
// are dimmers at addresses 0 to 7 of universe 0, which makes a lamp's index its address.
struct PagePlayingTest : testing::Test {
    ShowBuilder desk;
    CPage &page = desk.Page();
    std::vector<CFixture *> lamps = desk.AddFixtures(GenericProfile::Dimmer, 8);

    // Makes a scene with a single step: no fade, the given wait, and one lamp at one level. With
    // the usual wait of 100 ms a pass takes four ticks of 25 ms.
    CScene &AddScene(const QString &name, int lamp, quint8 level, int wait = 100) {
        CScene &scene = desk.AddScene(name);
        desk.AddStep(scene, 0, wait, {{*lamps[size_t(lamp)], {level}}});
        return scene;
    }
    // Ticks first and reads after, so a call moves the playback on by that many ticks even where a
    // test ignores the result.
    QVector<int> Levels(int ticks, int lamp = 0) {
        QVector<int> levels;
        for (int i = 0; i < ticks; ++i) {
            desk.Tick();
            levels.append(desk.Output(0, lamp));
        }
        return levels;
    }
    // Names the scenes in the order of the page's entries. A scene that is still fading out has an
    // entry too and is named.
    QStringList Playing() {
        QStringList names;
        for (const auto &entry : page.runningEntries) {
            names.append(entry->scene->name);
        }
        return names;
    }
    // A full stop: it runs what follows the scene, uses its fade-out and disarms it for beats.
    void Stop(CScene &scene) { page.StopScene(scene, StopFlag::EndAction | StopFlag::Fade | StopFlag::Disarm); }
};

}  // namespace

TEST_F(PagePlayingTest, FadesInAndOutFromWhatIsThere) {
    CScene &below = AddScene("Below", 0, 40);
    CScene &above = AddScene("Above", 0, 200);
    above.fadeIn = above.fadeOut = kFade;
    desk.Start(below);
    EXPECT_EQ(Levels(2), QVector<int>({40, 40}));
    desk.Start(above);
    // From 40 to 200 are 160 steps of light, so a tick adds 160 * 25 / 640 = 6.25, and the
    // fractions are cut: 46.25, 52.5, 58.75.
    EXPECT_EQ(Levels(4), QVector<int>({40, 46, 52, 58}));
    EXPECT_EQ(Levels(30).last(), 200);
    Stop(above);
    EXPECT_EQ(Levels(4), QVector<int>({200, 193, 187, 181}));
    EXPECT_EQ(Levels(21), QVector<int>({175, 168, 162, 156, 150, 143, 137, 131, 125, 118, 112,
                                        106, 100, 93,  87,  81,  75,  68,  62,  56,  50}));
    // The last level above, 50, belongs to 600 ms. Two more ticks pass the 640, and the scene
    // leaves the page.
    desk.Tick(25, 2);
    EXPECT_EQ(Playing(), QStringList({"Below"}));
}

TEST_F(PagePlayingTest, AMaskComesAndGoesWithItsScene) {
    const Mask mask{"", {{0, 0, 200}}};
    for (const int below : {40, 240}) {  // a mask also lies over higher levels
        CScene &under = AddScene("Below", 0, quint8(below));
        CScene &above = AddScene("Above", 1, 99);
        // The scene itself lights lamp 1; lamp 0 is touched by its mask alone, which wants 200
        // there.
        above.AddMask(&mask);
        above.fadeIn = above.fadeOut = kFade;
        for (const int priority : {0, 1}) {
            above.priority = priority;
            desk.Start(under);
            desk.Tick();
            desk.Start(above);
            // From 240 the mask pulls down by 40 * 25 / 640, about 1.56 a tick: 238.4, 236.9,
            // 235.3. On the way out the same parts lead up again from 200.
            EXPECT_EQ(Levels(4), below == 40 ? QVector<int>({40, 46, 52, 58}) : QVector<int>({240, 238, 236, 235}));
            EXPECT_EQ(Levels(30).last(), 200);
            Stop(above);
            EXPECT_EQ(Levels(4), below == 40 ? QVector<int>({200, 193, 187, 181}) : QVector<int>({200, 201, 203, 204}));
            EXPECT_EQ(Levels(30).last(), below);
            page.ReleaseScenes();
            desk.Tick();
        }
    }
}

TEST_F(PagePlayingTest, ASceneThatFollowsAnotherFadesInFromAllThatPlays) {
    CScene &first = AddScene("First", 1, 10);
    CScene &over = AddScene("Over", 0, 200, 1000);
    CScene &next = AddScene("Next", 0, 200, 1000);
    first.loops = 1;
    first.jumpMode = Jump::Target;
    first.jumpTarget = &next;
    next.fadeIn = kFade;
    desk.Start(first);
    desk.Start(over);
    // The next scene wants the 200 that is there already, so no tick may differ. A fade that began
    // at what the first scene gave lamp 0, which is nothing, would show as a dip.
    EXPECT_EQ(Levels(30), QVector<int>(30, 200));
    EXPECT_EQ(Playing(), QStringList({"Over", "Next"}));
}

TEST_F(PagePlayingTest, AVideoFadesInToItsPicture) {
    // The step gives the lamp a level of 1, so the 255 at the end can come from the picture alone.
    CScene &scene = AddScene("Film", 0, 1, 60'000);
    auto &video = static_cast<CMatrixVideoEffect &>(*scene.effects.Append(std::make_unique<CMatrixVideoEffect>()));
    video.columns = video.rows = 1;
    video.cells = {{lamps[0], 0, true}};
    video.channel = CColorEffect::Dimmers;
    video.driven = scene.active;
    video.loops = true;
    // A codec without loss and RGB pixels keep white at exactly 255.
    video.file =
        MakeMedia("white.avi", {"-f", "lavfi", "-i", "color=c=white:s=64x48:d=2", "-c:v", "ffv1", "-pix_fmt", "bgr0"});
    scene.fadeIn = kFade;
    desk.Start(scene);
    // The film is decoded in its own time, so the levels are read only after a first frame is
    // there.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !video.video.GetFrame().isNull(); }, 60'000));
    const QVector<int> levels = Levels(30);
    // Index 13 is 325 ms into the fade: 255 * 325 / 640 = 129.5.
    EXPECT_NEAR(levels[13], 129, 2);
    EXPECT_EQ(levels.last(), 255);
}

TEST_F(PagePlayingTest, AStopDuringTheFadeInStartsWhereItStands) {
    CScene &scene = AddScene("A", 0, 160);
    scene.fadeIn = scene.fadeOut = kFade;
    desk.Start(scene);
    EXPECT_EQ(Levels(3), QVector<int>({0, 6, 12}));
    Stop(scene);
    // The fade-out starts at the 12 that was reached, not at 160: 12, 11.5, 11.06.
    EXPECT_EQ(Levels(3), QVector<int>({12, 11, 11}));
}

TEST_F(PagePlayingTest, StepsFadeIntoEachOther) {
    CScene &scene = AddScene("A", 0, 64);
    desk.AddStep(scene, 320, 100, {{*lamps[0], {224}}});
    desk.Start(scene);
    // The wait of 100 ms takes four ticks, the fifth stands at the start of the fade, and from
    // then on a tick adds 160 * 25 / 320 = 12.5.
    EXPECT_EQ(Levels(8), QVector<int>({64, 64, 64, 64, 64, 76, 89, 101}));
    EXPECT_EQ(Levels(9), QVector<int>({114, 126, 139, 151, 164, 176, 189, 201, 214}));
}

TEST_F(PagePlayingTest, AChainOfStepsMovesAsEvenlyAsOneLongFadeAtEverySpeed) {
    constexpr int kSteps = 10, kRise = 20;
    for (const int stepMs : {40, 100, 333}) {
        for (const int speed : {10, 50, 51, 75, 100}) {
            SCOPED_TRACE(std::to_string(stepMs) + " ms at speed " + std::to_string(speed));
            // Both start with a step that lasts no time and is dark. One then climbs to 200 in ten
            // steps of 20, the other in a single fade of the same total length, so the two lamps
            // should match.
            CScene &chain = AddScene("Chain", 0, 0, 0), &fade = AddScene("Fade", 1, 0, 0);
            for (int i = 1; i <= kSteps; ++i) {
                desk.AddStep(chain, stepMs, 0, {{*lamps[0], {quint8(i * kRise)}}});
            }
            desk.AddStep(fade, kSteps * stepMs, 0, {{*lamps[1], {kSteps * kRise}}});
            chain.speed = fade.speed = speed;
            desk.Start(chain);
            desk.Start(fade);
            // Ticks of uneven length fall on other points of the steps, so that time lost at a
            // step's end would add up and show.
            for (const int tickMs : {25, 24, 27, 25}) {
                for (int i = 0; i < 100; ++i) {
                    desk.Tick(tickMs);
                    ASSERT_NEAR(desk.Output(0, 0), desk.Output(0, 1), 1) << i;
                }
            }
            EXPECT_EQ(chain.currentTime, fade.currentTime);
            page.ReleaseScenes();
            desk.Tick();
        }
    }
}

TEST_F(PagePlayingTest, AStepThatItsEffectCutsShortLeavesTheLightThatItHadReached) {
    CScene &scene = AddScene("A", 0, 0, 0);
    CEffect *effect = scene.effects.Append(CreateEffect(int(EffectType::Rgb)));
    effect->loopLength = 500;
    // The effect's loop of 500 ms ends this step halfway through its fade of 1000 ms, with the
    // lamp at 100 of 200.
    desk.AddStep(scene, 1000, 0, {{*lamps[0], {200}}}).effect = effect;
    desk.AddStep(scene, 500, 1000, {{*lamps[0], {0}}});
    desk.Start(scene);
    const QVector<int> levels = Levels(42);
    for (int tick = 0; tick < levels.size(); ++tick) {
        // Up by 5 a tick until tick 20 at 100, then down by 5 to 0 at tick 40. A second step that
        // began at the full 200 would jump here. The tolerance is just over one tick's change.
        EXPECT_NEAR(levels[tick], std::max(tick < 20 ? 5 * tick : 200 - 5 * tick, 0), 6) << tick;
    }
}

TEST_F(PagePlayingTest, NeitherSlowSpeedsNorNewPassesLoseTime) {
    CScene &scene = AddScene("A", 0, 64, 400);
    scene.loops = 0;
    // 1000 ticks of 26 ms. At speed 0 a tick counts 1.3 ms; cut to 1 each time, that would end at
    // 1000 instead of 1300. The expected place is what is left after passes of 400 ms, so 13520
    // gives 320.
    const std::pair<int, int> cases[] = {{0, 1300}, {25, 13520}, {50, 26000}};
    for (const auto &[speed, ms] : cases) {
        scene.speed = speed;
        desk.Start(scene);
        desk.Tick(26, 1000);
        EXPECT_EQ(scene.currentTime, ms % 400) << speed;
        Stop(scene);
        desk.Tick();
    }
}

TEST_F(PagePlayingTest, SpeedScalesTheTime) {
    CScene &scene = AddScene("A", 0, 64, 10000);
    // What one tick of 25 ms counts: at 50 it is the plain time, below that it shrinks to a
    // twentieth, and above it grows far faster, to 385. The scene isn't stopped in between; a new
    // start sets its time back to 0.
    const std::pair<int, int> cases[] = {{0, 1}, {25, 13}, {49, 24}, {50, 25}, {51, 32}, {75, 205}, {100, 385}};
    for (const auto &[speed, ms] : cases) {
        scene.speed = speed;
        desk.Start(scene);
        desk.Tick();
        EXPECT_EQ(scene.currentTime, ms) << speed;
    }
}

TEST_F(PagePlayingTest, PassesAreCountedUnlessTheTimeLineStartedThem) {
    CScene &scene = AddScene("A", 0, 64);
    scene.loops = 2;
    desk.Start(scene);
    // Two passes of 100 ms are eight ticks, and the ninth is dark.
    EXPECT_EQ(Levels(11), QVector<int>({64, 64, 64, 64, 64, 64, 64, 64, 0, 0, 0}));
    EXPECT_TRUE(Playing().isEmpty());
    desk.Start(scene, StartFlag::ExternalControl);
    // 50 ticks are over twelve passes, yet the limit of two doesn't end it.
    EXPECT_EQ(Levels(50).last(), 64);
}

TEST_F(PagePlayingTest, WhatFollowsTheLastPass) {
    struct {
        Jump mode;
        int fadeOut;
        // What plays 150 ms after the start, when the one pass of 100 ms is over. With a fade-out
        // of 1000 ms the scene itself is still there beside the one that follows.
        QStringList afterEnd;
    } cases[] = {{Jump::Stop, 0, {}},
                 {Jump::Hold, 0, {"A"}},
                 {Jump::NextScene, 0, {"C"}},
                 {Jump::Target, 0, {"D"}},
                 {Jump::Stop, 1000, {"A"}},
                 {Jump::NextScene, 1000, {"A", "C"}},
                 {Jump::Target, 1000, {"A", "D"}}};
    CScene &scene = AddScene("A", 0, 64);
    // Has no steps, so Jump::NextScene must go past it to C.
    desk.AddScene("B without steps");
    AddScene("C", 1, 64);
    CScene &last = AddScene("D", 2, 64);
    for (const auto &c : cases) {
        scene.loops = 1;
        scene.jumpMode = c.mode;
        scene.jumpTarget = &last;
        scene.fadeOut = c.fadeOut;
        desk.Start(scene);
        desk.Tick(25, 6);
        EXPECT_EQ(Playing(), c.afterEnd) << int(c.mode) << " " << c.fadeOut;
        page.ReleaseScenes();
        desk.Tick();
        EXPECT_TRUE(Playing().isEmpty());
    }
    scene.jumpTarget = nullptr;
    scene.fadeOut = 0;
    desk.Start(scene);
    desk.Tick(25, 6);
    EXPECT_TRUE(Playing().isEmpty()) << "a target that doesn't exist";
}

TEST_F(PagePlayingTest, AScenePausedOrHeldFadesOutWhenItIsStopped) {
    CScene &scene = AddScene("A", 0, 160);
    scene.fadeOut = kFade;
    scene.loops = 1;
    scene.jumpMode = Jump::Hold;
    // Run once with the end action and once without: for a held scene the fade-out has to come in
    // both cases.
    for (const StopFlags flags : {StopFlags(StopFlag::Fade), StopFlag::Fade | StopFlag::EndAction}) {
        desk.Start(scene);
        EXPECT_EQ(Levels(50), QVector<int>(50, 160));
        // The hold at the end of the pass is a pause of the scene itself, and the stop has to
        // overcome it for the fade to move.
        EXPECT_TRUE(scene.paused);
        page.StopScene(scene, flags);
        EXPECT_EQ(Levels(2), QVector<int>({160, 153}));
        // The user may still stop the fade, and end it.
        scene.paused = true;
        // The fade goes one tick further, to 147.5, and then stands because of the pause.
        EXPECT_EQ(Levels(2), QVector<int>({147, 147}));
        page.StopScene(scene, flags);
        desk.Tick();
        EXPECT_TRUE(Playing().isEmpty());
    }
}

TEST_F(PagePlayingTest, WhatStartsInAPauseFadesInAndThenStands) {
    CScene &old = AddScene("Old", 0, 200), &next = AddScene("Next", 0, 100);
    // A second, darker step. If the steps went on during the pause, 50 would show up below.
    desk.AddStep(next, 0, 100, {{*lamps[0], {50}}});
    old.fadeOut = next.fadeIn = kFade;
    next.release = Release::All;
    desk.Start(old);
    Levels(2);
    // Set after the old scene is lit and before the next one starts: the fade into the new scene
    // may run to its end, but the steps after it must wait.
    desk.show.live.SetPause(true);
    desk.Start(next);
    for (const int level : Levels(60)) {
        EXPECT_GE(level, 100) << "the pause makes nothing darker";
    }
    EXPECT_EQ(Levels(10), QVector<int>(10, 100));
    desk.show.live.SetPause(false);
    // The first step lasts 100 ms, so six ticks without the pause are enough to reach the second.
    EXPECT_TRUE(Levels(6).contains(50));

    // What was fading in when the pause began stands where it was.
    page.StopScene(next, StopFlag::Disarm);
    Levels(2);
    desk.Start(next);
    const int level = Levels(10).last();
    desk.show.live.SetPause(true);
    // Here the fade was already running when the pause came, so unlike the one above it doesn't
    // finish.
    EXPECT_NEAR(Levels(40).last(), level, 5);
}

TEST_F(PagePlayingTest, NextMovesOnNeighboursInWhateverOrderTheyWereStarted) {
    CScene &a = AddScene("A", 0, 200), &b = AddScene("B", 1, 200);
    AddScene("C", 2, 200);
    for (const int fadeOut : {0, 50}) {
        a.fadeOut = b.fadeOut = fadeOut;
        for (const auto &[first, second] : {std::pair(&a, &b), std::pair(&b, &a)}) {
            desk.Start(*first);
            desk.Start(*second);
            desk.Tick();
            // Both move at once: A to B and B to C. B is left by one move and entered by the
            // other, and must still be on afterwards, whichever was started first.
            page.StartNextScenes(page.ScenesOn());
            desk.Tick(25, 6);
            QStringList playing = Playing();
            // Sorted, because the order of the entries depends on which scene was started first.
            playing.sort();
            EXPECT_EQ(playing, QStringList({"B", "C"})) << fadeOut;
            page.ReleaseScenes();
            desk.Tick(25, 6);
        }
    }
}

TEST_F(PagePlayingTest, AHeldSceneKeepsItsLevelsWhenAllPausesEnd) {
    CScene &other = AddScene("Other", 0, 200, 10000);
    // Two steps, so that the end differs from the start: a scene held properly shows 100, one that
    // was set back would show 64.
    CScene &scene = AddScene("A", 0, 64);
    desk.AddStep(scene, 320, 100, {{*lamps[0], {100}}});
    scene.priority = other.priority = 0;
    scene.loops = 1;
    scene.jumpMode = Jump::Hold;
    desk.Start(other);
    desk.Start(scene);
    // At priority 0 the higher level wins, so the other scene's 200 covers the held one until it
    // is stopped.
    EXPECT_EQ(Levels(40).last(), 200);
    Stop(other);
    EXPECT_EQ(Levels(2).last(), 100);
    // Ending the desk's pause must not let go of a scene that holds by its own jump mode.
    desk.show.live.SetPause(false);
    EXPECT_EQ(Levels(4), QVector<int>(4, 100));
    EXPECT_TRUE(scene.paused);
}

TEST_F(PagePlayingTest, TheOnlySceneOfAPageFollowsItself) {
    CScene &scene = AddScene("A", 0, 64);
    scene.loops = 1;
    scene.jumpMode = Jump::NextScene;
    for (int fadeOut : {0, 200}) {
        scene.fadeOut = fadeOut;
        desk.Start(scene);
        // 200 ticks are 5 seconds, about 50 passes. The scene is its own successor each time and
        // must neither drop out nor be entered twice.
        desk.Tick(25, 200);
        EXPECT_EQ(Playing(), QStringList({"A"})) << fadeOut;
        EXPECT_EQ(desk.Output(0, 0), 64);
        page.ReleaseScenes();
        desk.Tick();
    }
}

TEST_F(PagePlayingTest, ASceneThatFollowsItselfStaysBelowThoseThatCameSince) {
    CScene &scene = AddScene("A", 0, 64), &other = AddScene("B", 0, 200);
    scene.loops = 1;
    scene.fadeOut = 200;
    scene.jumpMode = Jump::Target;
    scene.jumpTarget = &scene;
    desk.Start(scene);
    desk.Tick();
    desk.Start(other);
    // The scene restarts itself every 100 ms while B plays on the same lamp. If a restart put it
    // on top, its 64 would show through the 200.
    EXPECT_EQ(Levels(200), QVector<int>(200, 200));
}

TEST_F(PagePlayingTest, TwoLightsRunThroughOneChaseWithoutAJump) {
    constexpr int kLamps = 4;
    QVector<CScene *> chase;
    for (int i = 0; i < kLamps; ++i) {
        CScene &scene = AddScene(QString::number(i), i, 200, 800);
        scene.loops = 1;
        scene.jumpMode = Jump::NextScene;
        scene.fadeIn = 400;
        scene.fadeOut = 800;
        chase.append(&scene);
    }
    desk.Start(*chase[0]);
    // 725 ms, so the second light starts shortly before the first moves on, and the two run
    // through the ring at different points. With fade-outs as long as a step, scenes can be called
    // again while they still fade.
    desk.Tick(25, 29);
    desk.Start(*chase[2]);
    QVector<int> before(kLamps);
    for (int tick = 0; tick < 400; ++tick) {
        desk.Tick();
        for (int lamp = 0; lamp < kLamps; ++lamp) {
            const int level = desk.Output(0, lamp);
            // A fade-out of 800 ms takes 6.25 a tick from 200. A fall of 20 or more within one
            // tick would be a visible jump; rises aren't limited here.
            EXPECT_GT(level, before[lamp] - 20) << "lamp " << lamp << " at " << tick;
            before[lamp] = level;
        }
    }
}

TEST_F(PagePlayingTest, APressedSceneComesOnTopThoughTheOneThatItReleasesStartsItToo) {
    CScene &first = AddScene("A", 0, 64), &second = AddScene("B", 0, 32), &over = AddScene("Over", 0, 200);
    for (CScene *scene : {&first, &second}) {
        scene->fadeOut = 3000;
        scene->release = Release::OthersLikeThis;
    }
    first.jumpMode = Jump::Target;
    first.jumpTarget = &second;
    // The second scene runs first and is released by the first, so it is still in its 3-second
    // fade-out, below the others, when it is pressed again.
    for (CScene *scene : {&second, &first, &over}) {
        desk.Start(*scene);
        desk.Tick(25, 10);
    }
    // The press releases the first scene, whose end action starts the second as well. That second
    // start must not undo the place on top which the press has given it.
    desk.Start(second);
    EXPECT_EQ(Levels(10).last(), 32);
}

TEST_F(PagePlayingTest, StartedAgainDuringItsFadeOutAScenePlaysOn) {
    CScene &scene = AddScene("A", 0, 160);
    scene.fadeOut = kFade;
    desk.Start(scene);
    desk.Tick();
    Stop(scene);
    EXPECT_EQ(Levels(2), QVector<int>({160, 153}));
    scene.fadeIn = kFade;
    EXPECT_TRUE(desk.Start(scene));
    // Turned round at 153, the lamp has 7 levels left to climb, about 0.27 a tick. Had the
    // fade-out gone on, 147 would come next.
    EXPECT_EQ(Levels(2), QVector<int>({153, 153}));
    EXPECT_EQ(Levels(100).last(), 160);
    EXPECT_EQ(Playing(), QStringList({"A"}));
}

TEST_F(PagePlayingTest, CalledBackDuringItsFadeOutASceneLiesOverThoseThatCameSince) {
    CScene &scene = AddScene("A", 0, 160), &newer = AddScene("B", 0, 40);
    scene.fadeOut = kFade;
    newer.release = Release::SameChannels;
    scene.fadeIn = kFade;
    desk.Start(scene);
    desk.Tick(25, 30);
    desk.Start(newer);
    // The new scene lies on top at once, although the old one is still fading out beneath it.
    EXPECT_EQ(Levels(10).last(), 40);
    desk.Start(scene);
    // Starts at the visible 40 and gains 120 * 25 / 640 = 4.7 a tick. Its own fade-out stands near
    // 100 by now, and a fade from there would be seen as a jump.
    EXPECT_LT(Levels(2).last(), 50) << "it fades in from the light that is there";
    EXPECT_EQ(Levels(40).last(), 160);
}

TEST_F(PagePlayingTest, WhereAnotherOneCallsItBackNoSceneMissesAFrame) {
    CScene &first = AddScene("A", 0, 160), &second = AddScene("B", 1, 160), &other = AddScene("C", 2, 200);
    // The two scenes start each other after passes of 100 ms with fade-outs of 640, so each is
    // called back while it still fades. The page's entries are moved in the middle of a tick.
    for (const auto &[scene, next] : {std::pair(&first, &second), std::pair(&second, &first)}) {
        scene->loops = 1;
        scene->fadeOut = kFade;
        scene->jumpMode = Jump::Target;
        scene->jumpTarget = next;
    }
    desk.Start(first);
    desk.Tick(25, 6);
    desk.Start(other);
    // The third scene takes no part in this. If moving an entry made the tick pass over it, lamp 2
    // would be dark for that tick.
    EXPECT_EQ(Levels(30, 2), QVector<int>(30, 200));
}

TEST_F(PagePlayingTest, ASecondStopEndsTheFadeOut) {
    CScene &scene = AddScene("A", 0, 160);
    scene.fadeOut = 2000;
    EXPECT_TRUE(page.ToggleScene(scene, true, true));
    desk.Tick();
    // The first stop begins the fade-out of 2 seconds; after 500 ms the scene still has its entry,
    // and the next stop removes it.
    EXPECT_FALSE(page.ToggleScene(scene, true, true));
    desk.Tick(25, 20);
    EXPECT_EQ(Playing(), QStringList({"A"}));
    EXPECT_FALSE(page.ToggleScene(scene, true, true));
    const TickResult result = desk.Tick();
    EXPECT_TRUE(result.scenesEnded);
    // With no other scene on, the end of this one is the end of the playback as well.
    EXPECT_TRUE(result.playbackStopped);
    EXPECT_EQ(desk.Output(0, 0), 0);
    EXPECT_EQ(desk.desk.Take(), QStringList({"started A", "ending A", "ended A"}));
    EXPECT_FALSE(page.StopScene(scene, {}));
}

TEST_F(PagePlayingTest, PressesWithinOneTickCountOneByOne) {
    CScene &scene = AddScene("A", 0, 160);
    for (int press = 1; press <= 3; ++press) {
        // No tick comes between the presses, so each must go by what the one before has asked for:
        // start, stop, start.
        EXPECT_EQ(page.ToggleScene(scene, true, true), press % 2 == 1);
    }
    desk.Tick(25, 4);
    EXPECT_EQ(desk.Output(0, 0), 160);
    EXPECT_FALSE(page.ToggleScene(scene, true, true));
    desk.Tick();
    EXPECT_EQ(Playing(), QStringList());
}

TEST_F(PagePlayingTest, StartingReleasesOthers) {
    // Same: shares a lamp with the started scene, Like: releases as "others like this".
    struct {
        // The release of the scene that is started, the flags of that start, and what plays
        // afterwards. In the last case the start with the custom fade keeps even Release::All from
        // releasing others.
        Release release;
        StartFlags flags;
        QStringList playing;
    } cases[] = {{Release::Nothing, {}, {"Same", "Like", "Far", "New"}},
                 {Release::SameChannels, {}, {"Like", "Far", "New"}},
                 {Release::OthersLikeThis, {}, {"Same", "Far", "New"}},
                 {Release::All, {}, {"New"}},
                 {Release::List, {}, {"Same", "Like", "New"}},
                 {Release::All, StartFlag::CustomFade, {"Same", "Like", "Far", "New"}}};
    CScene &same = AddScene("Same", 0, 1), &like = AddScene("Like", 1, 1), &far = AddScene("Far", 2, 1);
    like.release = Release::OthersLikeThis;
    CScene &started = AddScene("New", 0, 9);
    started.releaseScenes = {&far};
    for (const auto &c : cases) {
        // Set back while the three are started, so that none of them releases another, and given
        // again just before the start that counts.
        like.release = Release::Nothing;
        for (CScene *scene : {&same, &like, &far}) {
            desk.Start(*scene);
        }
        like.release = Release::OthersLikeThis;
        started.release = c.release;
        EXPECT_TRUE(desk.Start(started, c.flags));
        desk.Tick();
        EXPECT_EQ(Playing(), c.playing) << int(c.release);
        page.ReleaseScenes();
        desk.Tick();
    }
}

TEST_F(PagePlayingTest, ScenesThatStartEachOtherInACircleComeToAnEnd) {
    std::vector<CScene *> circle;
    for (int i = 0; i < 8; ++i) {
        circle.push_back(&AddScene(QString::number(i), i, 10));
    }
    for (size_t i = 0; i < circle.size(); ++i) {
        circle[i]->fadeOut = 100;
        desk.Start(*circle[i]);
        // Set after the start of each scene, and the releases after all of them, so that building
        // up the circle triggers nothing.
        circle[i]->jumpMode = Jump::Target;
        // Three places on in a ring of eight reaches each scene in turn: 0, 3, 6, 1, 4, 7, 2, 5
        // and back to 0.
        circle[i]->jumpTarget = circle[(i + 3) % circle.size()];
    }
    for (CScene *scene : circle) {
        scene->release = Release::All;
    }
    // Releases the seven others, whose end actions start further scenes that release everything in
    // their turn. The call has to return, and the scene that was pressed has to be the one that
    // stays.
    EXPECT_TRUE(desk.Start(*circle[0]));
    desk.Tick(25, 20);
    EXPECT_TRUE(page.FindEntry(circle[0]));
}

TEST_F(PagePlayingTest, FadingButtonsHaveFadesOfTheirOwn) {
    CScene &below = AddScene("Below", 0, 40);
    CScene &above = AddScene("Above", 0, 200);
    above.fadeInDelay = above.fadeOutDelay = 50;
    above.customFadeIn = above.customFadeOut = kFade;
    desk.Start(below);
    desk.Tick();
    desk.Start(above, StartFlag::CustomFade);
    // The delay of 50 ms holds the first two ticks, the third stands at the start of the fade, and
    // the fourth has its first 25 of 640 parts.
    EXPECT_EQ(Levels(4), QVector<int>({40, 40, 40, 46}));
    EXPECT_EQ(Levels(30).last(), 200);
    page.StopScene(above, StopFlag::CustomFade);
    EXPECT_EQ(Levels(4), QVector<int>({200, 200, 200, 193}));
    EXPECT_EQ(Levels(30).last(), 40);
    EXPECT_EQ(Playing(), QStringList({"Below"}));
}

TEST_F(PagePlayingTest, DynamicFadesLetTheStepsGoOn) {
    for (int priority : {0, 1}) {
        CScene &scene = AddScene("A", 0, 160);
        desk.AddStep(scene, 0, 1000, {{*lamps[0], {80}}});
        scene.priority = priority;
        scene.customFadeIn = scene.customFadeOut = kFade;
        // With a dynamic fade the steps run on beneath it, so the lamp shows a growing part of
        // whichever step is current and may fall when a darker one comes.
        scene.dynamicFadeIn = scene.dynamicFadeOut = true;
        desk.Start(scene, StartFlag::CustomFade);
        // 0, 25, 50 and 75 of 640 parts of 160, then 100, 125 and 150 parts of 80.
        EXPECT_EQ(Levels(7), QVector<int>({0, 6, 12, 18, 12, 15, 18}));
        EXPECT_EQ(Levels(20).last(), 80);
        page.StopScene(scene, StopFlag::CustomFade);
        // The fade-out takes its parts from the second step's 80: after 25 ms, 76.9.
        EXPECT_EQ(Levels(2), QVector<int>({80, 76}));
        page.ReleaseScenes();
        desk.Tick();
    }
}

TEST_F(PagePlayingTest, ASceneThatFollowsItselfDuringItsDynamicFadeInPlaysOn) {
    CScene &scene = AddScene("A", 0, 160, 100);
    scene.loops = 1;
    scene.jumpMode = Jump::Target;
    scene.jumpTarget = &scene;
    scene.customFadeIn = kFade;
    scene.dynamicFadeIn = true;
    desk.Start(scene, StartFlag::CustomFade);
    // The pass ends after four ticks, at 100 of the 640 ms. The scene follows itself without the
    // custom fade, so it stands at its full 160 from there on.
    EXPECT_EQ(Levels(6), QVector<int>({0, 6, 12, 18, 160, 160}));
    EXPECT_EQ(Playing(), QStringList({"A"}));
}

TEST_F(PagePlayingTest, ASceneThatHoldsItsEndStandsThereUntilItsLongerDynamicFadeInIsOver) {
    CScene &scene = AddScene("A", 0, 40);
    desk.AddStep(scene, 0, 100, {{*lamps[0], {160}}});
    scene.loops = 1;
    scene.jumpMode = Jump::Hold;
    scene.customFadeIn = kFade;
    scene.dynamicFadeIn = true;
    desk.Start(scene, StartFlag::CustomFade);
    // 200, 225 and 250 of 640 parts of the last step.
    EXPECT_EQ(Levels(11).mid(8), QVector<int>({50, 56, 62}));
    // The pass is over after 200 ms but the fade lasts 640, so the held last step goes on rising
    // until then.
    EXPECT_EQ(Levels(100).mid(20), QVector<int>(80, 160));
    EXPECT_TRUE(scene.paused && !scene.fadingIn);
}

TEST_F(PagePlayingTest, ALampThatBothCuesHoldStaysAsItIsThroughTheirCrossFade) {
    CScene &out = AddScene("Out", 0, 90), &in = AddScene("In", 0, 90);
    out.customFadeOut = in.customFadeIn = 1000;
    for (const bool isDynamic : {false, true}) {
        for (const int priority : {0, 1}) {
            for (CScene *scene : {&out, &in}) {
                scene->dynamicFadeIn = scene->dynamicFadeOut = isDynamic;
                scene->priority = priority;
            }
            desk.Start(out);
            desk.Tick();
            page.StopScene(out, StopFlag::CustomFade);
            desk.Start(in, StartFlag::CustomFade);
            // What one scene gives up the other adds, so 90 stays 90 for the whole second.
            // Halfway, a plain choice of the higher one would show 45.
            EXPECT_EQ(Levels(60), QVector<int>(60, 90)) << isDynamic << " " << priority;
            EXPECT_EQ(Playing(), QStringList({"In"}));
            page.ReleaseScenes();
            desk.Tick();
        }
    }
}

TEST_F(PagePlayingTest, TheNextSceneIsTheNextOneOfTheListWhereverItsButtonIs) {
    CScene &first = AddScene("A", 0, 1), &empty = desk.AddScene("Empty"), &last = AddScene("B", 1, 1);
    first.button.column = 2;
    last.button.column = 0;
    // The flag chooses whether scenes without steps are passed over. Both directions go round the
    // ends of the list, so from the last scene on comes the first.
    EXPECT_EQ(page.SceneBeside(first, 1, false), &empty);
    EXPECT_EQ(page.SceneBeside(first, 1, true), &last);
    EXPECT_EQ(page.SceneBeside(last, 1, true), &first);
    EXPECT_EQ(page.SceneBeside(first, -1, true), &last);

    first.loops = 1;
    first.jumpMode = Jump::NextScene;
    desk.Start(first);
    desk.Tick(25, 10);
    EXPECT_EQ(Playing(), QStringList({"B"}));
}

TEST_F(PagePlayingTest, BlackOutDoesNotWaitForAFade) {
    CScene &scene = AddScene("A", 0, 160);
    scene.fadeIn = kFade;
    desk.Start(scene);
    EXPECT_EQ(Levels(2), QVector<int>({0, 6}));
    scene.blackOut = true;
    EXPECT_EQ(Levels(1), QVector<int>({0}));
    scene.blackOut = false;
    // The fade's time ran on during the black tick: this is 75 ms, 160 * 75 / 640 = 18.75.
    EXPECT_EQ(Levels(1), QVector<int>({18}));
}

TEST_F(PagePlayingTest, ScenesOfOnePageDoNotMixTheirFades) {
    // The higher level wins: what the other scene fades to must not count as this scene's target.
    CScene &high = AddScene("High", 0, 200), &low = AddScene("Low", 0, 160);
    for (CScene *scene : {&high, &low}) {
        scene->priority = 0;
        // The high scene fades over 64 seconds and is still below 1 after 50 ms, so these levels
        // are the low scene's own way to 160. Counting the other's 200 as its target would make
        // them steeper.
        scene->fadeIn = scene == &high ? 64000 : kFade;
        desk.Start(*scene);
    }
    EXPECT_EQ(Levels(3), QVector<int>({0, 6, 12}));
}

TEST_F(PagePlayingTest, NewSettingsReachTheStartOfARunningFade) {
    CScene &scene = AddScene("A", 0, 100);
    desk.AddStep(scene, 320, 100, {{*lamps[0], {100}}});
    desk.Start(scene);
    // 125 ms: the first step's 100 are over and the fade between two equal levels has begun, with
    // its starting level already taken.
    desk.Tick(25, 5);
    desk.show.layers.sceneEditLevels[0][0] = 33;
    scene.dimmer = 25;
    scene.SettingsChanged();
    // The dimmer at 25 halves the level of 100. If the start of the fade kept its old 100, the
    // lamp would slide down to 50 instead of standing there.
    EXPECT_EQ(Levels(3), QVector<int>({50, 50, 50}));
    EXPECT_EQ(desk.show.layers.sceneEditLevels[0][0], 33) << "what is being edited stays";
}

TEST_F(PagePlayingTest, BeatsDriveScenes) {
    struct {
        BeatMode mode;
        QVector<int> levels;  // after 6 ticks, after a beat, 6 ticks, another beat
    } cases[] = {{BeatMode::None, {200, 200}},          {BeatMode::NextStep, {100, 200}},
                 {BeatMode::FadeOnBeat, {100, 107}},    {BeatMode::PassOnBeat, {200, 200}},
                 {BeatMode::RestartOnBeat, {200, 100}}, {BeatMode::Toggle, {200, 0}}};
    for (const auto &c : cases) {
        CScene &scene = AddScene("A", 0, 100);
        // FadeOnBeat gets a fade of 320 ms, so that the second tick after the beat shows 100 + 100
        // * 25 / 320 = 107; the other modes change at once.
        desk.AddStep(scene, c.mode == BeatMode::FadeOnBeat ? kFade / 2 : 0, 1000, {{*lamps[0], {200}}});
        scene.beatMode = c.mode;
        desk.Start(scene);
        const int before = Levels(6).last();
        desk.show.live.SetPause(true);
        // A beat during the desk's pause must be lost, not kept for later: the next one, after the
        // pause, has to find the scene as it was.
        page.OnBeat();
        EXPECT_EQ(Levels(1).last(), before) << "paused " << int(c.mode);
        desk.show.live.SetPause(false);
        page.OnBeat();
        EXPECT_EQ(QVector<int>({before, Levels(2).last()}), c.levels) << int(c.mode);
        page.ReleaseScenes();
        desk.Tick();
    }
}

TEST_F(PagePlayingTest, BeatsDoNotDisturbAFadeOut) {
    CScene &scene = AddScene("A", 0, 160, 1000);
    scene.fadeOut = kFade;
    for (BeatMode mode : {BeatMode::NextStep, BeatMode::FadeOnBeat, BeatMode::RestartOnBeat}) {
        scene.beatMode = mode;
        desk.Start(scene);
        desk.Tick();
        Stop(scene);
        EXPECT_EQ(Levels(2), QVector<int>({160, 153}));
        page.OnBeat();
        // The fade goes on by 6.25 a tick, 147.5 and 141.25, as if there had been no beat. A
        // restart or a new step would bring a jump.
        EXPECT_EQ(Levels(2), QVector<int>({147, 141}));
        page.ReleaseScenes();
        desk.Tick();
    }
}

TEST_F(PagePlayingTest, AFadeOnABeatHoldsUntilTheNextOne) {
    CScene &scene = AddScene("A", 0, 100, 0);
    desk.AddStep(scene, 110, 0, {{*lamps[0], {200}}});
    scene.beatMode = BeatMode::FadeOnBeat;
    desk.Start(scene);
    desk.Tick();
    page.OnBeat();
    EXPECT_EQ(Levels(40).last(), 200);
    // The fade takes 110 ms and the step has no wait, yet after a second the scene is still on it,
    // since the next step needs another beat.
    EXPECT_EQ(scene.stepIndex, 1);
    page.OnBeat();
    EXPECT_EQ(Levels(40).last(), 100);
}

TEST_F(PagePlayingTest, APassForEachBeat) {
    CScene &scene = AddScene("A", 0, 100);
    scene.beatMode = BeatMode::PassOnBeat;
    desk.Start(scene);
    EXPECT_EQ(Levels(20).last(), 100);
    EXPECT_TRUE(scene.paused);
    page.OnBeat();
    EXPECT_FALSE(scene.paused);
    // The beat takes off the pause and sets the scene to its start at once, before the next tick.
    EXPECT_EQ(scene.currentTime, 0);
    EXPECT_EQ(Levels(20).last(), 100);
    EXPECT_TRUE(scene.paused);
}

TEST_F(PagePlayingTest, AnArmedSceneStartsAndStopsInTurnUntilItIsPressedAgain) {
    CScene &scene = AddScene("A", 0, 100);
    scene.beatMode = BeatMode::Toggle;
    for (const int fadeOut : {kFade, 0}) {
        scene.fadeOut = fadeOut;
        EXPECT_TRUE(desk.Start(scene));
        QVector<int> levels;
        for (int beat = 0; beat < 4; ++beat) {
            // 40 ticks are a second, enough for the fade-out of 640 ms to reach 0 before the level
            // is read.
            levels.append(Levels(40).last());
            page.OnBeat();
        }
        EXPECT_EQ(levels, QVector<int>({100, 0, 100, 0})) << fadeOut;
        // Released after the first round only. After the second one the fourth beat has just
        // started the scene again, and the checks below need it on and armed.
        if (fadeOut > 0) {
            page.ReleaseScenes();
            desk.Tick();
        }
    }
    desk.desk.Take();
    // This press takes away the arming and not the light, so it reports no start.
    EXPECT_FALSE(desk.Start(scene));
    EXPECT_EQ(desk.desk.Take(), QStringList({"ended A"}));
    EXPECT_EQ(Levels(1), QVector<int>({100}));
    page.OnBeat();
    EXPECT_EQ(Levels(1), QVector<int>({100})) << "it plays on, but no beat stops it";
}

TEST_F(PagePlayingTest, AFlashingSceneIsReleasedInItsDarkHalfToo) {
    CScene &flash = AddScene("Flash", 0, 100), &song = AddScene("Song", 1, 100);
    flash.beatMode = BeatMode::Toggle;
    song.release = Release::All;
    const CTriggerButtonData &button = page.AddTriggerButton("Release");
    // Seven ways to let go of a scene, all of which must also disarm it. The song lights lamp 1,
    // so lamp 0 shows the flashing scene alone.
    const std::pair<const char *, std::function<void()>> ways[] = {
        {"release all", [&] { page.ReleaseScenes(); }},
        {"a button that releases", [&] { page.ReleaseOtherScenes(button); }},
        {"a song that releases", [&] { desk.Start(song); }},
        {"a press", [&] { page.ToggleScene(flash, true, true); }},
        {"a key that is let go", [&] { page.ToggleScene(flash, false, true); }},
        {"the end of a block", [&] { page.StopUnlessEnding(flash, StopFlag::Fade | StopFlag::Disarm); }},
        {"another press", [&] { desk.Start(flash); }},
    };
    for (const auto &[name, release] : ways) {
        for (const int fadeOut : {0, kFade}) {
            SCOPED_TRACE(testing::Message() << name << ", fade " << fadeOut);
            flash.fadeOut = fadeOut;
            desk.Start(flash);
            desk.Tick();
            // Sends the scene into its dark half. With the fade-out, five ticks later it is still
            // fading; without one it is dark already. It counts as on in both cases.
            page.OnBeat();
            desk.Tick(25, 5);
            EXPECT_FALSE(page.ToggleScene(flash, true, false)) << "it is on";
            EXPECT_EQ(page.ScenesOn(), QVector<CScene *>{&flash});
            release();
            desk.Tick(25, 50);
            // If the release had missed the arming, this beat would light the lamp again.
            page.OnBeat();
            EXPECT_EQ(Levels(2).last(), 0);
            page.ReleaseScenes();
            desk.Tick();
            EXPECT_TRUE(page.ScenesOn().isEmpty());
        }
    }
}

TEST_F(PagePlayingTest, AReleaseEndsAFadeOutThatWasHaltedAndNoOther) {
    CScene &halted = AddScene("Halted", 0, 160), &leaving = AddScene("Leaving", 1, 160);
    CScene &song = AddScene("Song", 2, 100);
    // Both fade out over 1280 ms, but the halted scene does so by its custom fade, so its normal
    // fade-out can differ from case to case.
    halted.customFadeOut = leaving.fadeOut = 2 * kFade;
    for (const auto &[fadeOut, bySong] : {std::pair(0, true), {kFade, true}, {kFade, false}}) {
        halted.fadeOut = fadeOut;
        desk.Start(halted);
        desk.Start(leaving);
        desk.Tick();
        page.StopScene(halted, StopFlag::CustomFade);
        Stop(leaving);
        // 500 ms into the fade: 160 * (1 - 500 / 1280) = 97.5.
        EXPECT_EQ(Levels(21).last(), 97);
        halted.paused = true;
        song.release = bySong ? Release::All : Release::Nothing;
        if (!bySong) {  // a pad that is let go
            page.ToggleScene(halted, false, true);
            page.ToggleScene(leaving, false, true);
        }
        desk.Start(song);
        // Released, the halted scene fades out anew from 97 with its normal fade: 97 * (1 - 100 /
        // 640) = 81.8. Without such a fade it goes out at once.
        EXPECT_EQ(Levels(5).last(), fadeOut == 0 ? 0 : 81);
        // This fade has simply reached 625 ms: 160 * (1 - 625 / 1280) = 81.9. If the release had
        // started it afresh from 97, about 89 would be left.
        EXPECT_EQ(desk.Output(0, 1), 81) << "it goes on as before";
        desk.Tick(25, 60);
        EXPECT_EQ(Playing(), QStringList{"Song"});
        page.ReleaseScenes();
        desk.Tick();
    }
}

TEST_F(PagePlayingTest, TheEditedSceneRepeatsWithoutFades) {
    CScene &scene = AddScene("A", 0, 100);
    scene.loops = 1;
    scene.fadeIn = 1000;
    desk.show.Content().editScene = &scene;
    desk.Start(scene);
    // Neither the fade-in of a second nor the limit of one pass applies while the scene is edited:
    // it is at 100 from the first tick and stays on for five passes.
    EXPECT_EQ(Levels(20), QVector<int>(20, 100));
    desk.AddStep(scene, 0, 100, {{*lamps[0], {50}}});
    desk.show.live.SetPause(true);
    desk.Start(scene);
    EXPECT_EQ(Levels(20), QVector<int>(20, 100)) << "the desk's pause holds it too";
    // With this option off the edited scene sends nothing, although it is still running.
    desk.options.dmxEditOutput = false;
    EXPECT_EQ(Levels(1), QVector<int>({0}));
    desk.show.Content().editScene = nullptr;
}

TEST_F(PagePlayingTest, ASceneThatIsToBeRemovedLeavesThePageWithTheTick) {
    CScene &scene = AddScene("A", 0, 100);
    scene.fadeOut = 1000;
    desk.Start(scene);
    page.StopScene(scene, StopFlag::Remove);
    // A scene that waits for its removal can't be started any more.
    EXPECT_FALSE(desk.Start(scene));
    desk.desk.state.standAloneOpen = true;
    desk.Tick();
    EXPECT_TRUE(Playing().isEmpty());
    // With that flag set the scene stops but stays in the page. Later it can be started again and
    // is removed only once the flag is off.
    EXPECT_EQ(page.scenes.Count(), 1);
    desk.desk.state.standAloneOpen = false;
    desk.Start(scene);
    page.StopScene(scene, StopFlag::Remove);
    desk.Tick();
    EXPECT_EQ(page.scenes.Count(), 0);
}

TEST_F(PagePlayingTest, CommandsStartAndStopScenesButtonsAndTheTimeLine) {
    CScene &a = AddScene("A", 0, 1), &b = AddScene("B", 1, 1);
    desk.Start(b);
    CTriggerButtonData &button = page.AddTriggerButton("Button"), &other = page.AddTriggerButton("Other");
    // The last value says whether the scene is to start or to stop. The empty entry at the end
    // names nothing and must be passed over, as in the list of buttons.
    button.scenes = {{0, 0, &page, &a, true}, {0, 1, &page, &b, false}, {}};
    button.buttons = {{0, 1, &page, &other, false}, {}};
    button.go = button.pause = true;
    button.goTime = 2000;
    EXPECT_FALSE(button.NoOtherSceneRunning(nullptr) && Playing().contains("A"));
    desk.desk.Take();
    page.RunCommand(button, true, false);
    // The order is part of the check: the time line jumps first, then come the scenes, then the
    // buttons, and the pause and the button's own state follow last.
    EXPECT_EQ(desk.desk.Take(), QStringList({"time line at 2000", "started A", "ending B", "run Other off", "Other off",
                                             "time line paused", "Button on"}));
    desk.Tick();
    EXPECT_EQ(Playing(), QStringList({"A"}));
    EXPECT_TRUE(button.NoOtherSceneRunning(&a));
    EXPECT_FALSE(button.NoOtherSceneRunning(&b));
    desk.desk.Take();
    page.RunCommand(button, false, true);
    // Letting go undoes what the press began, so A is stopped; B, which the press had stopped,
    // isn't started again.
    EXPECT_EQ(desk.desk.Take(), QStringList({"time line stopped", "ending A", "time line goes on", "Button off"}));
}

TEST_F(PagePlayingTest, MidiStartsAndStops) {
    // Used for the state before the message and for the one expected after it. As numbers they are
    // also the count of scenes that play.
    enum { Off, On };
    struct {
        int kind, value;
        bool autoRelease, onOff;
        // With value 0 a note is let go, which stops the scene only with autoRelease. A pressed
        // note switches on and off in turn if onOff is set, and otherwise only starts. A
        // controller goes by its value against the lower limit of 64: 63 stops, 64 starts.
        int fromOff, fromOn;
    } cases[] = {{CMidiTrigger::Note, 0, false, true, Off, On},
                 {CMidiTrigger::Note, 0, true, true, Off, Off},
                 {CMidiTrigger::Note, 9, false, true, On, Off},
                 {CMidiTrigger::Note, 9, false, false, On, On},
                 {CMidiTrigger::Note, 9, true, true, On, On},
                 {CMidiTrigger::Controller, 63, false, true, Off, Off},
                 {CMidiTrigger::Controller, 64, false, true, On, On},
                 {CMidiTrigger::Controller, 127, false, true, On, On},
                 {CMidiTrigger::ProgramChange, -1, false, true, On, Off}};
    CScene &scene = AddScene("A", 0, 1);
    CTriggerSet &set = scene.triggers[CScene::StartTrigger];
    // These limits matter for the controller here; a note with the value 9 starts the scene all
    // the same.
    set.midiIn.low = 64;
    set.midiIn.high = 127;
    for (const auto &c : cases) {
        set.midiIn.autoRelease = c.autoRelease;
        set.onOff = c.onOff;
        set.midiIn.kind = c.kind;
        for (int playing : {Off, On}) {
            // New for each run, so that a controller value from one case can't affect how the next
            // is read.
            CFaderMemory faders;
            const auto message = [&](int value) {
                return c.kind == CMidiTrigger::Controller ? faders.Controller(0, 68, value)
                                                          : MidiEvent(c.kind, 0, 68, value);
            };
            if (playing) {
                desk.Start(scene);
                GetPlayChange(set, message(100), true);  // it was this trigger that started it
            }
            // The trigger only says what may happen; ToggleScene then decides by whether the scene
            // is on.
            const PlayChange change = GetPlayChange(set, message(c.value), playing);
            page.ToggleScene(scene, change.mayStart, change.mayStop);
            desk.Tick();
            EXPECT_EQ(Playing().size(), playing ? c.fromOn : c.fromOff) << c.kind << " " << c.value;
            page.ReleaseScenes();
            desk.Tick();
        }
    }
}
