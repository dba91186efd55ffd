/*
 * Edits a scene's steps and checks that its levels, active channels, selection and effects stay
 * consistent. Raw indices count each stored step, while visible indices count a run of steps from
 * one effect as one; selecting and adding work on visible ones. The active channels sum up what
 * steps and masks hold, so each edit of either has to bring them up to date. Further tests copy
 * scenes and turn the list of scenes to release into text and back.
 */
#include "tarvik/model/scenes/scene.h"

#include <gtest/gtest.h>

#include "tarvik/effects/effect.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

// The unnamed namespace keeps this type apart from the Effect in scene_playback_test.cpp; two
// different classes of one name in a program would otherwise break the one definition rule.
struct Effect : CEffect {
    Effect() : CEffect(EffectType::Rgb) {}
};

struct SceneTest : testing::Test {
    ShowBuilder desk;
    CScene &scene = desk.AddScene();

    // Joins the levels in the order of the writers, so comparing the result also checks that
    // order.
    std::vector<int> LevelsOf(const CStepRenderer &step) {
        std::vector<int> levels;
        for (const CFixtureLevelWriter &writer : step.Writers()) {
            levels.insert(levels.end(), writer.Levels(), writer.Levels() + writer.Count());
        }
        return levels;
    }
    void AddRun(int steps) {
        // The scene owns the effect; the steps only point to it, and that shared pointer is what
        // makes them a run.
        CEffect *effect = scene.effects.Append(std::make_unique<Effect>());
        for (int i = 0; i < steps; ++i) {
            desk.AddStep(scene, 0, 100).effect = effect;
        }
    }
};

}  // namespace

TEST_F(SceneTest, StepsOfOneEffectAreSeenAsOne) {
    EXPECT_EQ(scene.GetRawIndex(0), -1);
    EXPECT_EQ(scene.GetVisibleStepCount(), 0);
    desk.AddStep(scene, 0, 1);
    AddRun(3);
    AddRun(2);
    desk.AddStep(scene, 0, 1);
    // The runs take raw indices 1 to 3 and 4 to 5, so visible steps 1 and 2 begin at 1 and 4.
    // Indices past the end give -1.
    const int raw[] = {0, 1, 4, 6, -1, -1};
    for (int i = 0; i < 6; ++i) {
        EXPECT_EQ(scene.GetRawIndex(i), raw[i]);
    }
    EXPECT_EQ(scene.GetRawIndex(-1), -1);
    EXPECT_EQ(scene.GetVisibleStepCount(), 4);
    const int visible[] = {0, 1, 1, 1, 2, 2, 3};
    for (int i = 0; i < 7; ++i) {
        EXPECT_EQ(scene.GetVisibleIndex(scene.steps.At(i)), visible[i]);
    }
    EXPECT_EQ(scene.GetVisibleIndex(nullptr), -1);

    scene.AddStep(1, false, scene.steps.At(0));
    EXPECT_EQ(scene.steps.IndexOf(scene.currentStep), 4) << "behind the whole run";
    scene.ClearStepSelection();
    scene.SelectVisibleStep(1);
    // The new step is visible step 2 now, so 1 and 3 are the two runs with 3 + 2 steps. An effect
    // goes with its last step, and a deleted step must not remain the current one.
    scene.SelectVisibleStep(3);
    EXPECT_EQ(scene.selectedSteps.size(), 5);
    scene.DeleteSelectedSteps();
    EXPECT_EQ(scene.steps.Count(), 3);
    EXPECT_EQ(scene.effects.Count(), 0);
    EXPECT_EQ(scene.currentStep, nullptr);
}

