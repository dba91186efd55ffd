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
    EXPECT_EQ(group.fixtures, QVector<CFixture *>({fixtures[2], fixtures[1], fixtures[3], fixtures[0]}));
    EXPECT_EQ(group.fixtureCells[0], QVector<bool>({true}));
    EXPECT_EQ(group.NextFreeAddress(0), 13);
    EXPECT_EQ(group.NextFreeAddress(3), 0);
    EXPECT_EQ(group.UsedUniverseCount(), 2);
    EXPECT_EQ(CGroup("Empty").UsedUniverseCount(), 1);
}

TEST_F(GroupTest, ARemovedFixtureLeavesEverythingThatNamesIt) {
    CFixture &gone = Add(0, 0), &stays = Add(0, 3);
    gone.matrixId = 5;
    CMatrix matrix(gone.profile, 5, 1, 1);
    matrix.AddFixture(&gone, QRect(0, 0, 20, 20));
    group.AddMatrix(matrix);
    group.selectedFixtures = {&gone, &stays};
    CSubGroup *both = group.NewSubGroup({&gone, &stays});
    CSubGroup *single = group.NewSubGroup({&gone});

    group.RemoveFixture(gone, true);
    EXPECT_EQ(group.fixtures, QVector<CFixture *>({&stays}));
    EXPECT_EQ(group.fixtureCells.size(), 1);
    EXPECT_EQ(group.selectedFixtures, QVector<CFixture *>({&stays}));
    EXPECT_EQ(both->fixtures.size(), 1u);
    EXPECT_TRUE(single->fixtures.empty());
    EXPECT_EQ(group.matrices.size(), 1);
    EXPECT_EQ(group.emptiedMatrices, QVector<CMatrix *>({&matrix}));
}

TEST_F(GroupTest, SubGroupsAreMadeOnceButForTheSelection) {
    CFixture &a = Add(0, 0), &b = Add(0, 3);
    EXPECT_NE(group.NewSubGroup({&a}), nullptr);
    EXPECT_EQ(group.NewSubGroup({&a}), nullptr);
    ASSERT_NE(group.NewSubGroup({&a, &b}), nullptr);
    EXPECT_EQ(group.NewSubGroup({&b, &a}), nullptr);
    EXPECT_TRUE(group.subGroups.At(1)->Contains(*group.subGroups.At(0)));
    EXPECT_FALSE(group.subGroups.At(0)->Contains(*group.subGroups.At(1)));

    EXPECT_EQ(group.NewSubGroupFromSelection(), nullptr);
    group.selectedFixtures = {&a};
    a.SelectAllCells(true);
    ASSERT_NE(group.NewSubGroupFromSelection(), nullptr);
    ASSERT_NE(group.NewSubGroupFromSelection(), nullptr);
    EXPECT_TRUE(group.IsSelection(group.subGroups.At(3)->fixtures));
    a.SelectAllCells(false);
    EXPECT_FALSE(group.IsSelection(group.subGroups.At(3)->fixtures));

    group.PlaceSubGroup(0, 1, true);
    group.PlaceSubGroup(1, 1, true);
    group.PlaceSubGroup(99, 1, true);
    EXPECT_EQ(group.subGroups.At(1)->place.row, 1);
    EXPECT_FALSE(group.RemoveSubGroup(4));
    EXPECT_TRUE(group.RemoveSubGroup(3));
}

TEST_F(GroupTest, KeepsTheViewOfTheFixtures) {
    CFixture &fixture = Add(0, 0);
    fixture.AddGroupLayout({});
    fixture.SelectAllCells(true);
    group.StoreView(1, {3, 4}, {1, 2, 3, 4}, {{{50, 60}, 2, 1}}, {});
    EXPECT_EQ(fixture.GetGroupLayout(1).position, QPoint(50, 60));
    EXPECT_EQ(group.fixtureCells[0], fixture.selectedCells);
    group.commonPos = true;
    group.StoreView(1, {}, {}, {{{70, 80}, 1, 0}}, {});
    EXPECT_EQ(fixture.GetGroupLayout(0).position, QPoint(70, 80));
    EXPECT_EQ(fixture.GetGroupLayout(1).position, QPoint(50, 60));
}

TEST_F(GroupTest, PresetConfigsAreMadeOnDemand) {
    const CFixtureProfileData *profile = &desk.Profile(GenericProfile::Rgb);
    EXPECT_EQ(group.GetPresetConfig(nullptr, 1, 2), nullptr);
    PresetConfig *config = group.GetPresetConfig(profile, 1, 2);
    EXPECT_EQ(config->displayType, -1);
    EXPECT_EQ(group.GetPresetConfig(profile, 1, 2), config);
    EXPECT_NE(group.GetPresetConfig(profile, 2, 2), config);
    group.RemoveProfileConfigs(profile);
    EXPECT_TRUE(group.presetConfigs.empty());
}
