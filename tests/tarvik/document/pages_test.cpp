/*
 * Adds, moves and removes scenes and pages, and checks that the references to them follow or
 * disappear. Scenes are named by plain pointers from custom channels, buttons, fading buttons,
 * time line blocks, jumps, release lists and the default scenes for stand-alone use, so one that
 * is forgotten would point to a deleted object. The fixture creates one holder of several kinds,
 * and ReferTo enters a scene in each of them. Other tests cover default names, scenes made from
 * live levels, the division of the stand-alone memory, and the links between buttons and time
 * markers.
 */
#include "tarvik/document/structure/pages.h"

#include <gtest/gtest.h>

#include "common/timeline/blocks.h"
#include "tarvik/document/show.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

struct PagesTest : testing::Test {
    /// Names the scene everywhere outside its page.
    void ReferTo(CScene &scene, CPage &page) {
        // The entries hold the page beside the scene. Moving a scene therefore has to change the
        // page in each of them, while the pointer to the scene stays valid.
        channel.scenes.push_back({-1, -1, &page, &scene, false, false, 7});
        button.scenes.push_back({-1, -1, &page, &scene, true});
        fading.fadeIn.push_back({&page, &scene});
        CTimeBlockData block;
        block.page = &page;
        block.scene = &scene;
        // Keeps the blocks of earlier calls, so calling this for three scenes leaves three blocks,
        // in the order of the calls.
        content.timeLineSet.timeLines[0].tracks.resize(1);
        content.timeLineSet.timeLines[0].tracks[0].blocks.push_back(block);
    }
    // The reference points into a vector and is good until the next call of ReferTo, which may
    // move the blocks.
    const CTimeBlockData &Block(size_t index) { return content.timeLineSet.timeLines[0].tracks[0].blocks[index]; }

    ShowBuilder desk;
    ShowContent &content = desk.show.Content();
    CPages &pages = desk.show.pages;
    CCustomChannel &channel = *content.customChannels.Append(std::make_unique<CCustomChannel>(CCustomChannel::Speed));
    CFadingButton &fading = *content.fadingButtons.Append(std::make_unique<CFadingButton>());
    // Lies on page 2, so that it outlives the removal of page 1 and its lists can be looked at
    // afterwards.
    CTriggerButtonData &button = desk.Page(2).AddTriggerButton("Go");
};

}  // namespace

TEST_F(PagesTest, ScenesAndButtonsAreNumberedByTheirPage) {
    for (int i = 0; i < 4; ++i) {
        desk.AddScene();
    }
    desk.AddScene("Other", 1);
    // The number is the count of scenes on the page plus one: four are there, so the fifth is
    // added. Page 1 has just "Other" and gets "Scene 2". A name that is given is taken unchanged.
    EXPECT_EQ(pages.AddScene("", false).name, "Scene 5");
    EXPECT_EQ(pages.AddSceneToPage(desk.Page(1), "", false).name, "Scene 2");
    EXPECT_EQ(pages.AddScene("Mine", false).name, "Mine");
    // The button "Go" lies on another page and doesn't count here.
    EXPECT_EQ(pages.NewTrigger().name, "Trigger 1");
}

TEST_F(PagesTest, APositionThatWasMovedByHandIsKeptAsItWasSeen) {
    // Two axes with two bytes each fill the addresses 0 to 3. Address / 2 is the axis, so moving
    // address 1 or 3 changes just the second byte of a position.
    CFixture &head = desk.AddFixture(desk.AddProfile16Bit({ChannelType::Pan, ChannelType::Tilt}), 0, 0);
    CScene &look = desk.AddScene("Look");
    desk.AddStep(look, 0, 1000, {{head, {10, 200, 20, 100}}});
    const auto position = [this](int axis) {
        return std::pair(int(desk.Output(0, 2 * axis)), int(desk.Output(0, 2 * axis + 1)));
    };
    for (int moved = 0; moved < 4; ++moved) {
        desk.Start(look);
        desk.Tick(25, 2);
        desk.show.edit.SetChannelLevel(0, moved, 77);
        // Playback runs, so the changed level reaches the output with this tick. Read before it,
        // the position would be the old one.
        desk.Tick();
        const auto seen = position(moved / 2);
        // Both bytes of a moved axis have to be stored, though one was touched. Otherwise the
        // other byte would play as 0 and the head would point elsewhere.
        CScene &kept = pages.AddScene("", true);
        // The levels set by hand and the first scene must be gone before the new scene is
        // measured, as either could supply the position it lacks.
        desk.show.layers.ClearLiveLevels();
        desk.Page().StopScene(look, StopFlag::Disarm);
        desk.Start(kept);
        desk.Tick(25, 2);
        EXPECT_EQ(position(moved / 2), seen) << moved;
        EXPECT_EQ(position(1 - moved / 2), std::pair(0, 0)) << "nobody has moved it";
        // Stopped so that the next round starts with its own scene alone.
        desk.Page().StopScene(kept, StopFlag::Disarm);
    }
}

