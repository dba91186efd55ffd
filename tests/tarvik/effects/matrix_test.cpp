/*
 * Checks how CMatrix turns fixtures placed on a grid into cells, and how it finds the fixture and
 * beam of a cell and the way back. The test class supplies two profiles, and Fill places fixtures
 * and then calls UpdateFixtureOrder. Tests that add fixtures by hand make that call themselves
 * before they ask for order, cells or the channel range. Positions come in two units: rects and
 * GetFixturePos go in steps of kCellSize, while FindCell and GetFixturePixelPos count single
 * cells.
 */
#include "tarvik/effects/matrix.h"

#include <gtest/gtest.h>

#include "common/profiles/channel_types.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

constexpr int kCell = CMatrix::kCellSize;

class Matrix : public testing::Test {
protected:
    // Members are set up in the order of their declaration, so `desk` has to stand before `single`
    // and `bar`, whose initialisers use it.
    ShowBuilder desk;
    CFixtureProfileData &single = desk.Profile(GenericProfile::Rgb);
    /// Three cells side by side, each with a colour channel of its own.
    CFixtureProfileData &bar = MakeBar();

    // Runs while the members are still being set up, so it may use `desk` but not `bar`, which is
    // bound to its result.
    CFixtureProfileData &MakeBar() {
        CProfile profile;
        for (int i = 0; i < 3; ++i) {
            // Beam i lies in column i of row 0 and the channel below names just that beam, so
            // channel, beam and column share one number.
            profile.beams.emplace_back(i, 0);
            auto channel = std::make_unique<CProfileChannel>();
            channel->type = ChannelType::Red;
            channel->beams = {i};
            profile.modes[0].Append(std::move(channel));
        }
        // Has to follow the loop, since the extent depends on the beams listed there.
        profile.UpdateBeamExtent();
        return desk.AddProfile(profile);
    }
    /// Fixtures next to each other, row by row; `order` says which place is added first.
    void Fill(CMatrix &matrix, const std::vector<int> &order) {
        // A profile without beams counts as one cell wide; otherwise its rects would be empty and
        // all start at x = 0.
        const int beams = std::max(int(matrix.profile->beams.size()), 1);
        for (int place : order) {
            // Place 5 among three columns of three-beam bars is column 2, row 1. With a cell size
            // of 20 its rect starts at x = 2 * 3 * 20 = 120 and y = 20.
            const QRect rect(place % matrix.columns * beams * kCell, place / matrix.columns * kCell, beams * kCell,
                             kCell);
            // The address is ten times the place, so a fixture tells where it belongs, whatever
            // the order of adding.
            matrix.AddFixture(&desk.AddFixture(*matrix.profile, 0, place * 10), rect);
        }
        matrix.UpdateFixtureOrder();
    }
};

}  // namespace

TEST_F(Matrix, FixturesAreOrderedRowByRow) {
    CMatrix matrix(&single, 1, 4, 2);
    Fill(matrix, {7, 2, 5, 0, 1, 6, 3, 4});
    EXPECT_EQ(QSize(matrix.width, matrix.height), QSize(4, 2));
    for (int i = 0; i < 8; ++i) {
        EXPECT_EQ(matrix.fixtures[size_t(i)].key, i);
        EXPECT_EQ(matrix.fixtures[size_t(i)].fixture->Address(), i * 10);
        EXPECT_EQ(matrix.GetFixturePixelPos(i, 0), QPoint(i % 4, i / 4));
        EXPECT_EQ(matrix.FindCell(i % 4, i / 4).fixture, i);
    }
    // Row 2 lies below the last one; -1 in both parts marks a cell without a fixture.
    EXPECT_EQ(matrix.FindCell(0, 2).fixture, -1);
    EXPECT_EQ(matrix.FindCell(0, 2).beam, -1);
    EXPECT_EQ(matrix.GetFixturePos(matrix.fixtures[6].fixture), QPoint(40, 20));
    // A null fixture gives the origin, the same answer as for one at the top left.
    EXPECT_EQ(matrix.GetFixturePos(nullptr), QPoint());

    // Two on the same place stay as they were listed.
    CFixture &first = desk.AddFixture(single, 1, 9), &second = desk.AddFixture(single, 1, 0);
    CMatrix stacked(&single, 2, 1, 1);
    stacked.AddFixture(&first, QRect(0, 0, kCell, kCell));
    stacked.AddFixture(&second, QRect(0, 0, kCell, kCell));
    stacked.UpdateFixtureOrder();
    // The first has address 9 and the second 0, so ordering by address would swap them.
    EXPECT_EQ(stacked.fixtures[0].fixture, &first);
}