TEST_F(SceneTest, NewStepsHoldTheSameFixturesAsTheOthers) {
    CFixture &first = desk.AddFixture(GenericProfile::Dimmer, 0, 0);
    CFixture &second = desk.AddFixture(GenericProfile::Dimmer, 0, 1);
    desk.AddStep(scene, 0, 100, {{first, {10}}});
    desk.show.layers.sceneEditLevels[0][1] = 20;
    desk.show.layers.sceneEditMarks[0][1] = 1;
    // The new step takes the second lamp from the edit layer. Each step then gets the fixture it
    // lacked at level 0, so that all steps hold the same ones.
    scene.AddStep(0, false, nullptr);
    EXPECT_EQ(LevelsOf(*scene.steps.At(0)), std::vector<int>({10, 0}));
    EXPECT_EQ(scene.steps.At(1)->FindWriter(&first)->Level(0), 0);
    EXPECT_EQ(scene.steps.At(1)->FindWriter(&second)->Level(0), 20);
    EXPECT_TRUE(scene.active.Test(0, 1));
}

TEST_F(SceneTest, WithoutStepsItHoldsNothingButItsMasks) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    const Mask mask{"", {{0, 1, 200}}};
    scene.AddMask(&mask);
    desk.AddStep(scene, 0, 100, {{par, {1, 2, 3}}});
    scene.SelectVisibleStep(0);
    scene.DeleteSelectedSteps();
    // Channel 0 was held by the step alone and is let go; channel 1 stays active because the mask
    // holds it too.
    EXPECT_FALSE(scene.active.Test(0, 0));
    EXPECT_TRUE(scene.active.Test(0, 1));
}

TEST_F(SceneTest, FixturesThatLeaveThePatchStayAsChannels) {
    CFixture &before = desk.AddFixture(GenericProfile::Dimmer, 0, 0);
    CFixture &leaving = desk.AddFixture(GenericProfile::Rgb, 1, 10);
    CStepRenderer &step = desk.AddStep(scene, 0, 100, {{leaving, {1, 2, 3}}, {before, {9}}});
    scene.UpdateStepFixtures({&leaving}, true);
    // The three colours become one record each, in the place of the fixture, which makes four
    // writers with the dimmer. The third record stands for address 10 + 2.
    ASSERT_EQ(step.Writers().size(), 4u);
    EXPECT_EQ(LevelsOf(step), std::vector<int>({1, 2, 3, 9}));
    EXPECT_TRUE(step.Writers()[2].Fixture().IsChannelRecord());
    EXPECT_EQ(step.Writers()[2].Fixture().Address(), 12);

    // Adopting joins the records into the fixture again, but puts it behind the others.
    scene.AdoptChannelRecords({&leaving});
    EXPECT_EQ(LevelsOf(step), std::vector<int>({9, 1, 2, 3}));
    EXPECT_FALSE(scene.UsesNoFixtureOf({&leaving}));
    scene.ReleaseChannel(1, 11);
    // Releasing sets the level to 0 and clears the channel, but recomputing looks at the whole
    // colour: 1 and 3 still give light, so the 0 between them is active as well.
    EXPECT_EQ(LevelsOf(step), std::vector<int>({9, 1, 0, 3}));
    EXPECT_FALSE(scene.active.Test(1, 11));
    scene.RecomputeChannelActive(1, 11);
    EXPECT_TRUE(scene.active.Test(1, 11)) << "the rest of its colour has light";
    scene.ReleaseChannel(0, 0);
    // Set by hand to be out of date: the dimmer is at 0 now, and recomputing has to clear it.
    scene.active.Set(0, 0);
    scene.RecomputeChannelActive(0, 0);
    EXPECT_FALSE(scene.active.Test(0, 0));
}

TEST_F(SceneTest, OffsetRepeatsTheSourceAndReadsItBeforeItIsOverwritten) {
    std::vector<CFixture *> lamps = desk.AddFixtures(GenericProfile::Dimmer, 20);
    struct {
        ChannelRange source, target;
        // Three levels fill six targets by starting over, so channel 13 gets the level of channel
        // 0 again. In the second case the ranges overlap: copying in place would put 1 on all
        // three channels. Source channels that are not targets lose their writers and are no
        // longer active.
        std::vector<std::pair<int, int>> levels;
    } cases[] = {{{0, 0, 0, 2}, {0, 10, 0, 15}, {{10, 1}, {11, 2}, {12, 3}, {13, 1}, {14, 2}, {15, 3}}},
                 {{0, 0, 0, 2}, {0, 1, 0, 3}, {{1, 1}, {2, 2}, {3, 3}}}};
    for (const auto &c : cases) {
        scene.ClearSteps();
        CStepRenderer &step = desk.AddStep(scene, 0, 100, {{*lamps[0], {1}}, {*lamps[1], {2}}, {*lamps[2], {3}}});
        scene.OffsetScene({c.source}, {c.target});
        EXPECT_EQ(step.Writers().size(), c.levels.size());
        for (int i = 0; i < 20; ++i) {
            const auto level =
                std::find_if(c.levels.begin(), c.levels.end(), [i](auto pair) { return pair.first == i; });
            EXPECT_EQ(scene.active.Test(0, i), level != c.levels.end());
            if (level == c.levels.end()) {
                continue;
            }
            EXPECT_EQ(step.FindWriter(lamps[size_t(i)])->Level(0), level->second) << i;
        }
    }
}

