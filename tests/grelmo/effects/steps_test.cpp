/*
 * Plays, edits, saves and reloads an effect made of steps, each with a fade, a wait, DMX levels
 * and a picture. Add builds steps whose picture is a grey of the same value as their level, so Run
 * can check that light and picture fade together. Attach puts a preset on three moving heads into
 * the runtime, and Insert turns it into a group of steps. Time passes only through Play and
 * Advance, so the expected levels are exact.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "common/profiles/channel_types.h"
#include "grelmo/effects/steps/effect_runtime.h"
#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/effects/steps/step_history.h"
#include "grelmo/project/file/stored_text.h"
#include "tests/grelmo/support/effects.h"

namespace {

class Steps : public testing::Test, public CEffectProject {
protected:
    /// With that level on channel 5, and as that grey.
    CEffectStep &Add(int fade, int wait, quint8 level) {
        CEffectStep &step = *effect.NewStep(effect.GetRowCount() - 1, nullptr);
        step.fade = fade;
        step.wait = wait;
        step.SetLevel(0, 5, level);
        step.DrawShape({0, 0, 2, 2}, QColor(level, level, level), {}, {2, 2});
        return step;
    }

    int Level() const { return project.universes.GetLevel(0, 5); }

    /// The levels after so many ticks of 100 ms.
    std::vector<int> Run(int ticks) {
        std::vector<int> levels;
        for (int i = 0; i < ticks; ++i) {
            if (effect.IsTimeDriven()) {
                effect.Play(100);
            }
            levels.push_back(Level());
            EXPECT_NEAR(qRed(effect.image.pixel(3, 0)), Level(), 2);
        }
        return levels;
    }

    /// On three moving heads: pan with its fine channel, tilt, dimmer and a colour.
    template <class Preset>
    Preset &Attach() {
        using namespace ChannelType;
        const std::shared_ptr<CProfile> head = MakeProfile({{Pan}, {Pan}, {Tilt}, {Dimmer}, {Red}, {Green}, {Blue}});
        head->GetChannel(0)->msb = head->GetChannel(1)->lsb = true;
        head->GetChannel(0)->pairIndex = 1;
        head->GetChannel(1)->pairIndex = 0;
        head->ResolveLinks();
        // Each cell is a head of 7 channels. The selection leaves out the head at 0 and takes
        // those at 7, 14 and 21, so in the tests below 7 is the first chosen pan, 8 its fine byte,
        // 9 its tilt and 10 its dimmer.
        AddMatrix({4, 1}, 0, head);
        auto preset = std::make_unique<Preset>();
        preset->selection = AddSelection({{1, 0, 3, 1}});
        preset->fixtures = FixturesInSelection(preset->selection, project.Layout());
        runtime.SetEffect(std::move(preset), project.Layout());
        // The runtime owns the preset, so this reference holds until another effect is set.
        return static_cast<Preset &>(*runtime.Effect());
    }

    void Insert(int index) {
        runtime.Generate();
        effect.InsertPresetSteps(runtime, index);
    }

    int LevelOf(int step, int channel) const {
        quint8 level = 0;
        // -1 tells a channel that the step leaves alone from one that it holds at 0.
        return effect.Steps().At(step)->GetLevel(0, channel, level) ? level : -1;
    }

    CStepEffect effect;
    CEffectRuntime runtime;
};

}  // namespace

TEST_F(Steps, UndoTakesBackOneDeedAndRedoGivesItBack) {
    const QVector<PresetFixture> lamps = {{0, 5}, {0, 9}};
    // The order matters, as each deed starts from what the one before left: adding and pasting
    // refill the effect after the removal, so there is a step 1 for the time and fade deeds.
    const std::pair<const char *, std::function<void()>> deeds[] = {
        {"paint all",
         [&] {
             effect.PaintSelectedSteps({0, 0, 1, 2}, QColor(Qt::red), {}, {2, 2});
         }},
        {"drag a fader",
         [&] {
             for (const int level : {50, 60, 70}) {
                 effect.SetSelectedLevel(lamps, 1, quint8(level));
             }
         }},
        {"remove", [&] { effect.RemoveSelectedSteps(); }},
        {"add", [&] { effect.NewStep(0, nullptr); }},
        {"paste", [&] { effect.PasteSteps(2, effect.CopySelectedSteps()); }},
        {"time", [&] { effect.Steps().At(1)->wait = 77; }},
        {"fade", [&] { effect.Steps().At(1)->fade = 78; }},
        {"curve", [&] { Insert(1); }}};
    Attach<CCurveEffect>();
    for (const quint8 level : {40, 80, 120}) {
        Add(100, 100, level);
    }
    const auto document = [this] { return StoredText([this](CProjectXml &file) { effect.Save(file); }); };
    CStepHistory history(effect);
    std::vector<QByteArray> states{document()};
    for (const auto &[name, deed] : deeds) {
        SCOPED_TRACE(name);
        effect.ClearSelection();
        for (int row = 0; row < effect.GetRowCount(); ++row) {
            effect.SelectRow(row);
        }
        // Recorded once before the deed, however many changes follow: the three levels of the
        // dragged fader go back with one undo.
        history.Record();
        deed();
        states.push_back(document());
        EXPECT_NE(states.back(), states[states.size() - 2]);
        EXPECT_TRUE(history.Undo());
        EXPECT_EQ(document(), states[states.size() - 2]);
        EXPECT_TRUE(history.Redo());
        EXPECT_EQ(document(), states.back());
    }
    // Drops the state the effect is in, then expects one undo to reach the state below it. With
    // the first state gone, the history must be empty too.
    while (states.pop_back(), !states.empty()) {
        EXPECT_TRUE(history.Undo());
        EXPECT_EQ(document(), states.back());
    }
    EXPECT_FALSE(history.Undo());
}

TEST_F(Steps, FadeHoldAndLoopAtTheSizeOfTheirArea) {
    Add(200, 200, 40);
    Add(400, 100, 200);
    Add(40, 60, 0);
    // The first pass leaves out the fade of the first step, as nothing comes before it: 1000 - 200
    // = 800.
    EXPECT_EQ(effect.FirstPassDuration(), 800);
    EXPECT_EQ(effect.CycleDuration(), 1000);
    effect.InitSize(4, 1);
    // Tick n shows the time n * 100. The fade to 200 runs from 200 to 600 ms, so 300 ms gives 40 +
    // 160 / 4 = 80. At 800 ms the second pass begins with the fade of the first step from 0 to 40,
    // which is half done at 900 ms: 20.
    EXPECT_EQ(Run(11), (std::vector{40, 40, 80, 120, 160, 200, 200, 0, 20, 40, 40}));
    EXPECT_EQ(effect.DisplayTime(), 280);

    // The clock goes from 1100 to 6550 ms. Less the first pass of 800 that is 5750, or 750 into a
    // cycle, and the second step covers 400 to 900.
    EXPECT_TRUE(effect.Advance(5450));
    EXPECT_EQ(effect.GetStepIndex(effect.CurrentStep()), 1) << "however long a tick is, the clock is right";
    effect.SetPosition(1, 0);
    effect.Play(0);
    EXPECT_EQ(Level(), 200);
    effect.Stop();
    EXPECT_EQ(Level(), 0);
}

TEST_F(Steps, AChainMovesAsEvenlyAsOneLongFadeAtEverySpeed) {
    constexpr int kSteps = 10, kStepMs = 110;
    Add(0, 0, 0);
    for (int i = 1; i <= kSteps; ++i) {
        Add(kStepMs, 0, quint8(20 * i));
    }
    for (const auto &[speed, msInTick] : {std::pair{0, 1.25}, {50, 25.0}, {75, 205.0}, {100, 385.0}}) {
        effect.speed = speed;
        effect.InitSize(4, 1);
        for (int tick = 1; tick < 300; ++tick) {
            effect.Play(25);
            // The half millisecond makes the exact end of a cycle count as its end and not as its
            // start: at speed 50, tick 44 gives 1100 ms and so level 200, not 0.
            const double time = std::fmod(msInTick * tick - 0.5, kSteps * kStepMs) + 0.5;
            ASSERT_NEAR(Level(), 200 * time / (kSteps * kStepMs), 1.5) << speed << " " << tick;
        }
    }
}

TEST_F(Steps, BeatsJumpOrStartFades) {
    Add(0, 1000, 40);
    Add(400, 1000, 200);
    // The second beat comes 200 ms into the fade of 400 ms from 40 to 200. Beat ignores the fade
    // and jumps each time. FadeOnBeat breaks off at 120 and goes on to the first step, which has
    // no fade. FullFadeOnBeat lets the fade run to its end, so 160 and 200 still follow.
    const struct {
        BeatMode mode;
        std::vector<int> afterOneBeat, afterAnother;
    } cases[] = {
        {BeatMode::Beat, {200, 200}, {40, 40, 40}},
        {BeatMode::FadeOnBeat, {80, 120}, {40, 40, 40}},
        {BeatMode::FullFadeOnBeat, {80, 120}, {160, 200, 200}},
    };
    for (const auto &test : cases) {
        effect.beatMode = test.mode;
        effect.InitSize(4, 1);
        project.universes.ClearDmxLevels();  // as fading static levels do
        // 3000 ms are longer than both waits, yet without a beat the first step stays.
        EXPECT_EQ(Run(30).back(), 40);
        effect.Step();
        EXPECT_EQ(Run(2), test.afterOneBeat);
        effect.Step();
        EXPECT_EQ(Run(3), test.afterAnother);
    }
}

TEST_F(Steps, FadeWhatTheStepBeforeDidNotHaveAndLeaveNothingBehind) {
    Add(0, 100, 200);
    CEffectStep &blank = *effect.NewStep(0, nullptr);
    blank.fade = 400;
    blank.SetLevel(0, 3, 127);
    blank.SetLevel(0, 4, 100);
    project.universes.SetLevel(0, 3, 127);
    effect.InitSize(4, 1);
    // The first tick ends the wait of the first step, so the fade is at its start. Channel 3
    // already shows its target and must not dip, channel 4 rises by 100 / 4 in each tick, and the
    // picture fades to nothing although the new step has none.
    for (int tick = 0; tick < 4; ++tick) {
        effect.Play(100);
        EXPECT_EQ(project.universes.GetLevel(0, 3), 127);
        EXPECT_EQ(project.universes.GetLevel(0, 4), 25 * tick);
        EXPECT_NEAR(qRed(effect.image.pixel(3, 0)), 200 - 50 * tick, 2);
    }
    effect.Stop();
    EXPECT_EQ(Level(), 0);
}

TEST_F(Steps, ACurveBecomesStepsOnTheGrid) {
    CCurveEffect &curve = Attach<CCurveEffect>();
    ASSERT_EQ(curve.entries.size(), 2) << "pan and tilt";
    EXPECT_TRUE(curve.entries[0].fine);
    curve.withColors = curve.withDimmers = true;
    runtime.UpdateFixtures(project.Layout());
    ASSERT_EQ(curve.entries.size(), 6);
    EXPECT_EQ(curve.entries[0].channelType, ChannelType::Red);

    curve.length = 2000;
    CurveEntry &dimmer = curve.entries[5];
    dimmer.amplitude = 0;
    dimmer.offset = 102;
    dimmer.spread = 40;
    dimmer.active = curve.entries[3].active = true;
    Insert(0);
    EXPECT_EQ(effect.Steps().Count(), 50);
    EXPECT_EQ(effect.CycleDuration(), 2000);
    // The spread of 40 is shared out around the offset of 102, from 20 below to 20 above. Channel
    // 3 belongs to the head outside the selection.
    EXPECT_EQ((std::vector{LevelOf(9, 3), LevelOf(9, 10), LevelOf(9, 17), LevelOf(9, 24)}),
              (std::vector{-1, 82, 102, 122}));
    // The entries are sorted as colours, then movement, then dimmer, so entry 3 is pan; its 16-bit
    // sample is split into a high and a low byte.
    EXPECT_EQ(LevelOf(9, 7) * 256 + LevelOf(9, 8), curve.entries[3].samples[39]);
    EXPECT_EQ(LevelOf(9, 9), -1);
}

TEST_F(Steps, CurvesAreOfferedForTheFirstMatrixThatIsNotAllPixels) {
    AddMatrix({2, 1}, 0);
    AddMatrix({2, 1}, 100, MakeProfile({{ChannelType::Pan}, {ChannelType::Tilt}}));
    auto curve = std::make_unique<CCurveEffect>();
    curve->fixtures = {{{0, 0}}, {{0, 100}}};
    runtime.SetEffect(std::move(curve), project.Layout());
    EXPECT_EQ(runtime.Curve()->entries.size(), 2);
}

TEST_F(Steps, ASlowMovementUsesBothBytes) {
    CPanTiltEffect &movement = Attach<CPanTiltEffect>();
    movement.length = 16'000;
    Insert(0);
    effect.InitSize(4, 1);
    const auto pan = [this] { return project.universes.GetLevel(0, 7) << 8 | project.universes.GetLevel(0, 8); };
    effect.Play(0);
    for (int tick = 1; tick < 20; ++tick) {
        effect.Play(100);
        // Half a round of 8 s takes pan from 49151 to 16383, which is 409.6 in each 100 ms. With
        // the high byte alone it would move in jumps of 256 and miss the tolerance of 3.
        EXPECT_NEAR(pan(), 49151 - 409.6 * tick, 3);
    }
}

TEST_F(Steps, AMovementGoesAllTheWayRoundFromHeadToHead) {
    CPanTiltEffect &movement = Attach<CPanTiltEffect>();
    movement.start = 4;
    movement.backwards = true;
    movement.phi = 25;
    movement.length = 200;  // five steps for sixteen points
    Insert(0);
    ASSERT_EQ(effect.Steps().Count(), 5);
    std::vector<int> pans;
    for (int step = 0; step < 5; ++step) {
        pans.push_back(LevelOf(step, 7));
    }
    // A step goes 16 / 5 = 3.2 points on, cut to 0, 3, 6, 9 and 12. Counted back from point 4
    // these are the points 4, 1, 14, 11 and 8. Pan falls by 16 a point from 191 at point 0 to 63
    // at point 8 and rises again after it.
    EXPECT_EQ(pans, (std::vector{127, 175, 159, 111, 63}));
    // A phi of 25 puts the next head a quarter of a round, or 4 points, away: pan 63 and tilt 127
    // where the first has 127 and 191.
    EXPECT_EQ((std::vector{LevelOf(0, 8), LevelOf(0, 9), LevelOf(0, 14), LevelOf(0, 16)}),
              (std::vector{255, 191, 63, 127}));
}

TEST_F(Steps, GroupsAreCutAndPastedAsRowsWithEffectsOfTheirOwn) {
    Attach<CPanTiltEffect>();
    Add(0, 1, 1);
    Add(0, 2, 2);
    Insert(1);
    EXPECT_EQ(effect.GetRowCount(), 3);
    effect.InitSize(4, 1);
    effect.SelectRow(2);
    effect.SelectRow(1);
    effect.SetSelectedLevel({{0, 298}, {0, 298}}, 2, 9);
    effect.PaintSelectedSteps({0, 0, 2, 2}, Qt::white, {}, {2, 2});
    // Row 1 is the group with the steps 1 to 16, row 2 is step 17. Step 0 was not selected and
    // holds the new channel at 0, so the light goes out there.
    EXPECT_EQ((std::vector{LevelOf(0, 300), LevelOf(16, 300), LevelOf(17, 300)}), (std::vector{0, 9, 9}));

    const CStepList clipboard = effect.CopySelectedSteps();
    effect.RemoveSelectedSteps();
    effect.Play(25);
    EXPECT_EQ(effect.Steps().Count(), 1);
    effect.PasteSteps(0, clipboard);
    effect.PasteSteps(1, clipboard);
    ASSERT_EQ(effect.GetRowCount(), 5);
    EXPECT_EQ(effect.GetRowIndex(2), 17) << "two groups side by side stay two";
    EXPECT_EQ(effect.GetRowStep(3)->wait, 2);
    EXPECT_EQ(effect.NewStep(1, effect.GetRowStep(1))->Levels().size(), 0);

    const auto reopened = Loaded<CStepEffect>(Saved(effect));
    EXPECT_EQ(reopened->Steps().Count(), effect.Steps().Count());
    for (int i = 0; i < effect.Steps().Count(); ++i) {
        quint8 level = 0;
        EXPECT_EQ(reopened->Steps().At(i)->GetLevel(0, 300, level) ? level : -1, LevelOf(i, 300)) << i;
        EXPECT_EQ(reopened->Steps().At(i)->image, effect.Steps().At(i)->image) << i;
    }
    EXPECT_EQ(Saved(*reopened), Saved(effect));
}

TEST_F(Steps, WhatIsDamagedInAFileIsLeftOut) {
    const QByteArray bomb = qCompress(QByteArray(70'000'000, 'B')).toHex();
    // Of the levels only the first is kept, with 258 cut to its low byte 2. The others lack a
    // field, name a universe above 254, a channel above 511 or a negative universe. The picture
    // would unpack to 70 million bytes and stays null, and the two steps with these nested effects
    // are dropped.
    const auto loaded = Loaded<CStepEffect>(R"(<VNEffect Type="11"><VNESteps>
        <VNEStep VNEImage=")" + bomb + R"(" VNELevels="0|1|258;0|2;255|0|1;0|512|1;-1|0|1"/>
        <VNEStep><VNEffect Type="5"/></VNEStep><VNEStep><VNEffect Type="3"/></VNEStep></VNESteps></VNEffect>)");
    ASSERT_EQ(loaded->Steps().Count(), 1);
    const CEffectStep &step = *loaded->Steps().At(0);
    EXPECT_TRUE(step.image.isNull());
    ASSERT_EQ(step.Levels().size(), 1);
    EXPECT_EQ(step.Levels()[0].level, 2);
}
