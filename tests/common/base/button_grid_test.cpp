/*
 * Checks how many cells a button size takes, when two buttons collide and where PlaceButton finds
 * room. Placed works on a copy of the button and returns its new column and row.
 */
#include "common/base/button_grid.h"

#include <gtest/gtest.h>

namespace {

QPoint Placed(GridButton button, const std::vector<GridButton> &others, int columns, bool reset) {
    std::vector<const GridButton *> list;
    for (const GridButton &other : others) {
        list.push_back(&other);
    }
    PlaceButton(button, list, columns, reset);
    return {button.column, button.row};
}

}  // namespace

TEST(ButtonGrid, SizesAreThoseThatFilesStore) {
    EXPECT_EQ(ButtonCells(4), QSize(2, 3));
    EXPECT_EQ(ButtonCells(7), QSize(1, 3));
    EXPECT_EQ(ButtonCells(12), QSize(3, 1));
    EXPECT_EQ(ButtonCells(24), QSize(5, 5));
    // Sizes outside the table count as a single cell.
    EXPECT_EQ(ButtonCells(25), QSize(1, 1));
    EXPECT_EQ(ButtonCells(-1), QSize(1, 1));
    EXPECT_EQ(GetButtonSize(5, 40, 30), QSize(120, 60));
}

TEST(ButtonGrid, ButtonsTouchOnlyWhereTheirCellsMeet) {
    const GridButton wide{0, 0, 2};
    // Size 2 covers columns 0 and 1, so column 2 is the first free one. A button at column -1
    // collides with nothing.
    EXPECT_FALSE(ButtonCellsFree(wide, {1, 0, 0}));
    EXPECT_TRUE(ButtonCellsFree(wide, {2, 0, 0}));
    EXPECT_TRUE(ButtonCellsFree({-1, 0, 2}, {0, 0, 0}));
}

TEST(ButtonGrid, FindsTheFirstFreePlace) {
    EXPECT_EQ(Placed({}, {{0, 0, 3}}, 4, true), QPoint(2, 0));
    // It wraps to the column where it began.
    EXPECT_EQ(Placed({3, 0, 0}, {{3, 0, 0}, {3, 1, 0}}, 4, false), QPoint(3, 2));
    EXPECT_EQ(Placed({}, {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}}, 4, true), QPoint(0, 1));
    // A button five cells wide still gets a place in a grid of three columns.
    EXPECT_EQ(Placed({-1, -1, 24}, {{-1, -1, 0}}, 3, true), QPoint(0, 0));
}
