/*
 * Computes the output of the desk from its layers of levels and checks which layer wins on a
 * channel. The fixture puts a different level into each layer of one channel, so the number that
 * comes out names the layer it came from. The tests then switch marks, modes and options and call
 * ComputeOutput, directly or through Compute(). Further tests cover what happens on top of the
 * layers: scaling, inverted positions and mute. The last ones look at RefreshOutput, which leaves
 * the work to the tick during playback, and at taking live levels into the edited scene.
 */
#include "tarvik/document/output.h"

#include <gtest/gtest.h>

#include "tarvik/document/show.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

/// One channel in each layer: the scenes send 100, by hand it is at 30, the edited scene holds 200, the mask 10.
struct OutputTest : testing::Test {
    // Sets the levels without marks. A level counts once its layer is marked for the channel, so a
    // test without marks sees the 100 of the scenes.
    OutputTest() {
        desk.AddFixture(GenericProfile::Dimmer, 1, 7);
        CLevelLayers &layers = desk.show.layers;
        layers.sceneLevels[1][7] = 100;
        layers.liveLevels[1][7] = 30;
        layers.sceneEditLevels[1][7] = 200;
        layers.maskLevels[1][7] = 10;
    }
    // Computes the whole output anew and returns the one channel that the tests watch, address 7
    // of universe 1.
    int Compute() {
        desk.show.output.ComputeOutput();
        return desk.Output(1, 7);
    }

    // Must stay the first member. The references below are bound to its parts, and members are
    // initialised in the order of their declaration.
    ShowBuilder desk;
    CLevelLayers &layers = desk.show.layers;
    DeskState &state = desk.desk.state;
};

}  // namespace

TEST_F(OutputTest, LayersLieOverEachOtherWhereTheyAreMarked) {
    CScene &scene = desk.AddScene();
    // The switches are independent of each other, so a row can also hold combinations in which a
    // mark is set but its layer is out of use.
    struct Case {
        const char *name;
        bool live, enabled, edited, editMark, activeMark, mask, maskMode;
        int level;
    };
    // From the bottom up: the scenes' 100 gives way to the live 30 if the channel is marked and
    // enabled. That gives way to 200 if a scene is edited and either the edit mark or the scene's
    // own active mark is set. The mask's 10 lies on top, but needs both its mark and the mask
    // mode. In mask mode without a mask mark, the layers below show as usual.
    const Case cases[] = {
        {"scene alone", false, true, false, false, false, false, false, 100},
        {"live over scene", true, true, false, false, false, false, false, 30},
        {"live switched off for the channel", true, false, false, false, false, false, false, 100},
        {"edited over live", true, true, true, true, false, false, false, 200},
        {"the edited scene controls the channel", false, true, true, false, true, false, false, 200},
        {"edited, but without this channel", true, true, true, false, false, false, false, 30},
        {"no scene is edited", true, true, false, true, false, false, false, 30},
        {"mask over scene", true, true, true, true, true, true, true, 10},
        {"masks are edited, none here", true, true, true, false, false, false, true, 30},
        {"the same, and the edited scene holds it", true, true, true, true, true, false, true, 200},
        {"the mask isn't edited", false, true, false, false, false, true, false, 100},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        layers.liveMarks[1][7] = c.live;
        layers.liveEnable[1][7] = c.enabled;
        layers.sceneEditMarks[1][7] = c.editMark;
        layers.maskMarks[1][7] = c.mask;
        scene.active.Set(1, 7, c.activeMark);
        // Without an edited scene the marks of the edit layer have no effect, which the row "no
        // scene is edited" relies on: its edit mark is set and the result is still 30.
        desk.show.Content().editScene = c.edited ? &scene : nullptr;
        state.pagesMode = c.maskMode ? PagesMode::Masks : PagesMode::SceneEditor;
        EXPECT_EQ(Compute(), c.level);
    }
}

TEST_F(OutputTest, EditedLevelsStayAwayWhileTheyAreHiddenOrTheSceneOrARecordingPlays) {
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 1000);
    desk.show.Content().editScene = &scene;
    // Both layers are marked, so in either mode there is something that would show if it weren't
    // held back.
    layers.sceneEditMarks[1][7] = layers.maskMarks[1][7] = 1;
    EXPECT_EQ(Compute(), 200);
    desk.options.dmxEditOutput = false;
    for (const auto mode : {PagesMode::Masks, PagesMode::SceneEditor}) {
        state.pagesMode = mode;
        EXPECT_EQ(Compute(), 100);
    }
    desk.options.dmxEditOutput = true;
    // An entry on the page is enough for the scene to count as playing. No tick has to run before
    // the edited levels give way to the 100 of the scenes.
    desk.Page().AddEntry(scene);
    EXPECT_EQ(Compute(), 100);
}

