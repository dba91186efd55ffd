/*
 * Notes a change of the project, then tells the windows about it.
 */
#include "grelmo/windows/main_wnd.h"

#include "grelmo/project/access.h"

void CMainWnd::SetModified() {
    GetMapper().state.changes.Add();
    windows.ForEach(&CMapperWindow::ProjectEdited);
}
