/*
 * Feeds levels into a UniverseBank and lets CDmxRecorder compare them pass by pass, without a
 * thread or a real clock. What changed comes out as RecordedStep entries with a time and a hold,
 * which AddRecordedSteps then turns into the fades and waits of a scene's steps. MakeRecordPlan is
 * checked apart from that: it derives the ranges to record from the input settings.
 */
#include <gtest/gtest.h>

#include "tarvik/engine/recorded_steps.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/steps/step_renderer.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

struct Recording : testing::Test {
    // Universe 2 is watched from address 10 to 20 only, so a test can change a level there that
    // must not count.
    Recording() { plan.ranges = {{0, 0, 511}, {2, 10, 20}}; }

    // Reads the whole universe first and changes one address, so that levels set earlier stay as
    // they are.
    void SetLevel(int universe, int address, quint8 level) {
        Levels levels{};
        input.Get(universe, levels.data());
        levels[size_t(address)] = level;
        input.Set(universe, levels.data());
    }
    /// Passes of 25 ms, as the thread runs them.
    void Pass(int count) {
        for (int i = 0; i < count; ++i) {
            recorder.Pass(25);
        }
    }
    // Writes a step as universe:time+hold, with "~" if it fades in. "2:40+200~" is universe 2, 40
    // ms and a hold of 200 ms.
    QString Take() {
        QStringList texts;
        for (const RecordedStep &step : recorder.TakeSteps()) {
            texts.append(QStringLiteral("%1:%2+%3").arg(step.universe).arg(step.timeMs).arg(step.holdMs) +
                         (step.fadesIn ? "~" : ""));
        }
        return texts.join(' ');
    }

    UniverseBank input{4};
    CDmxRecorder recorder{input};
    RecordPlan plan;
};

}  // namespace

TEST_F(Recording, StepsTakeTheTimeThatPassedBetweenChanges) {
    plan.resolutionMs = 100;
    recorder.Start(plan);
    Pass(8);  // compared after 100 and 200 ms
    SetLevel(0, 3, 255);
    Pass(4);
    SetLevel(2, 15, 7);
    SetLevel(2, 100, 7);  // outside its range
    Pass(4);
    recorder.Stop();
    // Both ranges give a first step before anything has changed. After that a universe gives a
    // step only for its own change, so universe 0 is missing from the last comparison.
    EXPECT_EQ(Take(), "0:40+0 2:40+200~ 0:80+0 2:120+0");
}

TEST_F(Recording, FromTheFirstChangeOnItHasTheUniversesThatStandStillToo) {
    plan.waitForChange = true;
    recorder.Start(plan);
    Pass(40);
    EXPECT_EQ(Take(), "");
    SetLevel(0, 3, 255);
    // One changed level in universe 0 ends the wait for both ranges; universe 2 gets its first
    // step although it stands still.
    Pass(1);
    recorder.Stop();
    EXPECT_EQ(Take(), "0:40+0 2:40+0~");
}

TEST_F(Recording, UniversesThatChangeTogetherShareTheTime) {
    plan.waitForChange = true;
    recorder.Start(plan);
    Pass(40);
    SetLevel(0, 0, 1);
    Pass(1);
    for (int i = 2; i < 6; ++i) {
        SetLevel(0, 0, quint8(i));
        SetLevel(2, 10, quint8(i));
        Pass(8);
    }
    recorder.Stop();
    int total = 0;
    for (const RecordedStep &step : recorder.TakeSteps()) {
        total += step.timeMs + step.holdMs;
    }
    // Four rounds of 8 passes last 800 ms. Counted once for each universe they would come to 1600,
    // far outside the tolerance of 240.
    EXPECT_NEAR(total, 4 * 8 * 25, 4 * 40 + 2 * 40);  // the first steps are there for each universe
}

TEST_F(Recording, EndsByItself) {
    plan.stopAfterMs = 1000;
    recorder.Start(plan);
    // 39 passes are 975 ms, just below the limit; the next two reach 1025.
    Pass(39);
    EXPECT_TRUE(recorder.IsRecording());
    Pass(2);
    EXPECT_FALSE(recorder.IsRecording());

    plan.stopAfterMs = 0;
    plan.stopAfterSteps = 3;
    recorder.Start(plan);
    SetLevel(0, 0, 9);
    Pass(2);
    EXPECT_FALSE(recorder.IsRecording());
}

TEST(RecordedSteps, ShowTheFixturesThatTheInputDrove) {
    ShowBuilder desk;
    desk.AddFixture(GenericProfile::Rgb, 1, 10);
    CScene &scene = desk.AddScene("Recorded");
    RecordedStep step;
    step.universe = 1;
    step.timeMs = 80;
    step.holdMs = 400;
    // The fixture covers addresses 10 to 12, so this level is one of its channels and the step
    // gets a writer for it.
    step.levels[11] = 200;
    AddRecordedSteps(scene, {step}, true);
    AddRecordedSteps(scene, {step}, false);
    step.fadesIn = true;
    AddRecordedSteps(scene, {step}, false);

    ASSERT_EQ(scene.steps.Count(), 3);
    EXPECT_EQ(scene.steps.At(0)->fade, 80);
    EXPECT_EQ(scene.steps.At(0)->wait, 400);
    EXPECT_EQ(scene.steps.At(1)->fade, 0);
    // Without fades the time isn't lost but added to the wait: 80 + 400 = 480. A step that fades
    // in by itself keeps its 80 ms of fade even so.
    EXPECT_EQ(scene.steps.At(1)->wait, 480);
    EXPECT_EQ(scene.steps.At(2)->fade, 80);
    EXPECT_EQ(scene.steps.At(2)->wait, 400);
    ASSERT_EQ(scene.steps.At(0)->Writers().size(), 1u);
}

TEST(RecordPlans, FollowTheSettings) {
    ShowBuilder desk;
    COptionsStore &options = desk.options;
    auto record = std::make_shared<CDeviceRecord>(kUsbDevice);
    record->ports[0].mode = kPortOutput;
    record->ports[0].universe = 0;
    record->ports[1].mode = kPortInput;
    record->ports[1].universe = 2;
    options.recordedChannels[2] = {100, 900};

    // The same interface is passed twice and must still give one range. The output port gives
    // none, and the end 900 is cut to 511.
    RecordPlan plan = MakeRecordPlan(options, {record, record}, 4);
    ASSERT_EQ(plan.ranges.size(), 1u);
    EXPECT_EQ(plan.ranges[0].universe, 2);
    EXPECT_EQ(plan.ranges[0].first, 100);
    EXPECT_EQ(plan.ranges[0].last, 511);

    options.artNetIn.enabled = true;
    options.artNetIn.portCount = 3;
    // With Art-Net input on, the interface's universe 2 is no longer in the plan. Of these three
    // ports -1 has no universe and 9 lies beyond the four there are, which leaves 3.
    options.artNetIn.portUniverse = {3, -1, 9};
    plan = MakeRecordPlan(options, {record}, 4);
    ASSERT_EQ(plan.ranges.size(), 1u);
    EXPECT_EQ(plan.ranges[0].universe, 3);
}
