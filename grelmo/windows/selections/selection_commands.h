#pragma once

class CMatrixSelection;
struct SelectionAreas;

// Choosing where scenes play. All windows hear of it.

/// One of the project's list, or the work selection.
void ChooseSelection(CMatrixSelection &selection);
/// For areas that are in no list. The work selection gets a copy of them.
void ChooseAreas(const SelectionAreas &areas);
/// All matrices. What plays goes on.
void ChooseWholeSelection();
/// After matrices were moved or the cells have changed.
void FollowMatrices();
/// After the current selection has got other areas or another shape.
void AnnounceSelection();
