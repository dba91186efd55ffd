/*
 * Moves a scene through its steps by time, by position and by beat, and checks which step is
 * current and how far into it the scene is. Steps that share an effect form a run, which repeats
 * for the effect's loop length, and the lengths of the scene count that whole time. Tests start
 * the scene first and then let time pass in small amounts. The last tests unroll the same repeats
 * into a plain list for stand-alone devices and format durations as text.
 */
#include "tarvik/model/scenes/scene_playback.h"

#include <gtest/gtest.h>

#include "tarvik/effects/effect.h"
#include "tarvik/model/scenes/scene_texts.h"
#include "tarvik/model/scenes/stand_alone_steps.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

struct Effect : CEffect {
    explicit Effect(int length) : CEffect(EffectType::Rgb) { loopLength = length; }
};

struct ScenePlaybackTest : testing::Test {
    ShowBuilder desk;
    CScene &scene = desk.AddScene();

    /// Steps that one effect made, with no fade.
    void AddRun(int steps, int wait, int length) {
        CEffect *effect = scene.effects.Append(std::make_unique<Effect>(length));
        for (int i = 0; i < steps; ++i) {
            desk.AddStep(scene, 0, wait).effect = effect;
        }
        // The effect was attached after AddStep, so the lengths have to be computed again to count
        // its repeats.
        scene.ComputeDuration();
    }
    /// Lets time pass as a page does.
    void Pass(int ms) {
        // The time within the step follows from the scene's time, so it is updated first; another
        // step is looked for only once the current one is over.
        scene.currentTime += ms;
        scene.UpdateStepTime();
        if (scene.timeInStep >= scene.currentStep->Duration()) {
            scene.SeekToTime();
        }
    }
};

}  // namespace

TEST_F(ScenePlaybackTest, LengthsLeaveOutTheFirstFadeOfTheFirstPass) {
    EXPECT_FALSE(scene.HasContent());
    EXPECT_FALSE(scene.Start(-1, -1, {}));
    desk.AddStep(scene, 200, 1000);
    desk.AddStep(scene, 300, 500);
    // All fades and waits add up to 2000, and the first pass saves the opening fade of 200. Three
    // loops after a fade-in of 500 therefore end at 500 + 1800 + 2 * 2000 = 6300. Endless play has
    // no end time, shown as -1.
    EXPECT_EQ(scene.firstPassLength, 1800);
    EXPECT_EQ(scene.loopLength, 2000);
    EXPECT_EQ(scene.PlayEndTime(), -1);
    scene.loops = 3;
    scene.fadeIn = 500;
    EXPECT_EQ(scene.PlayEndTime(), 6300);
    EXPECT_EQ(scene.TotalPlayTime(), QTime(0, 0, 6, 300));
    EXPECT_EQ(scene.TotalLength(), 5800);
    // 32767 loops of 600000 ms are about 19.7 billion ms, more than a 32-bit int holds; the end
    // time must stay large instead of wrapping round.
    scene.loops = 32767;
    scene.loopLength = 600000;
    EXPECT_GT(scene.PlayEndTime(), 1000000000);
}

TEST_F(ScenePlaybackTest, RepeatedStepsCountAsLongAsTheirEffectPlays) {
    for (int steps : {1, 2, 5}) {
        scene.ClearSteps();
        // One step of 400 ms or five of them fill the same 5000 ms, so with the plain step each
        // round gives 6000.
        AddRun(steps, 400, 5000);
        desk.AddStep(scene, 0, 1000);
        EXPECT_EQ(scene.firstPassLength, 6000) << steps;
        EXPECT_EQ(scene.loopLength, 6000) << steps;
    }
}

