/*
 * Checks where a level goes that is set by hand: to the live layer, to the selected steps of the
 * open scene, to the open effect scene or to the current mask. The fixture has an RGB head at
 * address 20 of universe 0, whose channels are thus 20 to 22. EditScene and EditEffectScene open a
 * target; a test then sets or releases levels through `edit` and compares the layers, the target
 * and the edits that the desk was told of. Taking those edits empties the list, so later checks
 * only see new ones.
 */
#include "tarvik/document/editing/edit_levels.h"

#include <gtest/gtest.h>

#include "tarvik/document/editing/undo_kinds.h"
#include "tarvik/document/show.h"
#include "tarvik/document/steps/step_edits.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

struct EditTest : testing::Test {
    // A released channel and one that is held at 0 both give 0; where the difference counts, the
    // tests look at the marks.
    quint8 Live(int address) {
        return layers.liveMarks[0][size_t(address)] ? layers.liveLevels[0][size_t(address)] : 0;
    }
    quint8 Edited(int address) {
        return layers.sceneEditMarks[0][size_t(address)] ? layers.sceneEditLevels[0][size_t(address)] : 0;
    }
    const CProfileChannel &Channel(int index) { return *rgb.profile->GetChannel(index); }
    /// A scene with one selected step, open in the editor.
    CScene &EditScene() {
        CScene &scene = desk.AddScene();
        CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{rgb, {1, 2, 3}}});
        // A scene takes levels only through its selected steps, so opening it in the editor alone
        // wouldn't be enough.
        scene.currentStep = &step;
        scene.selectedSteps = {&step};
        desk.show.Content().editScene = &scene;
        return scene;
    }
    CEffectScene &EditEffectScene() {
        CEffectScene &scene = *desk.show.Content().effectScenes.Append(std::make_unique<CEffectScene>("Effect"));
        desk.show.Content().editScene = &scene;
        return scene;
    }

    ShowBuilder desk;
    CFixture &rgb = desk.AddFixture(GenericProfile::Rgb, 0, 20);
    CLevelLayers &layers = desk.show.layers;
    CEditLevels &edit = desk.show.edit;
};

}  // namespace

TEST_F(EditTest, WithoutASceneALevelIsLive) {
    edit.SetChannelLevel(1, 10, 200);
    EXPECT_EQ(layers.liveLevels[1][10], 200);
    EXPECT_EQ(layers.liveMarks[1][10], 1);
    EXPECT_TRUE(desk.desk.state.levelsChanged);
    EXPECT_TRUE(desk.desk.state.showChanges.HasUnsaved());
    EXPECT_EQ(desk.Output(1, 10), 200);  // the universe is in use now
    // A live level isn't reported as an edit, unlike one that goes into a step.
    EXPECT_TRUE(desk.desk.Take().isEmpty());
    edit.ReleaseChannel(1, 10);
    EXPECT_EQ(layers.liveMarks[1][10], 0);
    // None of these places exists, and the test only asks that the calls get through without
    // touching memory outside the layers.
    for (const auto &[universe, address] : {std::pair(-1, 0), {4, 0}, {0, 512}, {0, -1}}) {
        edit.SetChannelLevel(universe, address, 200);
    }
}

TEST_F(EditTest, TheShowRemembersLiveLevelsAndSoTheirReleaseIsAChange) {
    // Each way to release has to count as a change by itself, so they run one by one on the same
    // channel.
    const std::function<void()> releases[] = {
        [this] { edit.ReleaseChannel(0, 20); },
        [this] { edit.ReleaseFixtureChannel(rgb, 0); },
        [this] { layers.ClearLiveLevels(); },
        [this] { desk.show.live.SetPhoneLiveLevel(0, 20, 0, false); },
        [this] { desk.show.live.SetRgbRun(0, 20, 1, {}, false); },
    };
    CChangeCount &changes = desk.desk.state.showChanges;
    for (const auto &release : releases) {
        edit.SetLiveLevel(0, 20, 200);
        EXPECT_TRUE(changes.HasUnsaved());
        changes.SetSaved();
        edit.SetLiveLevel(0, 20, 200);
        EXPECT_FALSE(changes.HasUnsaved()) << "a remote control repeats its levels";
        release();
        EXPECT_EQ(Live(20), 0);
        EXPECT_TRUE(changes.HasUnsaved());
        // Otherwise the first check of the next round would pass on the change that this release
        // left behind.
        changes.SetSaved();
    }
}