TEST_F(OutputTest, MuteDarkensAllUniversesAndLosesNothing) {
    layers.outputLevels[3][9] = 44;  // an unused universe keeps what it had
    EXPECT_EQ(Compute(), 100);
    EXPECT_EQ(desk.Output(3, 9), 44);
    // Mute also clears universe 3, which the computation otherwise passes over. The 100 returns
    // afterwards because the scene levels underneath were not changed.
    state.dmxMute = true;
    EXPECT_EQ(Compute(), 0);
    EXPECT_EQ(desk.Output(3, 9), 0);
    state.dmxMute = false;
    EXPECT_EQ(Compute(), 100);
}

TEST_F(OutputTest, ScalingChannelsDarkenAndBrighten) {
    // The list owns the channel, and the reference is good as long as it stays in there.
    auto &channel =
        *desk.show.Content().customChannels.Append(std::make_unique<CCustomChannel>(CCustomChannel::Scaling));
    // What a file or a smaller desk could have left in the list isn't touched.
    channel.universes = {{1, {7, 512, -1}}, {99, {7}}, {-1, {0}}};
    struct Case {
        int value, level, expected;
    };
    // 50 leaves a level as it is. Below that the level is multiplied by value / 50: 25 over 200
    // gives 100. Above, it moves towards 255: 75 goes half of the way from 100, to 177.5, which is
    // cut to 177. A level of 0 stays 0 even at 100, so a dark channel isn't lit.
    for (const Case &c :
         {Case{25, 200, 100}, {75, 100, 177}, {50, 100, 100}, {0, 200, 0}, {100, 1, 255}, {100, 0, 0}}) {
        channel.value = c.value;
        layers.sceneLevels[1][7] = quint8(c.level);
        EXPECT_EQ(Compute(), c.expected) << c.value << " over " << c.level;
    }
}

TEST_F(OutputTest, FixturesThatHangUpsideDownGetInvertedPositions) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 100);
    const PanTiltPair &pair = head.profile->tables.pairs.front();
    // An address is the start address of the fixture, 100, plus the index of the channel in its
    // profile.
    const size_t pan = size_t(100 + pair.pans[0].channel->index), panFine = size_t(100 + pair.pans[0].fine->index);
    const size_t tilt = size_t(100 + pair.tilts[0].channel->index);
    layers.sceneLevels[0][pan] = 10;
    layers.sceneLevels[0][panFine] = 1;
    layers.sceneLevels[0][tilt] = 20;
    head.invertPan = true;
    // Set by hand along with the flag, because the test changes the fixture directly. The patch
    // fills this list itself when it adds a fixture with invertPan.
    desk.show.Content().invertedFixtures = {&head};
    desk.show.output.ComputeOutput();
    // Both bytes are inverted for themselves, 255 - 10 and 255 - 1, which together invert the
    // 16-bit position. Tilt keeps its 20, since its own flag is not set.
    EXPECT_EQ(layers.outputLevels[0][pan], 245);
    EXPECT_EQ(layers.outputLevels[0][panFine], 254);
    EXPECT_EQ(layers.outputLevels[0][tilt], 20);
}

TEST_F(OutputTest, AnEditShowsAtOnceUnlessATickFollowsAnyway) {
    layers.sceneLevels[1][7] = 55;
    // While playback runs, RefreshOutput neither computes nor marks a view as outdated. The output
    // still holds its 0 afterwards.
    desk.show.playback.playbackStarted = true;
    desk.show.output.RefreshOutput();
    EXPECT_EQ(desk.Output(1, 7), 0);
    EXPECT_EQ(desk.desk.outdated, Views());
    desk.show.playback.playbackStarted = false;
    desk.show.output.RefreshOutput();
    EXPECT_EQ(desk.Output(1, 7), 55);
    EXPECT_EQ(desk.desk.outdated, Views(View::Output));
}

TEST_F(OutputTest, LiveLevelsJoinTheEditedScene) {
    // The layer already holds the level 30 here. Marks decide whether there are live levels, so
    // that a channel held at 0 by hand can count as well.
    EXPECT_FALSE(layers.HasLiveLevels());
    layers.liveMarks[1][7] = 1;
    EXPECT_TRUE(layers.HasLiveLevels());
    layers.CopyLiveToScene(CScene("Dark"));
    // The 30 replaces the 200 that the edit layer held before, and the mark comes along with it.
    EXPECT_EQ(layers.sceneEditLevels[1][7], 30);
    EXPECT_EQ(layers.sceneEditMarks[1][7], 1);
    layers.ClearLiveLevels();
    EXPECT_FALSE(layers.HasLiveLevels());
}
