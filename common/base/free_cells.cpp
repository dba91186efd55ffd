/*
 * Keeps the taken cells sorted by row, then column, so that one lookup per row tells whether a
 * button fits. `PlaceNew` searches on from where the last button of the same size went.
 */
#include "common/base/free_cells.h"

void CFreeCells::Take(const GridButton &button) {
    if (button.column == -1 || button.row == -1) {
        return;
    }
    const QRect cells = GetButtonRect(button);
    for (int row = cells.top(); row <= cells.bottom(); ++row) {
        for (int column = cells.left(); column <= cells.right(); ++column) {
            taken.insert({row, column});
        }
    }
}

void CFreeCells::MoveOn(GridButton &button, int columns, int firstColumn) const {
    while (!IsFree(button)) {
        if (++button.column >= columns) {
            button.column = firstColumn;
            ++button.row;
        }
    }
}

void CFreeCells::PlaceNew(GridButton &button, int columns) {
    // A reference into the map: moving it also remembers the place for the next call.
    GridButton &place = last.try_emplace(button.size, GridButton{0, 0, button.size}).first->second;
    MoveOn(place, columns, 0);
    Take(place);
    button.column = place.column;
    button.row = place.row;
}

bool CFreeCells::IsFree(const GridButton &button) const {
    const QRect cells = GetButtonRect(button);
    for (int row = cells.top(); row <= cells.bottom(); ++row) {
        const auto next = taken.lower_bound({row, cells.left()});
        // The first taken cell from the left edge on blocks only if it lies within the button's
        // columns in this row.
        if (next != taken.end() && *next <= std::pair(row, cells.right())) {
            return false;
        }
    }
    return true;
}