TEST_F(EditTest, ASceneThatIsNotPlayingTakesTheLevelIntoItsSelectedSteps) {
    CScene &scene = EditScene();
    edit.SetFixtureChannelLevel(rgb, Channel(1), 77, 0);
    EXPECT_EQ(Edited(21), 77);
    EXPECT_EQ(Live(21), 0);
    EXPECT_EQ(scene.steps.At(0)->FindWriter(&rgb)->Level(1), 77);
    edit.SetFixtureChannelLevel(rgb, Channel(1), 78, 0);
    edit.SetChannelLevel(2, 5, 60);  // a channel without a fixture
    const auto edited = [](int universe, int address) {
        return QStringLiteral("edited %1 DMX Level").arg(UndoKind::OfChannel(UndoKind::Level, universe, address));
    };
    EXPECT_EQ(desk.desk.Take(), QStringList({edited(0, 21), edited(0, 21), edited(2, 5)}));
    // The patch has a record even for a channel without a fixture, which lets a step hold its
    // level as channel 0 of that record.
    const CFixture *record = desk.show.patch.GetChannelFixture(2, 5);
    ASSERT_TRUE(scene.steps.At(0)->FindWriter(record));
    EXPECT_EQ(scene.steps.At(0)->FindWriter(record)->Level(0), 60);

    // With an entry on the page the scene no longer records: the edit layer still shows 99, but
    // the step keeps 78 and no edit is reported.
    desk.Page().AddEntry(scene);
    EXPECT_FALSE(edit.CanRecordIntoScene());
    edit.SetFixtureChannelLevel(rgb, Channel(1), 99, 0);
    EXPECT_EQ(Edited(21), 99);
    EXPECT_EQ(scene.steps.At(0)->FindWriter(&rgb)->Level(1), 78);
    EXPECT_TRUE(desk.desk.Take().isEmpty());
}

TEST_F(EditTest, AnEffectSceneKeepsLevelsByProfileAndByAddress) {
    CEffectScene &scene = EditEffectScene();
    // Kept under the profile and not under an address, so on loading it goes to the selected
    // fixture with that profile. The plain channel below is kept by its address.
    edit.SetFixtureChannelLevel(rgb, Channel(2), 40, 0);
    edit.SetChannelLevel(2, 5, 60);
    EXPECT_TRUE(scene.HasProfileChannel(*rgb.profile, 2));
    ASSERT_EQ(scene.dmxLevels.size(), 1u);
    EXPECT_EQ(scene.dmxLevels[0].level, 60);

    // Emptied so that the levels checked next can only come from the scene, and the fixture is
    // selected to receive the profile's level.
    layers.ClearSceneEditLevels();
    desk.Select({&rgb});
    edit.LoadEffectSceneLevels();
    EXPECT_EQ(Edited(22), 40);
    EXPECT_EQ(layers.sceneEditLevels[2][5], 60);

    // A channel that the effect drives can't be released from it.
    layers.effectMarks[0][22] = 1;
    edit.ReleaseFixtureChannel(rgb, 2);
    EXPECT_EQ(Edited(22), 40);
    layers.effectMarks[0][22] = 0;
    edit.ReleaseFixtureChannel(rgb, 2);
    EXPECT_EQ(Edited(22), 0);
    EXPECT_FALSE(scene.HasProfileChannel(*rgb.profile, 2));
}

TEST_F(EditTest, ChannelsThatAnEffectDrivesIgnoreTheirSliders) {
    desk.show.effectMarks.drivesColor = true;
    edit.SetFixtureChannelLevel(rgb, Channel(0), 50, 0);
    EXPECT_EQ(Live(20), 0);

    // Unless the channel has a list of presets: one alone only names its range.
    CProfileChannel &green = *rgb.profile->GetChannel(1);
    // Each round adds a preset: with one the slider is still ignored and 0 stays, with two the 60
    // goes through.
    for (const int expected : {0, 60}) {
        green.presets.Append(std::make_unique<CProfilePreset>());
        edit.SetFixtureChannelLevel(rgb, green, 60, 0);
        EXPECT_EQ(Live(21), expected);
    }
    desk.show.effectMarks.drivesColor = false;
    edit.SetFixtureChannelLevel(rgb, Channel(0), 50, 0);
    EXPECT_EQ(Live(20), 50);
}

