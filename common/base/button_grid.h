#pragma once

#include <QRect>
#include <QSize>
#include <QString>
#include <vector>

/// A button on a grid of cells.
struct GridButton {
    int column = -1, row = -1;  // -1 while it has no place
    int size = 0;               // a number that files store, see ButtonCells
};

/// The columns and rows that a size takes; 1 x 1 for an unknown one.
QSize ButtonCells(int size);
/// The same in pixels, or in whatever a cell measures.
QSize GetButtonSize(int size, int cellWidth, int cellHeight);
/// The cells that the button covers.
QRect GetButtonRect(const GridButton &button);
/// True when the placed button leaves the cells of the other one free, or has no place yet.
bool ButtonCellsFree(const GridButton &placed, const GridButton &button);

/// Moves the button to the first free place: to the right, then down, beginning at its own cell or, with `reset`, at
/// the first one. A wide button may reach past the last column. A button needn't be taken out of the others.
void PlaceButton(GridButton &button, const std::vector<const GridButton *> &others, int columns, bool reset);
