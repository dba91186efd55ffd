/*
 * Checks what a saved show keeps of its effects and of the steps made from them. Each test builds
 * a small show on the desk, writes it to a temporary file, loads that file into the same desk and
 * compares the result. Loading replaces the content, so the tests fetch scenes, fixtures and
 * effects again afterwards instead of using the pointers they had before. Two three-channel
 * fixtures in universe 1, at addresses 0 and 10, and a curve effect over both serve as the common
 * material.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "common/profiles/channel_types.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

struct EffectsInShowFiles : testing::Test {
    EffectsInShowFiles() {
        profile = &desk.AddProfile({ChannelType::Dimmer, ChannelType::Zoom, ChannelType::Focus});
        for (int i = 0; i < 2; ++i) {
            fixtures.append(&desk.AddFixture(*profile, 1, 10 * i));
        }
    }

    /// Drives the dimmers of the fixtures.
    std::unique_ptr<CEffect> MakeWave() const {
        auto wave = std::make_unique<CCurveEffect>(1000);
        wave->channels.clear();
        CCurveEffect::Channel dimmer;
        dimmer.channelType = ChannelType::Dimmer;
        dimmer.active = true;
        wave->channels.push_back(dimmer);
        for (CFixture *fixture : fixtures) {
            wave->fixtures.push_back({fixture, true});
            // The second fixture takes part, but its cell is switched off, which lets later checks
            // tell the two cells apart.
            wave->cells.push_back({fixture, 0, fixture != fixtures[1]});
        }
        return wave;
    }

    // The ASSERT macros return from the function they stand in, so this has to be a void function.
    // Wait() comes before loading because the file must be complete by then.
    void SaveAndOpen() {
        desk.show.saver.Save(path, {}, {});
        ASSERT_TRUE(desk.show.saver.Wait().ok);
        ASSERT_TRUE(desk.show.LoadFromFile(path).ok);
    }

    QTemporaryDir folder;
    // Is made from folder, so folder has to be declared before it.
    const QString path = folder.filePath("effects.ol3");
    ShowBuilder desk;
    CFixtureProfileData *profile;
    QVector<CFixture *> fixtures;
};

}  // namespace

TEST_F(EffectsInShowFiles, StepsOfAnEffectAreStoredAsTheEffectAndMadeAgain) {
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 100, {{*fixtures[0], {1, 2, 3}}});
    // Index 1 puts the steps of the effect behind the one made by hand.
    desk.show.effectSteps.ComputeEffect(MakeWave(), scene, 1);
    const int steps = scene.steps.Count();
    ASSERT_GT(steps, 2);
    for (int i = 1; i < steps; ++i) {
        // Level 2 is the focus, which the wave does not drive. The 99 acts as an edit by hand that
        // has to outlive the making of the steps on loading.
        scene.steps.At(i)->FindWriter(fixtures[1])->SetLevel(2, 99);
    }
    desk.AddStep(scene, 0, 100, {{*fixtures[0], {4, 5, 6}}});
    // What is edited now belongs to the show that closes.
    desk.show.layers.sceneEditLevels[1][1] = 44;
    // Channel 1 of universe 1 is the zoom of the first fixture. If the marked 44 got into the
    // loaded steps, the check of Level(1) against 0 below would fail.
    desk.show.layers.sceneEditMarks[1][1] = 1;
    SaveAndOpen();

    CTarvikFile file;
    ASSERT_TRUE(file.Load(path));
    // The two steps made by hand are stored one by one, while those of the effect share a single
    // element.
    EXPECT_EQ(file.GetXml(0).count("<VNStep "), 2);
    EXPECT_EQ(file.GetXml(0).count("<VNStep>"), 1);
    const CScene &read = *desk.show.Content().pages.At(0)->scenes.At(0);
    ASSERT_EQ(read.steps.Count(), steps + 1);
    EXPECT_EQ(read.effects.Count(), 1);
    for (int i = 1; i < steps; ++i) {
        const CStepRenderer &step = *read.steps.At(i);
        ASSERT_EQ(step.effect, read.effects.At(0));
        ASSERT_EQ(step.Writers().size(), 2u);
        EXPECT_EQ(step.Writers()[1].Level(2), 99);
        EXPECT_EQ(step.Writers()[0].Level(1), 0);
    }
    EXPECT_FALSE(read.steps.At(steps)->effect);
    EXPECT_EQ(read.steps.At(steps)->Writers()[0].Level(2), 6);
    // The second fixture starts at address 10, so its focus is channel 12, which was set to 99.
    // Channel 11, its zoom, was never set.
    EXPECT_TRUE(read.active.Test(1, 12));
    EXPECT_FALSE(read.active.Test(1, 1 + 10));
}

TEST_F(EffectsInShowFiles, TheOtherFixturesOfASceneStayInTheStepsOfItsEffect) {
    CFixture &other = desk.AddFixture(*profile, 2, 0);
    CFixture &single = *desk.show.patch.GetChannelFixture(3, 500);
    CScene &scene = desk.AddScene();
    desk.show.effectSteps.ComputeEffect(MakeWave(), scene, 0);
    // Neither fixture belongs to the wave: one is patched, the other stands for a single channel.
    // Together with the two of the wave, each step has four writers.
    for (const auto &step : scene.steps) {
        step->AddWriter(other).SetLevel(1, 120);
        step->AddWriter(single).SetLevel(0, 130);
    }
    SaveAndOpen();

    const ShowContent &content = desk.show.Content();
    const CScene &read = *content.pages.At(0)->scenes.At(0);
    ASSERT_GT(read.steps.Count(), 2);
    for (const auto &step : read.steps) {
        ASSERT_EQ(step->Writers().size(), 4u);
        EXPECT_EQ(step->FindWriter(content.fixtures.At(2))->Level(1), 120);
        EXPECT_EQ(step->FindWriter(desk.show.patch.GetChannelFixture(3, 500))->Level(0), 130);
    }
}

TEST_F(EffectsInShowFiles, EffectScenesRememberOnWhatTheyPlay) {
    ShowContent &content = desk.show.Content();
    CEffectScene &wave = *content.effectScenes.Append(std::make_unique<CEffectScene>("Wave"));
    wave.effects.Append(MakeWave());
    auto instance = std::make_unique<CEffectScene>(wave, CScene::Steps);
    instance->source = &wave;
    for (CFixture *fixture : fixtures) {
        instance->boundFixtures.insert(fixture, {true});
    }
    desk.Page().AddEntry(*content.runningEffectScenes.Append(std::move(instance)));
    // Emptying the original leaves the running copy as the one that still knows the fixtures, so
    // the selection found after loading must come from that copy.
    wave.effects.At(0)->ClearFixtures();
    SaveAndOpen();

    const std::vector<SavedPlay> &saved = desk.show.Content().restartScenes;
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_EQ(saved[0].page, nullptr);
    EXPECT_EQ(saved[0].scene, desk.show.Content().effectScenes.At(0));
    ASSERT_TRUE(saved[0].selection);
    ASSERT_EQ(saved[0].selection->cells.size(), 2u);
    EXPECT_EQ(saved[0].selection->cells[0].fixture, desk.show.Content().fixtures.At(0));
    EXPECT_EQ(saved[0].selection->cells[0].head, 0);
    EXPECT_TRUE(saved[0].selection->cells[0].enabled);
    EXPECT_FALSE(saved[0].selection->cells[1].enabled);
}

TEST_F(EffectsInShowFiles, TheSliderOfAPresetEffectKeepsItsOwnTriggers) {
    ShowContent &content = desk.show.Content();
    CEffectScene &slider = *content.effectScenes.Append(std::make_unique<CEffectScene>("Slider"));
    slider.effects.Append(std::make_unique<CPresetEffect>());
    slider.triggers[CScene::StartTrigger].SetShortCut("F2");
    // A key other than that of the start trigger shows whether the two sets get mixed up on the
    // way through the file.
    slider.levelTriggers.SetShortCut("F3");
    slider.levelTriggers.value = 40;
    SaveAndOpen();
    const CEffectScene &read = *desk.show.Content().effectScenes.At(0);
    ASSERT_TRUE(read.IsPresetEffect());
    EXPECT_EQ(read.triggers[CScene::StartTrigger].shortCut, "F2");
    EXPECT_EQ(read.levelTriggers.shortCut, "F3");
    EXPECT_EQ(read.levelTriggers.value, 40);
}