TEST_F(ScenePlaybackTest, StartsAtAnyStepAndTime) {
    desk.AddStep(scene, 200, 1000);
    desk.AddStep(scene, 300, 500);
    // A position inside the step is taken as it is: 10 in step 1 gives 1200 + 10. Zero, a negative
    // position or one at or past the step's end starts right behind the fade, so 800 in step 1
    // gives 1200 + 300. An unknown step starts the scene at step 0.
    struct {
        int step, position;
        int index, time, inStep, start, end;
    } cases[] = {
        {-1, -1, 0, 200, 200, 0, 1200},   {7, 100, 0, 200, 200, 0, 1200},     {0, 0, 0, 200, 200, 0, 1200},
        {0, 500, 0, 500, 500, 0, 1200},   {0, 1200, 0, 200, 200, 0, 1200},    {1, 0, 1, 1500, 300, 1200, 2000},
        {1, 10, 1, 1210, 10, 1200, 2000}, {1, 799, 1, 1999, 799, 1200, 2000}, {1, 800, 1, 1500, 300, 1200, 2000}};
    for (const auto &c : cases) {
        ASSERT_TRUE(scene.Start(c.step, c.position, {}));
        EXPECT_EQ(scene.currentStep, scene.steps.At(c.index));
        EXPECT_EQ(scene.currentTime, c.time) << c.step << " " << c.position;
        EXPECT_EQ(scene.timeInStep, c.inStep) << c.step << " " << c.position;
        EXPECT_EQ(scene.stepStart, c.start);
        EXPECT_EQ(scene.stepEnd, c.end);
    }
    scene.SetPosition(0);
    scene.anchorTime = 0;
    // SetPosition wraps at the loop length, 2500 - 2000 = 500, while SeekToTime below leaves a
    // time past the end alone.
    scene.SetPosition(2500);
    EXPECT_EQ(scene.currentTime, 500);
    EXPECT_EQ(scene.displayTime, 480);
    scene.SetPosition(1300);
    EXPECT_EQ(scene.stepIndex, 1);
    EXPECT_EQ(scene.timeInStep, 100);
    scene.currentTime = 99999;
    scene.SeekToTime();
    EXPECT_EQ(scene.stepIndex, 1) << "the last step stays until the pass ends";
}

TEST_F(ScenePlaybackTest, AnEffectRepeatsItsStepsForItsWholeLength) {
    AddRun(3, 100, 1000);
    desk.AddStep(scene, 0, 5000);
    ASSERT_TRUE(scene.Start(-1, -1, {}));
    QVector<int> shown;
    for (int time = 0; time < 1200; time += 10) {
        if (shown.isEmpty() || shown.last() != scene.stepIndex) {
            shown.append(scene.stepIndex);
        }
        Pass(10);
    }
    // Three rounds of 300 ms leave 100 ms of the effect's 1000, just enough for step 0 once more.
    EXPECT_EQ(shown, QVector<int>({0, 1, 2, 0, 1, 2, 0, 1, 2, 0, 3}));
    // The next pass begins with the whole run again.
    scene.Rewind();
    Pass(110);
    EXPECT_EQ(scene.stepIndex, 1);
}

TEST_F(ScenePlaybackTest, AnEffectWithoutStepTimesDoesNotHang) {
    // Steps of no length never use up the effect's 1000 ms, so repeating them needs a bound of its
    // own, both in playback and in the stand-alone list.
    AddRun(2, 0, 1000);
    ASSERT_TRUE(scene.Start(-1, -1, {}));
    Pass(500);
    Pass(300);
    EXPECT_LT(scene.stepIndex, 2);
    EXPECT_LE(CStandAloneSteps(scene).Count(), 1000);
}

TEST_F(ScenePlaybackTest, StepsThatLeaveTheirEffectPlayOnce) {
    CFixture &lamp = desk.AddFixture(GenericProfile::Dimmer, 0, 0);
    AddRun(2, 100, 5000);
    EXPECT_EQ(scene.loopLength, 5000);
    // The lamp is the effect's only fixture. Once it leaves, the two steps no longer repeat and
    // count 2 * 100 ms.
    scene.effects.At(0)->fixtures = {{&lamp, true}};
    scene.UpdateStepFixtures({&lamp}, true);
    EXPECT_EQ(scene.loopLength, 200);
}

TEST_F(ScenePlaybackTest, AnEffectPlaysOnWhileItsSceneIsEdited) {
    for (int i = 0; i < 5; ++i) {
        desk.AddStep(scene, 0, 10);
    }
    AddRun(3, 100, 1000);
    ASSERT_TRUE(scene.Start(5, 0, {}));
    Pass(150);
    Pass(100);
    scene.ClearStepSelection();
    for (int i = 0; i < 5; ++i) {
        scene.SelectVisibleStep(i);
    }
    // Deleting the five plain steps moves the run from indices 5 to 7 down to 0 to 2 while it
    // plays; index and current step must go on naming the same step.
    scene.DeleteSelectedSteps();
    scene.SelectVisibleStep(0);
    for (int i = 0; i < 20; ++i) {
        Pass(50);
        EXPECT_EQ(scene.currentStep, scene.steps.At(scene.stepIndex));
    }
}

