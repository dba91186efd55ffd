/*
 * Checks how a grid of equal fixtures gets its DMX positions, which count on through the
 * universes, so that universe 1 begins at 512. Each test builds a layout from channels, start,
 * limit, columns and rows, changes it and mostly compares the whole grid through Positions. Where
 * one layout goes through several calls, later expectations rest on the earlier ones. Cells are
 * named by their rank in order of position, not by their place on the grid.
 */
#include "tarvik/document/patching/matrix_layout.h"

#include <gtest/gtest.h>

namespace {

constexpr int kFourUniverses = 4 * kUniverseChannels;

/// The positions on the grid, row by row; -1 for an empty place.
std::vector<int> Positions(const CMatrixLayout &matrix) {
    std::vector<int> positions;
    for (int place = 0; place < matrix.Columns() * matrix.Rows(); ++place) {
        const int cell = matrix.CellAt({place % matrix.Columns(), place / matrix.Columns()});
        positions.push_back(cell < 0 ? -1 : matrix.Cells()[size_t(cell)].position);
    }
    return positions;
}

using List = std::vector<int>;

// With three channels from 504, a third fixture would take 510 to 512 and cross the border, so it
// begins at 512. The limit itself is no longer usable: at 11 a fourth fixture would need 9 to 11
// and gets no place.
TEST(MatrixLayout, FixturesKeepToTheirUniverseAndEndBeforeTheLimit) {
    const struct {
        int channels, start, limit;
        List expected;
    } cases[] = {
        {3, 504, kFourUniverses, {504, 507, 512, 515}},
        {4, 502, kFourUniverses, {502, 506, 512, 516}},
        {3, 510, kFourUniverses, {512, 515, 518, 521}},
        {3, 0, 9, {0, 3, 6, -1}},  // another fixture begins at 9
        {3, 0, 11, {0, 3, 6, -1}},
        {4, 504, 512, {504, 508, -1, -1}},  // the last universe ends
        {3, 509, 512, {509, -1, -1, -1}},
    };
    for (const auto &row : cases) {
        const CMatrixLayout matrix(row.channels, row.start, row.limit, 2, 2);
        EXPECT_EQ(Positions(matrix), row.expected) << row.start << " to " << row.limit;
        EXPECT_EQ(matrix.LastUniverse(), (row.limit - 1) / kUniverseChannels);
    }
    EXPECT_EQ(CMatrixLayout(3, 0, 100, 1, 1).FirstAddresses().last(), 97);
    EXPECT_EQ(CMatrixLayout(3, 0, 2000, 1, 1).FirstAddresses().size(), 510);
}

TEST(MatrixLayout, TheWindowOfChannelsHoldsInEveryUniverse) {
    CMatrixLayout matrix(4, 0, 2 * kUniverseChannels, 3, 2);
    matrix.SetFirstAddress(10);
    EXPECT_EQ(matrix.FixturesPerUniverse(), 125);
    EXPECT_EQ(matrix.LastAddress(), 509);
    matrix.SetFixturesPerUniverse(2);
    EXPECT_EQ(matrix.CountCapacity(), 4);
    // The size stays the same, but this lays the grid out anew: two fixtures per universe, the
    // second pair from 512 + 10.
    matrix.Resize(3, 2, false);
    EXPECT_EQ(Positions(matrix), (List{10, 14, 522, 526, -1, -1}));
}

TEST(MatrixLayout, EveryOrderBeginsInItsCorner) {
    // The lines are rows, rows in a snake, columns and columns in a snake; within each, the 0
    // moves through the four corners.
    const List expected[MatrixOrder::kCount] = {
        {0, 1, 2, 3, 4, 5}, {3, 4, 5, 0, 1, 2}, {2, 1, 0, 5, 4, 3}, {5, 4, 3, 2, 1, 0},
        {0, 1, 2, 5, 4, 3}, {5, 4, 3, 0, 1, 2}, {2, 1, 0, 3, 4, 5}, {3, 4, 5, 2, 1, 0},
        {0, 2, 4, 1, 3, 5}, {1, 3, 5, 0, 2, 4}, {4, 2, 0, 5, 3, 1}, {5, 3, 1, 4, 2, 0},
        {0, 3, 4, 1, 2, 5}, {1, 2, 5, 0, 3, 4}, {4, 3, 0, 5, 2, 1}, {5, 2, 1, 4, 3, 0},
    };
    CMatrixLayout matrix(1, 0, kFourUniverses, 3, 2);
    for (int order = 0; order < MatrixOrder::kCount; ++order) {
        matrix.ApplyOrder(MatrixOrder::FromNumber(order), {}, {});
        EXPECT_EQ(Positions(matrix), expected[order]) << order;
    }
}

TEST(MatrixLayout, AnOrderForSomeCellsGivesNoAddressTwice) {
    CMatrixLayout matrix(3, 30, kFourUniverses, 3, 2);
    // The chosen cells take 30 and 33; the one that held 33 gets 39, which cell 3 gave up.
    matrix.ApplyOrder({}, {0, 3}, {});
    EXPECT_EQ(Positions(matrix), (List{30, 39, 36, 33, 42, 45}));
    matrix.ApplyOrder({}, {4, 5}, 1);
    EXPECT_EQ(Positions(matrix), (List{30, 39, 36, 33, 512, 515}));
    matrix.ApplyOrder({}, {5}, 0);
    EXPECT_EQ(Positions(matrix), (List{515, 39, 36, 33, 512, 30})) << "what lies before the start belongs to others";

    CMatrixLayout loose(3, 0, kFourUniverses, 3, 1);
    MatrixPlan plan = loose.Plan();
    plan.cells[1].position = 4;
    plan.cells[2].position = 8;
    loose.SetPlan(plan);
    // Cell 2 goes to 3 to 5 and so overlaps the middle one at 4 to 6, which moves on to 6.
    loose.ApplyOrder({}, {0, 2}, {});
    EXPECT_EQ(Positions(loose), (List{0, 6, 3})) << "the middle one was half in the way";
}

TEST(MatrixLayout, CellsAreRemovedAddedAndMoved) {
    CMatrixLayout matrix(3, 0, 12, 3, 2);
    EXPECT_FALSE(matrix.AddCells({{2, 1}})) << "no address is left";
    matrix.RemoveCells({1});
    // The first place is taken and is passed over; the other gets the freed address 3, which makes
    // it cell 1 from here on.
    EXPECT_TRUE(matrix.AddCells({{0, 0}, {2, 1}}));
    EXPECT_EQ(Positions(matrix), (List{0, -1, 6, 9, -1, 3}));

    EXPECT_FALSE(matrix.MoveCells({0, 2}, {1, 0})) << "one would leave the grid";
    EXPECT_FALSE(matrix.MoveCells({0}, {0, 1})) << "another lies there";
    EXPECT_TRUE(matrix.MoveCells({0, 3}, {1, 0}));
    EXPECT_EQ(Positions(matrix), (List{-1, 0, 6, -1, 9, 3}));

    // The kept places stay as they are, the empty one too; only the new fourth column is filled,
    // with the lowest free address.
    matrix.Resize(4, 1, true);
    EXPECT_EQ(Positions(matrix), (List{-1, 0, 6, 3}));
    matrix.ResetLayout();
    EXPECT_EQ(Positions(matrix), (List{0, 3, 6, 9}));
    matrix.ResetLayout();
    EXPECT_EQ(Positions(matrix), (List{0, -1, -1, -1}));
}

}  // namespace