TEST_F(PagesTest, ADeletedSceneIsForgottenEverywhere) {
    CScene &before = desk.AddScene("A");
    CScene &gone = desk.AddScene("B");
    CScene &after = desk.AddScene("C");
    for (CScene *scene : {&before, &gone, &after}) {
        ReferTo(*scene, desk.Page());
    }
    before.jumpMode = Jump::Target;
    before.jumpTarget = &gone;
    content.saDefaultScenes[1] = &gone;
    // The scene in the middle goes, so the lists have to close a gap: the entry of "C" moves from
    // index 2 to 1 and keeps its level of 7.
    ASSERT_TRUE(pages.RemoveScene(1));

    EXPECT_EQ(desk.Page().scenes.Count(), 2);
    ASSERT_EQ(channel.scenes.size(), 2u);
    EXPECT_EQ(channel.scenes[1].scene, &after);
    EXPECT_EQ(channel.scenes[1].level, 7);
    EXPECT_EQ(button.scenes.size(), 2u);
    EXPECT_EQ(fading.fadeIn.size(), 2u);
    EXPECT_EQ(Block(0).scene, &before);
    EXPECT_EQ(before.jumpTarget, nullptr);
    EXPECT_EQ(content.saDefaultScenes[1], nullptr);
    EXPECT_EQ(desk.desk.Take(), QStringList("gone B"));
    // Two scenes are left, so index 2 is out of range. Below, a valid index is refused as well
    // while the stand-alone window state is open.
    EXPECT_FALSE(pages.RemoveScene(2));
    desk.desk.state.standAloneOpen = true;
    EXPECT_FALSE(pages.RemoveScene(0));
}

TEST_F(PagesTest, ASceneThatPlaysIsStoppedAndRemovedInOneGo) {
    CFixture &fixture = desk.AddFixture(GenericProfile::Dimmer, 0, 0);
    for (const bool fadesOut : {false, true}) {
        CScene &scene = desk.AddScene("Playing");
        desk.AddStep(scene, 0, 1000, {{fixture, {10}}});
        // Far longer than the few ticks that follow, so in the second round the scene is still
        // fading out when it is removed.
        scene.fadeOut = 5000;
        ReferTo(scene, desk.Page());
        desk.Start(scene);
        desk.Tick();
        if (fadesOut) {
            desk.Page().StopScene(scene, StopFlag::Fade);
            desk.Tick();
        }
        // Throws away the messages so far, so that the list compared below begins with the
        // removal.
        desk.desk.Take();
        EXPECT_TRUE(pages.RemoveScene(0));
        EXPECT_EQ(desk.Page().scenes.Count(), 0);
        EXPECT_TRUE(button.scenes.empty());
        desk.Tick();
        EXPECT_EQ(desk.Output(0, 0), 0);
        EXPECT_FALSE(desk.show.playback.playbackStarted);
        // A scene that fades has reported its "ending" when it was stopped. The removal then adds
        // the last two messages, without saying the first one twice.
        QStringList heard{"ending Playing", "ended Playing", "gone Playing"};
        EXPECT_EQ(desk.desk.Take(), fadesOut ? heard.mid(1) : heard);
    }
}

TEST_F(PagesTest, AMovedSceneIsFoundOnItsNewPage) {
    CScene &scene = desk.AddScene();
    CScene &neighbour = desk.AddScene();
    ReferTo(scene, desk.Page());
    neighbour.jumpMode = Jump::Target;
    neighbour.jumpTarget = &scene;
    neighbour.releaseScenes = {&scene};
    content.saDefaultScenes[0] = &scene;
    // References that work within one page or belong to it are cleared: the jump, the release list
    // and the page's default scene. Those that name a page take the new one.
    pages.MoveSceneToPage(scene, desk.Page(1));
    EXPECT_EQ(content.saDefaultScenes[0], nullptr);
    EXPECT_EQ(desk.Page(0).scenes.Count(), 1);
    EXPECT_EQ(desk.Page(1).scenes.At(0), &scene);
    EXPECT_EQ(neighbour.jumpTarget, nullptr);
    EXPECT_TRUE(neighbour.releaseScenes.isEmpty());
    EXPECT_EQ(channel.scenes[0].page, &desk.Page(1));
    EXPECT_EQ(button.scenes[0].page, &desk.Page(1));
    EXPECT_EQ(fading.fadeIn[0].page, &desk.Page(1));
    EXPECT_EQ(Block(0).page, &desk.Page(1));
}