TEST_F(ScenePlaybackTest, BeatsMoveTheSteps) {
    desk.AddStep(scene, 300, 100);
    desk.AddStep(scene, 200, 100);
    ASSERT_TRUE(scene.Start(-1, -1, {}));
    scene.beatMode = BeatMode::FadeOnBeat;
    // Start puts the scene behind the first fade, where it waits for a beat. A beat opens the next
    // step at 0 and time runs for its fade of 200; beats before that fade is over are refused.
    EXPECT_FALSE(scene.IsTimeRunning());
    EXPECT_TRUE(scene.NextStepAfterFade());
    EXPECT_EQ(scene.stepIndex, 1);
    EXPECT_EQ(scene.timeInStep, 0);
    EXPECT_TRUE(scene.IsTimeRunning());
    EXPECT_FALSE(scene.NextStepAfterFade());
    Pass(199);
    EXPECT_FALSE(scene.NextStepAfterFade());
    Pass(1);
    EXPECT_FALSE(scene.IsTimeRunning());
    EXPECT_TRUE(scene.NextStepAfterFade());
    EXPECT_EQ(scene.stepIndex, 0);

    scene.beatMode = BeatMode::NextStep;
    scene.NextStepOnBeat();
    EXPECT_EQ(scene.stepIndex, 1);
    // In this mode a beat skips the fade and lands at its end.
    EXPECT_EQ(scene.timeInStep, 200);
    EXPECT_FALSE(scene.IsTimeRunning());
}

TEST_F(ScenePlaybackTest, StandAloneDevicesGetRepeatedStepsOneByOne) {
    const auto places = [this] {
        CStandAloneSteps steps(scene);
        QVector<int> all;
        for (int i = 0; i < steps.Count(); ++i) {
            all.append(scene.steps.IndexOf(steps.Next()));
        }
        return all;
    };
    EXPECT_EQ(places(), QVector<int>());
    desk.AddStep(scene, 0, 1000);
    AddRun(2, 400, 1000);
    // The effect's 1000 ms hold 400 + 400 + 200, so step 1 comes twice, the second time cut short.
    EXPECT_EQ(places(), QVector<int>({0, 1, 2, 1}));
    AddRun(4, 400, 800);
    desk.AddStep(scene, 0, 1000);
    EXPECT_EQ(places(), QVector<int>({0, 1, 2, 1, 3, 4, 7})) << "what the effect doesn't reach isn't played";
}

TEST_F(ScenePlaybackTest, StandAloneDevicesPlayAnEffectAsLongAsTheDesk) {
    AddRun(3, 0, 400);
    for (int i = 0; i < scene.steps.Count(); ++i) {
        scene.steps.At(i)->fade = 120;
    }
    scene.ComputeDuration();
    CStandAloneSteps steps(scene);
    int played = 0;
    for (int i = 0; i < steps.Count(); ++i) {
        played += steps.Next()->Duration();
        // ExcessMs belongs to the step that Next has just returned, so it is read after it. Four
        // steps of 120 ms make 480, 80 more than the effect's 400.
        played -= steps.ExcessMs();
    }
    EXPECT_EQ(played, scene.loopLength);
}

TEST(SceneTexts, Durations) {
    EXPECT_EQ(FormatDuration(0, false), "00:00:000");
    EXPECT_EQ(FormatDuration(59999, true), "00m 59s 999");
    EXPECT_EQ(FormatDuration(3723004, true), "01h 02m 03s 004");
    EXPECT_EQ(FormatDuration(3723004, false), "01:02:03:004");
    // From a day on the milliseconds are dropped to make room for the days.
    EXPECT_EQ(FormatDuration(93784005, true), "01d 02h 03m 04s");
    EXPECT_EQ(FormatDuration(93784005, false), "01:02:03:04");
    // The hour is left out: 1 minute, 2 seconds and 3 ms are 62003.
    EXPECT_EQ(EditorTime(QTime(5, 1, 2, 3)), 62003);
}
