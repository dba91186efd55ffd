#include "grelmo/windows/selections/selection_commands.h"

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/main_wnd.h"

void ChooseSelection(CMatrixSelection &selection) {
    GetProject()->choices.SetCurrentSelection(selection);
    AnnounceSelection();
}

void ChoosePlaySlot(int slot) {
    GetProject()->choices.SetCurrentPlaySlot(slot);
    AnnounceSelection();
}

void ChooseWholeSelection() {
    ChooseSelection(GetProject()->choices.WholeSelection());
}

void FollowMatrices() {
    GetProject()->choices.UpdateSelections();
    AnnounceSelection();
}

void AnnounceSelection() {
    CCurrentChoices &choices = GetProject()->choices;
    choices.RefreshPlaySelection();
    choices.FollowSlotTransition();
    GetMapper().state.playStateChanged = true;  // remote controls show the scenes of the current slot
    GetMainWnd().Windows().ForEach(&CMapperWindow::SelectionChanged);
}