TEST_F(PagesTest, ARemovedPageLeavesNoTrace) {
    CScene &scene = desk.AddScene("On it", 1);
    ReferTo(scene, desk.Page(1));
    CTriggerButtonData &command = desk.Page(1).AddTriggerButton("On it");
    desk.Page(1).AddTriggerButton("Too");
    // The button on page 2 refers to a button of the page that will go, so this list needs
    // cleaning in the same way as the scenes.
    button.buttons.push_back({-1, -1, &desk.Page(1), &command, true});
    CGroup &toIt = desk.show.groups.CreateGroup("To it");
    CGroup &behind = desk.show.groups.CreateGroup("Behind");
    toIt.linkedPage = 1;
    behind.linkedPage = 2;
    pages.SetCurrentPage(1);
    CScene &onLast = desk.AddScene("On the last page", 2);
    // The default scenes are indexed by page. When page 1 goes, the scene of the last page moves
    // from index 2 to 1 and index 2 becomes empty.
    content.saDefaultScenes = {nullptr, &scene, &onLast};
    desk.Page(1).buttonsOn = {&command};

    // The first page can't be removed, and 3 is out of range. Page 1 is refused just as long as
    // the stand-alone state is open.
    EXPECT_FALSE(pages.RemovePage(0));
    EXPECT_FALSE(pages.RemovePage(3));
    desk.desk.state.standAloneOpen = true;
    EXPECT_FALSE(pages.RemovePage(1));
    desk.desk.state.standAloneOpen = false;
    desk.desk.Take();
    ASSERT_TRUE(pages.RemovePage(1));
    EXPECT_TRUE(desk.desk.Take().contains("On it off")) << "its controller's lamp would stay lit";
    EXPECT_EQ(content.pages.Count(), 2);
    // The removed page was the current one, so the view falls back to the page that plays.
    EXPECT_EQ(content.currentPage, content.playingPage);
    EXPECT_TRUE(channel.scenes.empty());
    EXPECT_TRUE(button.scenes.empty());
    EXPECT_TRUE(button.buttons.empty());
    EXPECT_TRUE(fading.fadeIn.empty());
    EXPECT_EQ(Block(0).scene, nullptr);
    // Links by number are corrected by comparison: the link to page 1 itself becomes -1, and the
    // link to page 2 becomes 1.
    EXPECT_EQ(toIt.linkedPage, -1);
    EXPECT_EQ(behind.linkedPage, 1);
    EXPECT_EQ(content.saDefaultScenes[1], &onLast);
    EXPECT_EQ(content.saDefaultScenes[2], nullptr);
}

TEST_F(PagesTest, NewPagesShareTheStandAloneMemory) {
    desk.show.NewShow();
    // Taken after NewShow and through Content(). The fixture's own reference was bound to the show
    // before it.
    auto &bounds = desk.show.Content().saAreaBounds;
    bounds[0] = 511;
    pages.AddPage("2", true);
    EXPECT_EQ(bounds[1], -1);
    pages.AddPage("3", true);
    // With the third page the rest behind 511 is divided: the 512 places up to 1023 give 256 to
    // each of two pages, so the second ends at 767 and the third at 1023.
    EXPECT_EQ(bounds[1], 767);
    EXPECT_EQ(bounds[2], 1023);
    for (const char *name : {"4", "5", "6"}) {
        pages.AddPage(name, true);
    }
    EXPECT_EQ(desk.show.Content().pages.Count(), 6);

    struct Case {
        int pages;
        std::array<int, kSaAreas> bounds;
        int step;
    };
    // For three pages the step is 1023 / 3 = 341, and the bounds are its multiples. Unused areas
    // get 0. No pages give the step 0 instead of a division by zero.
    const Case cases[] = {{3, {341, 682, 1023, 0, 0}, 341}, {1, {1023, 0, 0, 0, 0}, 1023}, {0, {0, 0, 0, 0, 0}, 0}};
    for (const Case &c : cases) {
        // A value that isn't expected, so that the zeros of unused areas must have been written by
        // the call.
        bounds.fill(-1);
        desk.show.standAlone.scenes.resize(size_t(c.pages));
        EXPECT_EQ(pages.InitSaAreaBounds(), c.step);
        EXPECT_EQ(bounds, c.bounds);
    }
}

TEST_F(PagesTest, ButtonsFollowTheMarkersOfTheirTimeLine) {
    CTimeMarker first(100), second(200);
    button.timeLineIndex = 2;
    button.markerIndex = 5;
    pages.SetTimeLineLinks(first, 1, 5, true);
    EXPECT_EQ(button.timeMarker, nullptr);
    pages.SetTimeLineLinks(first, 2, 5, true);
    EXPECT_EQ(button.timeMarker, &first);
    pages.SetTimeLineLinks(first, 2, 6, false);
    EXPECT_EQ(button.markerIndex, 6);
    pages.ReplaceTimeLineRefs(first, &second);
    EXPECT_EQ(button.timeMarker, &second);
    // A marker without a replacement leaves a null pointer behind, so the button doesn't keep one
    // that has gone.
    pages.ReplaceTimeLineRefs(second, nullptr);
    EXPECT_EQ(button.timeMarker, nullptr);
}
