/*
 * Checks a show right after it is created and while its patch changes. Each test builds its own
 * ShowBuilder desk, drives the show through its edit, live and patch parts, and reads the result
 * back through Content() and the layers.
 */
#include "tarvik/document/show.h"

#include <gtest/gtest.h>

#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/support/show_builder.h"

TEST(Show, StartsWithOnePageOneGroupAndOneTimeLine) {
    ShowBuilder desk(6);
    desk.show.NewShow();
    // The second call proves that a new show replaces the existing one: if it added to it, the
    // counts of one below would be two.
    desk.show.NewShow();
    const ShowContent &content = desk.show.Content();
    EXPECT_EQ(desk.show.UniverseCount(), 6);
    ASSERT_EQ(content.pages.Count(), 1);
    EXPECT_EQ(content.pages.At(0)->name, "Scenes");
    EXPECT_EQ(content.currentPage, content.pages.At(0));
    EXPECT_EQ(content.playingPage, content.pages.At(0));
    ASSERT_EQ(content.groups.Count(), 1);
    EXPECT_EQ(content.allFixturesGroup->name, "General");
    EXPECT_EQ(content.allFixturesGroup->triggers.shortCut, "F1");
    EXPECT_EQ(content.currentGroup, content.allFixturesGroup);
    ASSERT_EQ(content.timeLineSet.timeLines.size(), 1u);
    EXPECT_EQ(content.timeLineSet.timeLines[0].name, "New");
    EXPECT_EQ(content.timeLineSet.timeLines[0].length, 900000);
    // Channel 511 of universe 5 is the last one of six universes with 512 channels each, so the
    // layer has to cover the full range.
    EXPECT_EQ(desk.show.layers.liveEnable[5][511], 1);
}

TEST(Show, ANewShowStartsWithItsLightOnAndKeepsTheMemoryOfItsLevels) {
    ShowBuilder desk;
    desk.AddFixture(GenericProfile::Rgb, 2, 0);
    desk.show.edit.SetLiveLevel(2, 0, 99);
    // This level and the volume have to outlive NewShow, while live levels, marks, black out and
    // phasing go back to zero.
    desk.show.layers.inputLevels[1][7] = 3;
    desk.show.live.SetBlackOut(true);
    desk.show.live.SetPhasing(70);
    desk.show.live.SetVolume(30);
    // NewShow has to clear the levels in place. A new allocation would leave a holder of this
    // pointer with freed memory.
    const Levels *memory = desk.show.layers.liveLevels.data();

    desk.show.NewShow();
    EXPECT_EQ(desk.show.layers.liveLevels.data(), memory);
    EXPECT_EQ(desk.show.layers.liveLevels[2][0], 0);
    EXPECT_EQ(desk.show.layers.liveMarks[2][0], 0);
    EXPECT_EQ(desk.show.layers.inputLevels[1][7], 3);
    EXPECT_EQ(desk.show.Content().universeUsed[2], 0);
    EXPECT_FALSE(desk.show.live.blackOut);
    EXPECT_EQ(desk.show.live.phasing, 0);
    EXPECT_EQ(desk.show.live.volume, 30);
}

TEST(Show, AUniverseIsUsedWhileItHoldsAFixtureOrASingleChannel) {
    ShowBuilder desk;
    CFixture &fixture = desk.AddFixture(GenericProfile::Rgb, 1, 0);
    desk.AddFixture(GenericProfile::Rgb, 3, 0);
    // The default desk has universes 0 to 3, so 4 is out of range, like -1 and address 512. This
    // call alone makes universe 2 count as used.
    CFixture *record = desk.show.patch.GetChannelFixture(2, 10);
    EXPECT_EQ(desk.show.patch.GetChannelFixture(2, 10), record);
    EXPECT_EQ(desk.show.patch.GetChannelFixture(4, 0), nullptr);
    EXPECT_EQ(desk.show.patch.GetChannelFixture(-1, 0), nullptr);
    EXPECT_EQ(desk.show.patch.GetChannelFixture(0, 512), nullptr);
    const auto &used = desk.show.Content().universeUsed;
    EXPECT_EQ(used, std::vector<quint8>({0, 1, 1, 1}));

    desk.show.patch.DeleteFixtures({&fixture}, true, true);
    desk.show.UpdatePatch(false);
    // Universe 1 lost its only fixture, while universe 2 keeps its single channel record.
    EXPECT_EQ(used, std::vector<quint8>({0, 0, 1, 1}));
    EXPECT_EQ(desk.show.Content().addressFixtures[1][0], nullptr);
    // The fixture starts at address 0 and has three channels, so 2 is its last address and 3 is
    // free.
    EXPECT_NE(desk.show.Content().addressFixtures[3][2], nullptr);
    EXPECT_EQ(desk.show.Content().addressFixtures[3][3], nullptr);
}
