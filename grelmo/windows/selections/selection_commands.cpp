/*
 * Each function here ends in AnnounceSelection. It first brings the play selection and the slot
 * transition in the project's choices up to date and tells the windows last, so that they already
 * find the new state when they read it.
 */
#include "grelmo/windows/selections/selection_commands.h"

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/main_wnd.h"

void ChooseSelection(CMatrixSelection &selection) {
    GetProject()->choices.SetCurrentSelection(selection);
    AnnounceSelection();
}

void ChooseAreas(const SelectionAreas &areas) {
    CMatrixSelection &work = GetProject()->choices.WorkSelection();
    work.CopyAreas(areas);
    ChooseSelection(work);
}

void ChooseWholeSelection() {
    ChooseSelection(GetProject()->choices.WholeSelection());
}

void FollowMatrices() {
    // The selections have to follow the matrices before anybody is told.
    GetProject()->choices.UpdateSelections();
    AnnounceSelection();
}

void AnnounceSelection() {
    CCurrentChoices &choices = GetProject()->choices;
    choices.RefreshPlaySelection();
    choices.FollowSlotTransition();
    GetMapper().state.playStateChanged = true;  // remote controls show the scenes that play there
    GetMainWnd().Windows().ForEach(&CMapperWindow::SelectionChanged);
}
