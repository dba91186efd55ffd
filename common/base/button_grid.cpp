/*
 * Turns size numbers into cells and finds places for buttons on a grid. All the functions get a
 * button's extent from the one table of sizes, so overlap tests and placing agree with what is
 * drawn.
 */
#include "common/base/button_grid.h"

#include <array>

#include "common/base/free_cells.h"

namespace {

struct Cells {
    int columns, rows;
};

// By size number; files store the number.
constexpr std::array<Cells, 25> kSizes{{{1, 1}, {1, 2}, {2, 1}, {2, 2}, {2, 3}, {3, 2}, {3, 3}, {1, 3}, {1, 4},
                                        {1, 5}, {2, 4}, {2, 5}, {3, 1}, {3, 4}, {3, 5}, {4, 1}, {4, 2}, {4, 3},
                                        {4, 4}, {4, 5}, {5, 1}, {5, 2}, {5, 3}, {5, 4}, {5, 5}}};

}  // namespace

QSize ButtonCells(int size) {
    // Numbers come from files, so an unknown one mustn't reach the table.
    if (size < 0 || size >= int(kSizes.size())) {
        return {1, 1};
    }
    return {kSizes[size_t(size)].columns, kSizes[size_t(size)].rows};
}

QSize GetButtonSize(int size, int cellWidth, int cellHeight) {
    const QSize cells = ButtonCells(size);
    return {cells.width() * cellWidth, cells.height() * cellHeight};
}

// Size 4 is 2 x 3, so at column 3 and row 1 it covers columns 3 to 4 and rows 1 to 3.
QRect GetButtonRect(const GridButton &button) {
    return {QPoint(button.column, button.row), ButtonCells(button.size)};
}

bool ButtonCellsFree(const GridButton &placed, const GridButton &button) {
    // Buttons that merely touch share no cell and don't intersect.
    return placed.column == -1 || placed.row == -1 || !GetButtonRect(placed).intersects(GetButtonRect(button));
}

void PlaceButton(GridButton &button, const std::vector<const GridButton *> &others, int columns, bool reset) {
    if (reset) {
        button.column = button.row = 0;
    }
    CFreeCells cells;
    for (const GridButton *other : others) {
        // Compared by address, so the button's present cells don't block its own search.
        if (other != &button) {
            cells.Take(*other);
        }
    }
    cells.MoveOn(button, columns, button.column);
}
