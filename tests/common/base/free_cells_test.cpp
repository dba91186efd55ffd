/*
 * Places new buttons one after another: each gets the first free place, row by row, where its size
 * fits. A small one still fills a gap that larger ones left.
 */
#include "common/base/free_cells.h"

#include <gtest/gtest.h>

TEST(FreeCells, NewButtonsFillTheFirstFreePlacesOfTheirSize) {
    CFreeCells cells;
    cells.Take({0, 0, 3});
    cells.Take({-1, -1, 24});
    const struct {
        int size;
        QPoint place;
    } cases[] = {{0, {2, 0}}, {3, {3, 0}}, {3, {0, 2}}, {0, {2, 1}}, {0, {2, 2}}, {0, {3, 2}}};
    for (const auto &row : cases) {
        GridButton button{-1, -1, row.size};
        cells.PlaceNew(button, 4);
        EXPECT_EQ(QPoint(button.column, button.row), row.place);
    }
}