TEST_F(Matrix, CellsBelongToBeams) {
    CMatrix matrix(&bar, 1, 2, 1);
    Fill(matrix, {0, 1});
    EXPECT_EQ(QSize(matrix.width, matrix.height), QSize(6, 1));
    for (int x = 0; x < 6; ++x) {
        // Cell 4, for example, belongs to fixture 4 / 3 = 1 and there to beam 4 % 3 = 1.
        const CMatrix::Cell cell = matrix.FindCell(x, 0);
        EXPECT_EQ(cell.fixture, x / 3);
        EXPECT_EQ(cell.beam, x % 3);
        EXPECT_EQ(matrix.GetFixturePixelPos(x / 3, x % 3), QPoint(x, 0));
        EXPECT_EQ(matrix.GetChannelCell(x / 3, *bar.Mode()->At(x % 3)), x);
    }
    CProfileChannel shared;
    // A channel that names no beam gets the first cell of its fixture, 1 * 3 = 3. Beam 99, which
    // the profile doesn't have, falls back to the same cell.
    EXPECT_EQ(matrix.GetChannelCell(1, shared), 3);
    shared.beams = {99};
    EXPECT_EQ(matrix.GetChannelCell(1, shared), 3);
}

TEST_F(Matrix, TheRangeOfChannelsReachesOverUniverses) {
    CMatrix matrix(&desk.AddProfile({ChannelType::Red, ChannelType::Green, ChannelType::Blue, ChannelType::White}), 1,
                   2, 1);
    matrix.AddFixture(&desk.AddFixture(*matrix.profile, 1, 10), QRect(0, 0, kCell, kCell));
    matrix.AddFixture(&desk.AddFixture(*matrix.profile, 0, 500), QRect(kCell, 0, kCell, kCell));
    matrix.UpdateFixtureOrder();
    // The universe counts before the address, so 0/500 is the low end although 500 is more than
    // 13. The high end is the last of four channels from 10 on, 10 + 4 - 1 = 13.
    EXPECT_EQ(std::make_pair(matrix.lowUniverse, matrix.lowAddress), std::make_pair(0, 500));
    EXPECT_EQ(std::make_pair(matrix.highUniverse, matrix.highAddress), std::make_pair(1, 13));
}

TEST_F(Matrix, ASelectionIsAMatrixOfItsOwn) {
    CMatrix matrix(&bar, 7, 3, 2);
    Fill(matrix, {0, 1, 2, 3, 4, 5});
    EXPECT_FALSE(matrix.CreateSelectionMatrix());  // nothing
    for (int place : {1, 5}) {
        // One selected cell out of three is enough to bring in the whole fixture.
        matrix.fixtures[size_t(place)].fixture->selectedCells = {false, true, false};
    }
    const std::unique_ptr<CMatrix> part = matrix.CreateSelectionMatrix();
    ASSERT_TRUE(part);
    EXPECT_EQ(part->id, 7);
    EXPECT_EQ(QSize(part->columns, part->rows), QSize(2, 2));
    EXPECT_EQ(QSize(part->width, part->height), QSize(6, 2));
    // All in the rectangle around the selected ones.
    ASSERT_EQ(part->fixtures.size(), 4u);
    // Places 1 and 5 span columns 1 to 2 and rows 0 to 1, which takes in places 2 and 4 as well.
    EXPECT_EQ(part->fixtures[0].fixture, matrix.fixtures[1].fixture);
    EXPECT_EQ(part->fixtures[3].fixture, matrix.fixtures[5].fixture);
    // Positions count from the new corner: place 5 was at x = 120 and moves left by one bar, 60,
    // while y stays at 20.
    EXPECT_EQ(part->fixtures[3].rect.topLeft(), QPoint(60, 20));

    for (const CMatrix::Entry &entry : matrix.fixtures) {
        entry.fixture->SelectAllCells(true);
    }
    // A full selection gives null just as an empty one does, so IsWholeSelected is what tells them
    // apart.
    EXPECT_TRUE(matrix.IsWholeSelected());
    EXPECT_FALSE(matrix.CreateSelectionMatrix());  // the matrix itself
}

TEST_F(Matrix, SizesFromDamagedFilesAreHarmless) {
    // Two billion columns of three cells would be 6000000000, more than an int holds, so the width
    // only has to stay at 0 or above. A negative number of rows counts as none.
    CMatrix matrix(&bar, 1, 2000000000, -5);
    EXPECT_GE(matrix.width, 0);
    EXPECT_EQ(matrix.height, 0);
    matrix.AddFixture(&desk.AddFixture(bar, 0, 0), QRect(2000000000, 2000000000, 0, 0));
    matrix.UpdateFixtureOrder();
    EXPECT_EQ(matrix.GetChannelCell(0, *bar.Mode()->At(2)), 0);
    // The matrix was given no layouts under these numbers; the three calls only have to return.
    matrix.RemoveGroupLayout(-1);
    matrix.RemoveGroupLayout(3);
    matrix.SetGroupLayout(3, {});
    // Without a profile a column is one cell wide.
    EXPECT_EQ(CMatrix(nullptr, 1, 3, 2).width, 3);
}