TEST_F(EditTest, WhatWindowsSendBackDuringAnEditIsIgnored) {
    struct EchoingDesk : CDesk {
        void ViewsOutdated(Views) override {
            // Answers each notice with a level of its own, as a slider that follows the show
            // might. The limit ends the recursion if the edit should let the echoes through.
            if (++echoes < 10) {
                show->edit.SetChannelLevel(0, 0, 1);
            }
        }
        CShow *show = nullptr;
        int echoes = 0;
    } echoing;
    echoing.show = &desk.show;
    const CPublished published(desk.show, desk.options, echoing);
    edit.SetChannelLevel(0, 0, 200);
    // An echo that got through would have left 1 here.
    EXPECT_EQ(Live(0), 200);
    EXPECT_GT(echoing.echoes, 0);
    // If it stayed set after the edit, later levels would be taken for echoes as well.
    EXPECT_FALSE(desk.show.editBusy);
}

TEST_F(EditTest, AnEditOfTheSelectionReachesEveryPlaceThatTakesIt) {
    CFixture &other = desk.AddFixture(GenericProfile::Rgb, 0, 40);
    desk.Select({&rgb, &other});
    // Describes one edit for all places: Apply chooses between the functions by what is open, and
    // calls them for the fixtures listed here.
    SelectionEdit red;
    red.fixtures = desk.show.selection.Fixtures();
    red.toLayer = [this](CFixture &fixture, EditLayer layer) { fixture.SetChannelValue(Channel(0), 90, layer); };
    red.toEffectScene = [this](CEffectScene &scene, CFixture &fixture) {
        scene.SetFixtureLevel(fixture, Channel(0), 90);
    };
    red.toStep = [this](CStepRenderer &step, CScene &) { step.SetChannelOnSelected(Channel(0), 90); };
    red.undoKind = 4;
    red.undoName = "Red";

    edit.Apply(red);
    EXPECT_EQ(Live(20), 90);
    EXPECT_EQ(Live(40), 90);
    CScene &scene = EditScene();
    edit.Apply(red);
    EXPECT_EQ(Edited(40), 90);
    EXPECT_EQ(scene.steps.At(0)->FindWriter(&rgb)->Level(0), 90);
    // One entry for the whole selection, though two fixtures have changed, and none from the live
    // edit before.
    EXPECT_EQ(desk.desk.Take(), QStringList("edited 4 Red"));
    CEffectScene &effectScene = EditEffectScene();
    edit.Apply(red);
    EXPECT_TRUE(effectScene.HasProfileChannel(*rgb.profile, 0));
    EXPECT_TRUE(desk.desk.Take().isEmpty());

    desk.desk.state.pagesMode = PagesMode::Masks;
    desk.show.masks.AddMask("Dark");
    desk.show.Content().currentMask = desk.show.Content().masks.At(0);
    // The effect scene is still open, so this shows that in the masks mode the edit goes to the
    // mask alone.
    effectScene.levelsModified = false;
    edit.Apply(red);
    EXPECT_EQ(desk.show.Content().currentMask->channels.size(), 2u);
    EXPECT_FALSE(effectScene.levelsModified);
}

TEST_F(EditTest, DefaultLevelsOpenColoursAndCentreHeads) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 100);
    desk.Select({&rgb, &head});
    desk.show.defaults.ApplyDefaultLevels();
    EXPECT_EQ(Live(20), 255);
    EXPECT_EQ(Live(22), 255);
    const PanTiltPair &pair = head.profile->tables.pairs.front();
    EXPECT_EQ(Live(100 + pair.pans[0].channel->index), 127);
    // The fine channel is centred, too: 127 * 256 + 127 is 32639, about half of 65535.
    EXPECT_EQ(Live(100 + pair.pans[0].fine->index), 127);
    EXPECT_EQ(Live(100 + pair.tilts[0].channel->index), 127);
}