TEST_F(SceneTest, OffsetLeavesAloneWhatTheSourceLeavesAlone) {
    const auto lamps = desk.AddFixtures(GenericProfile::Dimmer, 4);
    // The second lamp is held at 0 and isn't active, so its target must not become active either.
    desk.AddStep(scene, 0, 100, {{*lamps[0], {1}}, {*lamps[1], {0}}});
    scene.OffsetScene({{0, 0, 0, 1}}, {{0, 2, 0, 3}});
    EXPECT_TRUE(scene.active.Test(0, 2));
    EXPECT_FALSE(scene.active.Test(0, 3));
}

TEST_F(SceneTest, CopiesTakeWhatIsAskedFor) {
    CFixture &lamp = desk.AddFixture(GenericProfile::Dimmer, 0, 3);
    desk.AddStep(scene, 100, 200, {{lamp, {50}}});
    scene.fadeIn = 7;
    scene.speed = 80;
    scene.memory = true;
    scene.button.column = 4;
    scene.triggers[CScene::SpeedTrigger].SetShortCut("F3");
    // Without flags the copy gets the fade and the active channels, but neither speed, triggers
    // nor steps. The button's place and the memory flag aren't copied even with both flags below.
    const CScene plain(scene, 0);
    EXPECT_EQ(plain.fadeIn, 7);
    EXPECT_EQ(plain.speed, 50);
    EXPECT_FALSE(plain.HasLiveTriggers());
    EXPECT_EQ(plain.steps.Count(), 0);
    EXPECT_TRUE(plain.active.Test(0, 3));
    const CScene full(scene, CScene::PlaySettings | CScene::Steps);
    EXPECT_EQ(full.speed, 80);
    EXPECT_TRUE(full.HasLiveTriggers());
    EXPECT_EQ(full.button.column, -1);
    EXPECT_FALSE(full.memory);
    ASSERT_EQ(full.steps.Count(), 1);
    // A copied step has to point to its new scene, or it would go on working with the source
    // scene.
    EXPECT_EQ(full.steps.At(0)->scene, &full);
    EXPECT_EQ(full.steps.At(0)->FindWriter(&lamp)->Level(0), 50);
}

TEST_F(SceneTest, ReleaseListsNameScenesOfThePage) {
    CScene &second = desk.AddScene("Second"), &third = desk.AddScene("Third");
    struct {
        const char *text;
        QVector<CScene *> scenes;
    } cases[] = {{"2|-1|x", {&third}}, {"0||2|1", {&third, &second}}, {"", {}}, {"3|99999999999", {}}, {"0", {}}};
    // Entries are indices on the page, where this scene is 0. Its own index, blanks, words,
    // indices off the page and numbers too large for an int are skipped, and the order of the rest
    // is kept. If no scene remains, the release mode falls back to Nothing.
    for (const auto &c : cases) {
        scene.release = Release::List;
        scene.releaseScenes.clear();
        scene.releaseListText = c.text;
        scene.ResolveReleaseList(desk.Page());
        EXPECT_EQ(scene.releaseScenes, c.scenes) << c.text;
        EXPECT_EQ(scene.release, c.scenes.isEmpty() ? Release::Nothing : Release::List);
    }
    scene.releaseScenes = {&third, &second};
    EXPECT_EQ(scene.ReleaseListText(desk.Page()), "2|1");
}
