#pragma once

#include <map>
#include <set>
#include <utility>

#include "common/base/button_grid.h"

/// Finds free places on a grid of buttons. It knows the cells that are taken: asking thousands of buttons for each cell
/// would take minutes.
class CFreeCells {
public:
    /// A button without a place takes none.
    void Take(const GridButton &button);
    /// Moves the button on to the next free place: to the right, then down, where each row begins at `firstColumn`.
    void MoveOn(GridButton &button, int columns, int firstColumn) const;
    /// Gives a new button the first free place of all, and takes it.
    void PlaceNew(GridButton &button, int columns);

private:
    bool IsFree(const GridButton &button) const;

    std::set<std::pair<int, int>> taken;  // row and column
    std::map<int, GridButton> last;       // the last new one of each size: nothing before it becomes free again
};