TEST_F(EditTest, DefaultPresetsOfAFixtureNeedAsManyLevelsAsChannels) {
    // Two levels for three channels: the whole set is passed over, even the two that would fit.
    rgb.defaultPresetValues = {10, 20};
    rgb.defaultPresetStates = {true, true};
    desk.show.defaults.ApplyDefaultPresets(rgb);
    EXPECT_EQ(Live(20), 0);
    rgb.defaultPresetValues = {10, 20, 30};
    rgb.defaultPresetStates = {true, false, true};
    desk.show.defaults.ApplyDefaultPresets(rgb);
    EXPECT_EQ(Live(20), 10);
    // Its state is false, so the channel isn't even marked, and its 20 is not used.
    EXPECT_EQ(layers.liveMarks[0][21], 0);
    EXPECT_EQ(Live(22), 30);
}

TEST_F(EditTest, PresetControlsShowWhetherTheSceneRecords) {
    EXPECT_EQ(edit.GetEditState(), EditState::Live);
    CScene &scene = EditScene();
    EXPECT_EQ(edit.GetEditState(), EditState::Recording);
    desk.Page().AddEntry(scene);
    EXPECT_EQ(edit.GetEditState(), EditState::Refused);
    desk.desk.state.pagesMode = PagesMode::Masks;
    // The masks mode outweighs the scene that refuses, even with no mask selected.
    EXPECT_EQ(edit.GetEditState(), EditState::Recording);
}

TEST_F(EditTest, AMaskHoldsEachChannelOnce) {
    desk.desk.state.pagesMode = PagesMode::Masks;
    edit.SetChannelLevel(1, 5, 40);  // no mask is selected
    CMasks &masks = desk.show.masks;
    ShowContent &content = desk.show.Content();
    masks.AddMask("Dark");
    masks.AddMask("Bright");
    Mask *mask = content.currentMask = content.masks.At(1);
    edit.SetChannelLevel(1, 5, 40);
    edit.SetChannelLevel(1, 5, 60);
    edit.SetChannelLevel(1, 6, 70);
    // The second level for address 5 replaced the first, so three calls leave two entries.
    ASSERT_EQ(mask->channels.size(), 2u);
    EXPECT_EQ(mask->channels[0].level, 60);
    EXPECT_EQ(layers.maskLevels[1][5], 60);

    // Two fixtures that change places don't undo each other's move.
    desk.show.patch.RepatchScenes({{1, 5, 1, 6, 1}, {1, 6, 1, 5, 1}});
    EXPECT_EQ(mask->channels[0].address, 6);
    EXPECT_EQ(mask->channels[1].address, 5);
    edit.ReleaseChannel(1, 6);
    EXPECT_EQ(mask->channels.size(), 1u);
    EXPECT_EQ(layers.maskMarks[1][6], 0);

    CScene &scene = desk.AddScene();
    scene.AddMask(mask);
    // There is no mask 7, so nothing may happen.
    masks.RemoveMask(7);
    // Removes the current mask, which has to vanish from the content and from the scene that uses
    // it. `mask` must not be used afterwards.
    masks.RemoveMask(1);
    EXPECT_EQ(content.masks.Count(), 1);
    EXPECT_EQ(content.currentMask, nullptr);
    EXPECT_TRUE(scene.masks.isEmpty());
}

TEST_F(EditTest, CopiedStepsLeaveTheMasksOfTheirSceneBehind) {
    CFixture &masked = desk.AddFixture(GenericProfile::Rgb, 0, 30);
    Mask &mask = *desk.show.Content().masks.Append(std::make_unique<Mask>());
    mask.channels = {{0, 20, 200}, {0, 31, 200}, {0, 32, 0}};
    EditScene().AddMask(&mask);
    CopySelectedSteps(*desk.show.Content().editScene);
    CScene &other = desk.AddScene();
    desk.AddStep(other, 0, 1000, {{masked, {50, 0, 0}}});
    // The copy lands behind step 0, so it is step 1 below.
    PasteCopiedSteps(other, 0);
    Layer light(4);
    // A level that no step holds, so what rendering changes can be told from what it leaves.
    light[0].fill(77);
    other.steps.At(0)->Render(light, false);
    EXPECT_EQ(light[0][31], 77) << "a step that was copied elsewhere doesn't darken it";
    EXPECT_EQ(light[0][32], 0) << "but keeps dark what was dark";
    other.steps.At(1)->Render(light, false);
    // The 1 is the first level of the step that EditScene made; the mask's 200 for this address
    // plays no part.
    EXPECT_EQ(light[0][20], 1) << "the step lights it, too";
}
