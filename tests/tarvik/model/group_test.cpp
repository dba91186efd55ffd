/*
 * Checks the lists that a CGroup keeps side by side: its fixtures, their cells, the selection, the
 * sub-groups and the preset configs. Sorting and removing must change them together, because cells
 * belong to a fixture by position and the other lists point to the same fixtures. Whether a
 * sub-group counts as selected is read from the fixtures' own cells.
 */
#include "tarvik/model/fixtures/group.h"

#include <gtest/gtest.h>

#include "tarvik/effects/matrix.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

struct GroupTest : testing::Test {
    ShowBuilder desk;
    CGroup group{"Group"};

    CFixture &Add(int universe, int address) {
        CFixture &fixture = desk.AddFixture(GenericProfile::Rgb, universe, address);
        group.AddFixture(fixture);
        return fixture;
    }
};

}  // namespace

TEST_F(GroupTest, SortsByPlaceAndKeepsTheCells) {
    CFixture *fixtures[] = {&Add(1, 0), &Add(0, 10), &Add(0, 2), &Add(0, 10)};
    group.fixtureCells[2] = {true};
    group.SortFixtures();
    // Sorted by universe, then address. The two at 0/10 keep the order in which they were added,
    // and the cells of index 2 move to index 0 with their fixture.
    EXPECT_EQ(group.fixtures, QVector<CFixture *>({fixtures[2], fixtures[1], fixtures[3], fixtures[0]}));
    EXPECT_EQ(group.fixtureCells[0], QVector<bool>({true}));
    // The last fixture of universe 0 starts at 10 and has three channels, so 13 is free. A
    // universe without fixtures starts at 0.
    EXPECT_EQ(group.NextFreeAddress(0), 13);
    EXPECT_EQ(group.NextFreeAddress(3), 0);
    EXPECT_EQ(group.UsedUniverseCount(), 2);
    EXPECT_EQ(CGroup("Empty").UsedUniverseCount(), 1);
}

TEST_F(GroupTest, ARemovedFixtureLeavesEverythingThatNamesIt) {
    CFixture &gone = Add(0, 0), &stays = Add(0, 3);
    group.selectedFixtures = {&gone, &stays};
    group.NewSubGroups({{"Both", {&gone, &stays}}, {"Single", {&gone}}});

    group.RemoveFixtures({&gone});
    EXPECT_EQ(group.fixtures, QVector<CFixture *>({&stays}));
    EXPECT_EQ(group.fixtureCells.size(), 1);
    EXPECT_EQ(group.selectedFixtures, QVector<CFixture *>({&stays}));
    EXPECT_EQ(group.subGroups.At(0)->fixtures.size(), 1u);
    // The sub-group stays, even with nothing left in it.
    EXPECT_TRUE(group.subGroups.At(1)->fixtures.empty());
}

TEST_F(GroupTest, SubGroupsAreMadeOnceButForTheSelection) {
    CFixture &a = Add(0, 0), &b = Add(0, 3);
    group.NewSubGroups({{"A", {&a}}, {"A again", {&a}}, {"Both", {&a, &b}}});
    // The same fixtures in another order still make the same sub-group, so the count stays at 2.
    group.NewSubGroups({{"Both again", {&b, &a}}});
    ASSERT_EQ(group.subGroups.Count(), 2);
    EXPECT_EQ(group.subGroups.At(1)->name, "Both");

    EXPECT_EQ(group.NewSubGroupFromSelection(), nullptr);
    group.selectedFixtures = {&a};
    a.SelectAllCells(true);
    ASSERT_NE(group.NewSubGroupFromSelection(), nullptr);
    // From a selection a new one is made although its like exists, which gives indexes 2 and 3.
    ASSERT_NE(group.NewSubGroupFromSelection(), nullptr);
    EXPECT_TRUE(group.IsSelection(group.subGroups.At(3)->fixtures));
    a.SelectAllCells(false);
    EXPECT_FALSE(group.IsSelection(group.subGroups.At(3)->fixtures));
    a.selectedCells = {true, true, false};
    // The cells asked for must all be selected, but others may be too: cell 1 is on, and cell 0
    // beside it does no harm. Below, cell 2 is missing.
    EXPECT_TRUE(group.IsSelection({{&a, {false, true, false}}})) << "the sub-group beside it is selected too";
    EXPECT_FALSE(group.IsSelection({{&a, {false, true, true}}}));
    a.SelectAllCells(false);

    group.subGroups.At(2)->place = {1, 0};
    // With two columns the first sub-group takes column 0 and the one placed by hand keeps column
    // 1, so the second moves on to the next row.
    group.PlaceSubGroups(2);
    EXPECT_EQ(group.subGroups.At(0)->place.column, 0);
    EXPECT_EQ(group.subGroups.At(1)->place.row, 1) << "the second place is taken";
    EXPECT_FALSE(group.RemoveSubGroup(4));
    EXPECT_TRUE(group.RemoveSubGroup(3));
}

TEST_F(GroupTest, KeepsItsSelectionWhileAnotherIsShown) {
    CFixture &fixture = Add(0, 0);
    fixture.SelectAllCells(true);
    group.StoreCells();
    fixture.SelectAllCells(false);
    group.RestoreCells();
    EXPECT_EQ(fixture.selectedCells, QVector<bool>{true});
}

TEST_F(GroupTest, PresetConfigsAreMadeOnDemand) {
    const CFixtureProfileData *profile = &desk.Profile(GenericProfile::Rgb);
    EXPECT_EQ(group.GetPresetConfig(nullptr, 1, 2), nullptr);
    PresetConfig *config = group.GetPresetConfig(profile, 1, 2);
    EXPECT_EQ(config->displayType, -1);
    // Asking again with the same numbers gives the same object, not a fresh one.
    EXPECT_EQ(group.GetPresetConfig(profile, 1, 2), config);
    EXPECT_NE(group.GetPresetConfig(profile, 2, 2), config);
    group.RemoveProfileConfigs(profile);
    EXPECT_TRUE(group.presetConfigs.empty());
}
