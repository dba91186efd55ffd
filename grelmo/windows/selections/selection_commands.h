#pragma once

class CMatrixSelection;

// Choosing where scenes play. All windows hear of it.

/// One of the project's list, or the work selection.
void ChooseSelection(CMatrixSelection &selection);
/// The areas on which something plays.
void ChoosePlaySlot(int slot);
/// All matrices. What plays goes on.
void ChooseWholeSelection();
/// After matrices were moved or the cells have changed.
void FollowMatrices();
/// After the current selection has got other areas or another shape.
void AnnounceSelection();
