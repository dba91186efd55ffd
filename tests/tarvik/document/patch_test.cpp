/*
 * Changes the patch and the groups, and checks that whatever refers to fixtures or addresses keeps
 * up. Groups, selections, layouts and lists for devices hold pointers to fixtures, while masks,
 * faders, triggers and live levels hold addresses, so both kinds need correcting. Deleting a
 * fixture turns its levels in scenes into single channels, and moving another to its place must
 * not let those levels act on the newcomer. After changes to fixtures the tests call UpdatePatch
 * where derived data is needed, and PrepareStandAloneLists before looking at device lists. The
 * last tests cover merged single channels after loading and undo across a new profile.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "tarvik/document/patching/apply_patch.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/document/steps/step_edits.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/document/effect_fixtures.h"

namespace {

struct PatchTest : testing::Test {
    ShowBuilder desk;
    CShow &show = desk.show;
    ShowContent &content = show.Content();
    // The group that holds the fixtures of the whole show. It has index 0, so its layouts are
    // those at index 0 as well.
    CGroup &general = *content.allFixturesGroup;

    static int X(const CFixture &fixture, int group) { return fixture.GetGroupLayout(group).position.x(); }
};

}  // namespace

TEST_F(PatchTest, AGroupHoldsTheSelectionAndWholeMatrices) {
    const auto cells = desk.AddFixtures(GenericProfile::Rgb, 4);
    CMatrix &matrix = AddMatrix(desk, cells, 2);
    CFixture &par = desk.AddFixture(GenericProfile::Rgbw, 1, 0);
    CFixture &other = desk.AddFixture(GenericProfile::Rgbw, 1, 10);
    par.SetGroupLayout(0, {QPoint(5, 6), 2, 1});
    // Two of the four cells are selected, but their matrix is selected as a whole. The group
    // therefore gets all four cells, while its selection keeps the three fixtures chosen here.
    desk.Select({&par, cells[1], cells[2]});
    general.selectedMatrices = {&matrix};
    CGroup &group = show.groups.CreateGroup("Front");
    EXPECT_EQ(content.currentGroup, &group);
    EXPECT_EQ(group.fixtures, (QVector<CFixture *>{cells[0], cells[1], cells[2], cells[3], &par})) << "as in the file";
    EXPECT_EQ(group.matrices, QVector<CMatrix *>{&matrix});
    EXPECT_EQ(group.selectedFixtures.size(), 3);
    // The layout in the new group starts as a copy of the one in the current group, with position
    // and scale.
    EXPECT_EQ(X(par, 1), 5);
    EXPECT_EQ(par.GetGroupLayout(1).scale, 2);
    // Not part of the group, yet it has a layout for it. The layouts are found by the index of the
    // group, so the list must have a place for each group.
    EXPECT_EQ(other.groupLayouts.size(), 2u);
    EXPECT_EQ(matrix.groupLayouts.size(), 2u);

    // New fixtures join the current group, and lie in all.
    FixtureSetup setup;
    setup.universe = 2;
    setup.id = 50;
    setup.profile = par.profile;
    setup.invertPan = true;
    CFixture &added = show.patch.AddFixture(setup, {QPoint(9, 9), 1, 0});
    EXPECT_TRUE(group.fixtures.contains(&added));
    EXPECT_EQ(added.groupLayouts.size(), 2u);
    // AddFixture enters an inverted fixture in this list, which the output works through.
    EXPECT_EQ(content.invertedFixtures, QVector<CFixture *>{&added});

    content.currentGroup = &general;
    general.selectedFixtures = {&other, &par};
    // Adding a selection to the group it comes from changes nothing.
    show.groups.AddSelectionToGroup(0);
    EXPECT_EQ(content.currentGroup, &general);
    show.groups.AddSelectionToGroup(1);
    // Par was in the group before, so just the newcomer is selected there. The size follows from
    // the five fixtures at the start, the one added to the patch and this one.
    EXPECT_EQ(group.selectedFixtures, QVector<CFixture *>{&other});
    EXPECT_EQ(group.fixtures.size(), 7);
}

TEST_F(PatchTest, LayoutsFollowTheGroupsThatAreLeft) {
    CFixture &fixture = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CFixture &cell = desk.AddFixture(GenericProfile::Rgb, 0, 10);
    CMatrix &matrix = AddMatrix(desk, {&cell}, 1);
    for (int i = 1; i <= 12; ++i) {
        CGroup &group = show.groups.CreateGroup(QString::number(i));
        // "General" has "F1".
        EXPECT_EQ(group.triggers.shortCut, i < 12 ? QString("F%1").arg(i + 1) : QString());
        // The position repeats the number of the group, which shows below whose layout has ended
        // up at an index.
        fixture.SetGroupLayout(i, {QPoint(i, 0), 1, 0});
        matrix.SetGroupLayout(i, {QPoint(i, 0), 1, 0});
    }
    EXPECT_TRUE(show.groups.CreateGroup("13").triggers.shortCut.isEmpty());  // "F2" is taken
    // "General" can't be removed. There are 14 groups at this point, so 14 is out of range and 13
    // is the last one, which is also the current group.
    show.groups.RemoveGroup(0);
    show.groups.RemoveGroup(14);
    show.groups.RemoveGroup(13);
    EXPECT_EQ(content.currentGroup, &general);
    show.groups.RemoveGroup(2);
    ASSERT_EQ(content.groups.Count(), 12);
    EXPECT_EQ(content.groups.At(2)->name, "3");
    // Removing the group at index 2 moves "3" there, and the layouts have to move by the same
    // step. Otherwise fixtures would jump to the places of a neighbouring group.
    EXPECT_EQ(X(fixture, 2), 3);
    EXPECT_EQ(matrix.GetGroupLayout(2).position.x(), 3);
    EXPECT_EQ(fixture.groupLayouts.size(), 12u);
    // The matrix carries the layouts for its cells, so a cell doesn't get further ones of its own.
    EXPECT_EQ(cell.groupLayouts.size(), 1u);
}

TEST_F(PatchTest, ADeletedFixtureLeavesItsLevelsAndNoReference) {
    CFixture &gone = desk.AddFixture(GenericProfile::Rgb, 0, 10);
    CFixture &twin = desk.AddFixture(GenericProfile::Rgb, 0, 20);
    gone.invertTilt = true;
    content.invertedFixtures = {&gone};
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 1000, {{gone, {11, 12, 13}}});
    general.GetPresetConfig(gone.profile, 0, 0)->posX = 3;
    // Kept before the fixture is deleted. Below, it is just compared with other pointers and not
    // followed.
    const CFixtureProfileData *profile = gone.profile;
    desk.Select({&gone});
    CGroup &group = show.groups.CreateGroup("Front");
    scene.selectedSteps = {scene.steps.At(0)};
    // The copied steps are a second place that refers to the fixture, besides the scene itself.
    CopySelectedSteps(scene);

    desk.Start(scene);
    // A fixture is locked while a scene that uses it plays. The twin has the same profile but
    // isn't in the scene, so it stays free.
    EXPECT_FALSE(show.patch.CanChangeFixtures({&gone}));
    EXPECT_TRUE(show.patch.CanChangeFixtures({&twin}));
    desk.Page().StopScene(scene, {});
    // Stopping takes effect with the following ticks, and the lock is released after them.
    desk.Tick(25, 2);
    EXPECT_TRUE(show.patch.CanChangeFixtures({&gone}));
    show.patch.DeleteFixtures({&gone}, true, true);
    EXPECT_TRUE(group.fixtures.isEmpty());
    EXPECT_TRUE(group.selectedFixtures.isEmpty());
    EXPECT_TRUE(content.invertedFixtures.isEmpty());
    EXPECT_EQ(content.copiedSteps->steps.At(0)->Writers().size(), 3u) << "single channels, as in the scene";
    // The twin still uses the profile, so the preset settings for it stay. They go below, with the
    // last fixture of that profile.
    EXPECT_EQ(general.presetConfigs.size(), 1u);
    desk.Start(scene);
    desk.Tick(25, 3);
    // The deleted fixture started at 10 and had the levels 11, 12 and 13. Its second channel still
    // plays its 12 at address 11.
    EXPECT_EQ(desk.Output(0, 11), 12);

    show.patch.DeleteFixtures({&twin}, true, true);
    EXPECT_TRUE(std::none_of(general.presetConfigs.begin(), general.presetConfigs.end(),
                             [profile](const auto &entry) { return entry.profile == profile; }));
    desk.desk.state.pagesMode = PagesMode::EffectEditor;
    // The effect editor blocks changes to the patch altogether, even for an empty list.
    EXPECT_FALSE(show.patch.CanChangeFixtures({}));
}

TEST_F(PatchTest, ADeletedFixtureThatWasLitByHandGoesDark) {
    CFixture &gone = desk.AddFixture(GenericProfile::Rgb, 0, 10);
    CFixture &neighbour = desk.AddFixture(GenericProfile::Rgb, 0, 13);
    desk.Select({&gone, &neighbour});
    show.colors.SetColor({200, 0, 0, 0, 100}, Heads::Cell);
    desk.Tick(25, 1);
    // Makes sure that there is light before the deletion. Without it the zeros below would prove
    // nothing.
    ASSERT_EQ(desk.Output(0, 12), 100);

    show.patch.DeleteFixtures({&gone}, true, true);
    desk.Tick(25, 1);
    for (const int address : {10, 11, 12}) {
        EXPECT_EQ(desk.Output(0, address), 0);
        // A mark that stayed would lay its old level over the scenes as soon as another fixture is
        // patched here.
        EXPECT_FALSE(show.layers.liveMarks[0][size_t(address)]);
    }
    EXPECT_EQ(desk.Output(0, 13), 200);
}

TEST_F(PatchTest, AddressesNamesAndNumbersThatAreFree) {
    CPatch &patch = show.patch;
    EXPECT_EQ(patch.NextFreeMatrixId(), 1);
    for (const int id : {1, 3}) {
        patch.AddMatrix(nullptr, id, 1, 1, {});
    }
    // The smallest number that is free, so the gap between 1 and 3 is filled first.
    EXPECT_EQ(patch.NextFreeMatrixId(), 2);

    desk.AddFixture(GenericProfile::Rgbw, 1, 100);
    EXPECT_EQ(patch.GetUniverseEnd(1), 106);
    EXPECT_EQ(patch.GetUniverseEnd(0), 0);
    // The first call creates a record for the single channel and marks the universe as used. The
    // second finds the same record, so the count stays at one. Universes out of range, 4 and -1,
    // give null and create nothing.
    CFixture *record = patch.GetChannelFixture(2, 5);
    EXPECT_EQ(patch.GetChannelFixture(2, 5), record);
    EXPECT_EQ(content.channelRecords.Count(), 1);
    EXPECT_EQ(content.universeUsed[2], 1);
    EXPECT_EQ(patch.GetChannelFixture(4, 0), nullptr);
    EXPECT_EQ(patch.GetChannelFixture(-1, 0), nullptr);

    for (const char *name : {"Untitled2.op1", "untitled1.op1"}) {
        desk.AddProfile({ChannelType::Dimmer}).fixtPath = name;
    }
    // Names are compared with upper and lower case, so "untitled1.op1" doesn't take the number 1.
    // Once "Untitled1.op1" exists too, 1 and 2 are taken and 3 is next.
    EXPECT_EQ(patch.NewProfileName(), "Untitled1.op1");
    desk.AddProfile({ChannelType::Dimmer}).fixtPath = "Untitled1.op1";
    EXPECT_EQ(patch.NewProfileName(), "Untitled3.op1");
}

TEST_F(PatchTest, StandAloneDevicesLearnWhichChannelsDim) {
    using namespace ChannelType;
    desk.AddFixture(desk.AddProfile({Dimmer, Red, Green, Blue}), 0, 0);
    desk.AddFixture(desk.AddProfile({Red, Green, Blue, White, Shutter}), 0, 10);
    // Needed before the marks are set up, since the search for dimmers goes through the prepared
    // list of fixtures.
    show.PrepareStandAloneLists();
    show.patch.InitSaDimmerMarks();
    const Levels &marks = show.layers.saDimmerMarks[0];
    // A profile with a dimmer has 1 on that channel and 0 on its colours. Without a dimmer the
    // colours do the dimming and get 2, here at the addresses 10 to 13. The shutter at 14 stays 0.
    EXPECT_EQ(std::vector<int>(marks.begin(), marks.begin() + 15),
              std::vector<int>({1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 2, 2, 2, 0}));

    // What the user chose instead outlives a change of the patch, and the evening.
    Layer chosen = show.layers.saDimmerMarks;
    // Both changes go against what the patch would choose: the dimmer is switched off and the
    // shutter on. If the marks were worked out again, the comparison at the end would fail.
    chosen[0][0] = 0;
    chosen[0][14] = 1;
    show.patch.ChooseSaDimmerMarks(chosen);
    const QTemporaryDir folder;
    const QString path = folder.filePath("marks.ol3");
    show.saver.Save(path, {}, {});
    // Wait() gives the result of the save that was started above. Loading stands behind the && and
    // so begins after the file is complete.
    ASSERT_TRUE(show.saver.Wait().ok && show.LoadFromFile(path).ok);
    show.PrepareStandAloneLists();
    show.UpdatePatch(true);
    EXPECT_EQ(show.layers.saDimmerMarks, chosen);
}

TEST_F(PatchTest, TheSelectionKnowsWhatItsProfilesShare) {
    using namespace ChannelType;
    // Returns the one record that the show keeps. The next call overwrites it, so a result has to
    // be read before selecting anything else.
    const auto select = [this](const QVector<CFixture *> &fixtures) -> const SelectionInfo & {
        desk.Select(fixtures);
        show.selection.OnSelectionChanged();
        return content.selectionInfo;
    };
    CFixture &rgb = desk.AddFixture(GenericProfile::Rgb, 0, 0), &twin = desk.AddFixture(GenericProfile::Rgb, 0, 10);
    CFixtureProfileData &cmyProfile = desk.AddProfile({Cyan, Magenta, Yellow});
    cmyProfile.fixtPath = "Cmy.op1";
    CFixture &cmy = desk.AddFixture(cmyProfile, 0, 20);
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 30);
    EXPECT_EQ(select({&cmy}).colorMode, 1);
    // Cyan, magenta and yellow alone give mode 1, but together with red, green and blue the mode
    // is 0. Rgb and its twin share a profile, so three fixtures count as two profiles.
    EXPECT_EQ(select({&cmy, &rgb, &twin}).colorMode, 0);
    EXPECT_EQ(content.selectionInfo.profiles.size(), 2);
    EXPECT_TRUE(content.selectionInfo.allCellColor);
    const SelectionInfo &mixed = select({&rgb, &head});
    // The "all" values need the property in each selected profile, the "any" values in one. The
    // moving head alone is enough for the latter.
    EXPECT_FALSE(mixed.allPanTilt);
    EXPECT_TRUE(mixed.anyPanTilt && mixed.anyFinePanTilt && mixed.anyDimmer);
    EXPECT_TRUE(select({&head}).allPanTilt);
    EXPECT_TRUE(select({}).profiles.isEmpty());
    // Without a selection the "all" values are false, though no profile contradicts them.
    // Otherwise controls for colours would be offered for nothing.
    EXPECT_FALSE(content.selectionInfo.allCellColor);
    EXPECT_TRUE(desk.desk.outdated.testFlag(View::Selection));
}

TEST_F(PatchTest, TheListsForDevicesForgetDeletedFixtures) {
    CFixture &gone = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CFixture &kept = desk.AddFixture(GenericProfile::Rgb, 0, 10);
    show.PrepareStandAloneLists();
    // The list for devices holds plain pointers, so the deletion has to take the fixture out of it
    // before UpdatePatch goes through the list.
    show.patch.DeleteFixtures({&gone}, true, true);
    show.UpdatePatch(false);  // looks for dimmers in the list
    EXPECT_EQ(show.standAlone.fixtures, QVector<CFixture *>{&kept});
}

TEST_F(PatchTest, AUniverseGoesDarkWithItsLastFixture) {
    CFixture &last = desk.AddFixture(GenericProfile::Dimmer, 1, 7);
    show.edit.SetLiveLevel(1, 7, 200);
    show.output.ComputeOutput();
    ASSERT_EQ(desk.Output(1, 7), 200);
    // The output passes over unused universes and leaves their levels as they are. The 200 would
    // stay there for good if it weren't cleared when the last fixture goes.
    show.patch.DeleteFixtures({&last}, true, true);
    show.UpdatePatch(false);
    show.output.ComputeOutput();
    EXPECT_EQ(desk.Output(1, 7), 0);
}

TEST_F(PatchTest, AFixtureThatMovesTakesItsOwnAlongAndInheritsNothing) {
    CFixture &gone = desk.AddFixture(GenericProfile::Rgb, 0, 0), &moved = desk.AddFixture(GenericProfile::Rgb, 0, 10);
    CScene &scene = desk.AddScene();
    // The scene and the copied steps know the fixture that is deleted below. Its levels would then
    // lie as single channels at the addresses the other fixture moves to.
    scene.selectedSteps = {&desk.AddStep(scene, 0, 1000, {{gone, {200, 201, 202}}})};
    CopySelectedSteps(scene);
    show.masks.AddMask("Mask");
    Mask &mask = *content.masks.At(0);
    // One channel of each fixture, as in the fader and the triggers below. Afterwards the part of
    // the first must be gone, and the part of the second must be found ten addresses lower.
    mask.channels = {{0, 0, 50}, {0, 10, 60}};
    CCustomChannel &fader = *content.customChannels.Append(std::make_unique<CCustomChannel>(CCustomChannel::Scaling));
    fader.universes = {{0, {1, 11, 20}}};
    for (const int address : {2, 12}) {
        content.channelTriggers.Append(std::make_unique<ChannelTrigger>())->address = address;
    }
    show.layers.liveEnable[0][12] = 0;
    show.edit.SetChannelLevel(3, 7, 99);

    // Comes before the move. In the opposite order both fixtures would share the addresses, and
    // their entries in masks and faders could no longer be told apart.
    show.patch.DeleteFixtures({&gone}, true, true);
    moved.MoveTo(0, 0);
    // Names the move by addresses: three channels from universe 0, address 10 to universe 0,
    // address 0.
    show.patch.RepatchScenes({{0, 10, 0, 0, 3}});
    show.UpdatePatch(true);

    ASSERT_EQ(mask.channels.size(), 1u);
    EXPECT_EQ(std::pair(mask.channels[0].address, int(mask.channels[0].level)), std::pair(0, 60));
    // Address 1 belonged to the deleted fixture and is dropped, 11 becomes 1, and 20 belongs to
    // neither and stays.
    EXPECT_EQ(fader.universes[0].addresses, QVector<int>({1, 20}));
    ASSERT_EQ(content.channelTriggers.Count(), 1);
    EXPECT_EQ(content.channelTriggers.At(0)->address, 2);
    // The channel that was switched off for live levels keeps this state at its new address, and
    // the old address 12 is back at the default.
    EXPECT_FALSE(show.layers.liveEnable[0][2]);
    EXPECT_TRUE(show.layers.liveEnable[0][12]);
    CScene &other = desk.AddScene();
    PasteCopiedSteps(other, 0);
    for (CScene *played : {&scene, &other}) {
        Layer light(4);
        // A background that the step doesn't contain. If the old 200 were still in there, it would
        // replace the 77.
        light[0].fill(77);
        played->steps.At(0)->Render(light, true);
        EXPECT_EQ(light[0][0], 77) << "the scene doesn't know it";
    }
    desk.Tick();
    EXPECT_EQ(desk.Output(3, 7), 99) << "a universe without fixtures, lit by hand";
}

/// Faders of single channels once had levels of their own in the steps, over or under those of the fixture.
TEST_F(PatchTest, AFixtureTakesOverTheSingleChannelsOfAnOlderFile) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    const auto channel = [this](int address) -> CFixture & { return *show.patch.GetChannelFixture(0, address); };
    CScene &scene = desk.AddScene("Latest"), &highest = desk.AddScene("Highest");
    // Gives this scene the other way of merging: the highest level of a channel counts, instead of
    // the one written last.
    highest.priority = 0;
    for (CScene *one : {&scene, &highest}) {
        // The single channels lie on both sides of the fixture, one before and one after it, so
        // the order matters for the first scene. Address 9 belongs to no fixture and must come
        // through unchanged.
        desk.AddStep(*one, 0, 1000, {{channel(0), {90}}, {par, {50, 60, 70}}, {channel(1), {20}}, {channel(9), {99}}});
    }
    const QTemporaryDir folder;
    const QString path = folder.filePath("old.ol3");
    show.saver.Save(path, {}, {});
    ASSERT_TRUE(show.saver.Wait().ok);
    ASSERT_TRUE(show.LoadFromFile(path).ok);

    // Renders the first step into an empty layer. The scene is looked up by its place each time,
    // because loading has replaced the scenes created above.
    const auto light = [this](int place) {
        Layer levels(4);
        desk.Page().scenes.At(place)->steps.At(0)->Render(levels, false);
        return std::vector<int>{levels[0][0], levels[0][1], levels[0][2], levels[0][9]};
    };
    // The fixture's 50 comes after the 90 and wins, and the 20 comes after the fixture's 60 and
    // wins. In the second scene the higher ones count, so 90 and 60 remain.
    EXPECT_EQ(light(0), std::vector<int>({50, 20, 70, 99}));
    EXPECT_EQ(light(1), std::vector<int>({90, 60, 70, 99}));
    CScene &opened = *desk.Page().scenes.At(0);
    show.Content().editScene = &opened;
    opened.selectedSteps = {opened.steps.At(0)};
    // The new 30 shows because the channel now has a single level in the step. A separate 20 left
    // over from the single channel would still cover it.
    show.edit.SetChannelLevel(0, 1, 30);
    EXPECT_EQ(light(0), std::vector<int>({50, 30, 70, 99}));
}

TEST_F(PatchTest, RecordedStepsCanBeUndoneAfterAProfilesUpdate) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CScene &scene = desk.AddScene();
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{par, {50, 60, 70}}});
    // Created before the change, so that its state 0 holds the level 60.
    CSceneHistory history(scene);
    step.SetFixtureChannelAt(par, 1, 200);
    history.Push(CSceneHistory::kSingleChange, "Level");
    CPatchCopy patch(content);
    // Gives the entry of the fixture a new copy of its own profile, as an update of a profile
    // would.
    CPatchCopy::SetProfile({patch.entries.At(0)}, patch.AddProfile(*par.profile));
    ApplyPatch(show, patch);
    EXPECT_TRUE(history.IsChanged()) << "else nobody asks whether to keep it";
    history.Restore(0);
    // The step is looked up again after the restore. State 0 was stored under the former profile,
    // and its levels must still be found for the same fixture.
    EXPECT_EQ(scene.steps.At(0)->FindWriter(&par)->Level(1), 60);
}
