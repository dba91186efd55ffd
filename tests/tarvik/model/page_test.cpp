/*
 * Checks how a page names scenes, records live levels, places buttons, turns scene pointers into
 * numbers and back, and drops references to what is removed. Each fixture test builds a fresh show
 * and sets its state before calling the page. The last test needs no show and covers custom
 * channel defaults.
 */
#include "tarvik/model/pages/page.h"

#include <gtest/gtest.h>

#include "tests/tarvik/support/show_builder.h"

namespace {

struct PageTest : testing::Test {
    ShowBuilder desk;
    // Must stay below desk: members are initialized in declaration order, and this reference comes
    // from the built show.
    CPage &page = desk.Page();
};

}  // namespace

TEST_F(PageTest, SceneNamesStayUnique) {
    EXPECT_EQ(page.MakeUniqueSceneName("A", false), "A");
    desk.AddScene("A");
    EXPECT_EQ(page.MakeUniqueSceneName("A", true), "A_copy_1");
    desk.AddScene("A #1");
    // With "A" and "A #1" taken, the number moves on to 2; "a" stays free below because case
    // counts.
    EXPECT_EQ(page.MakeUniqueSceneName("A", false), "A #2");
    EXPECT_EQ(page.MakeUniqueSceneName("a", false), "a");
}

TEST_F(PageTest, ANewSceneTakesTheLiveLevels) {
    desk.AddFixture(GenericProfile::Dimmer, 0, 4);
    desk.show.layers.liveLevels[0][4] = 99;
    desk.show.layers.liveMarks[0][4] = 1;
    const CScene &scene = page.AddScene("Live", true);
    ASSERT_EQ(scene.steps.Count(), 1);
    EXPECT_EQ(scene.steps.At(0)->Writers()[0].Level(0), 99);
    EXPECT_TRUE(scene.HasContent());
}

TEST_F(PageTest, ButtonsGoToTheFirstFreeCells) {
    CTriggerButtonData &button = page.AddTriggerButton("Big");
    button.button.column = button.button.row = 0;
    button.button.size = 3;
    CScene &scene = desk.AddScene();
    page.PlaceSceneButton(0, 4, true);
    EXPECT_EQ(scene.button.column, 2);
    EXPECT_EQ(scene.button.row, 0);
    // The button's own cells must not count as taken, or placing it again would push it off column
    // 0.
    page.PlaceCommandButton(0, 4, true);
    EXPECT_EQ(button.button.column, 0);
}

TEST_F(PageTest, FilePlacesFindTheirScenesAgain) {
    CScene &a = desk.AddScene("A"), &b = desk.AddScene("B");
    b.jumpTarget = &a;
    // Old numbers must not survive: b gets 0, the position of its target a, while a has no target
    // and gets -1.
    b.jump = 7;
    a.jump = 7;
    page.NumberScenes();
    EXPECT_EQ(b.jump, 0);
    EXPECT_EQ(a.jump, -1);
    b.jumpTarget = nullptr;
    // Among two scenes 7 matches nothing, so it must give a null target, while b's 0 leads back to
    // a.
    a.jump = 7;
    page.RestoreSceneOrder();
    EXPECT_EQ(b.jumpTarget, &a);
    EXPECT_EQ(a.jumpTarget, nullptr);
}

TEST_F(PageTest, NothingNamesASceneThatIsGone) {
    CScene &gone = desk.AddScene("Gone"), &other = desk.AddScene("Other");
    desk.AddStep(gone, 0, 1000);
    other.jumpMode = Jump::Target;
    other.jumpTarget = &gone;
    other.releaseScenes = {&gone};
    CTriggerButtonData &button = page.AddTriggerButton("Both");
    // The scene is listed twice with different last flags, and both entries have to go.
    button.scenes = {{0, 0, &page, &gone, true}, {0, 1, &page, &other, true}, {0, 0, &page, &gone, false}};

    desk.desk.state.standAloneOpen = true;
    page.RemoveSceneLinks(gone, false);
    EXPECT_EQ(page.scenes.Count(), 2) << "others hold lists of the scenes";
    desk.desk.state.standAloneOpen = false;
    // Passing true clears the links but keeps the scene, so the page still counts two.
    page.RemoveSceneLinks(gone, true);
    EXPECT_EQ(page.scenes.Count(), 2);
    ASSERT_EQ(button.scenes.size(), 1u);
    EXPECT_EQ(button.scenes[0].target, &other);

    // Started first so that the removal has a playback to stop, which the next tick reports.
    desk.Start(gone);
    page.RemoveSceneLinks(gone, false);
    EXPECT_EQ(page.scenes.Count(), 1);
    EXPECT_EQ(other.jumpMode, Jump::Stop);
    EXPECT_EQ(other.jumpTarget, nullptr);
    EXPECT_TRUE(other.releaseScenes.isEmpty());
    EXPECT_TRUE(desk.desk.outdated.testFlag(View::PageButtons));
    EXPECT_TRUE(desk.Tick().playbackStopped);
}

TEST_F(PageTest, RemovedButtonsLeaveNoTrace) {
    CTriggerButtonData &first = page.AddTriggerButton("First"), &second = page.AddTriggerButton("Second");
    first.buttons = {{0, 1, &page, &second, true}};
    page.buttonsOn = {&second, &first};
    page.RemoveTriggerButton(second);
    EXPECT_TRUE(first.buttons.empty());
    EXPECT_EQ(page.buttonsOn, QVector<CTriggerButtonData *>({&first}));
    EXPECT_EQ(page.buttons.Count(), 1);
}

TEST(CustomChannel, StartsAsItsTypeNeeds) {
    struct {
        // Type 2 runs to 100 and starts halfway at 50; the trigger range has to follow the same
        // maximum.
        int type, maximum, value;
        const char *picture;
    } cases[] = {{0, 255, 0, "System/Presets/DMX.png"},
                 {2, 100, 50, "System/Presets/Speed/Speed.png"},
                 {7, 255, 0, "System/Presets/DMX.png"}};
    for (const auto &c : cases) {
        const CCustomChannel channel(c.type);
        EXPECT_EQ(channel.maximum, c.maximum);
        EXPECT_EQ(channel.value, c.value);
        EXPECT_EQ(channel.picture, c.picture);
        EXPECT_EQ(channel.triggers.valueMax, c.maximum);
    }
}
