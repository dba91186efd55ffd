/*
 * Swaps the open show for a new or a loaded one, between two calls to every desk window:
 * ShowClosing while the old content is still there, ShowLoaded when the new one is in place. The
 * other methods have empty bodies or return a fixed value.
 */
#include "tarvik/shell/show_files.h"

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"

CShowFiles::CShowFiles(QWidget &mainWindow, CDeskWindows &deskWindows, CDeviceManager &deviceManager,
                       CMainActions &mainActions, CTicker &deskTicker)
    : window(mainWindow), windows(deskWindows), devices(deviceManager), actions(mainActions), ticker(deskTicker) {}
void CShowFiles::OnNew() {}
void CShowFiles::OnOpen() {}
void CShowFiles::OnSave() {}
void CShowFiles::OnSaveAs() {}
void CShowFiles::NewShow() {
    windows.ForEach(&CDeskWindow::ShowClosing);
    GetShow()->NewShow();
    windows.ForEach(&CDeskWindow::ShowLoaded);
}
void CShowFiles::OpenShow(const QString &path) {
    windows.ForEach(&CDeskWindow::ShowClosing);
    // The result is kept, not acted on yet: the windows have had ShowClosing and need their
    // ShowLoaded after a failed load too.
    const bool opened = GetShow()->LoadFromFile(path).ok;
    windows.ForEach(&CDeskWindow::ShowLoaded);
    // After a failure showPath keeps its old value and no saved scene starts.
    if (opened) {
        GetDesk().state.showPath = path;
        GetShow()->StartSavedScenes();
    }
}
bool CShowFiles::SaveShow() {
    return {};
}
void CShowFiles::AutoSave() {}
void CShowFiles::OpenFromOutside(const QString &) {}
bool CShowFiles::AskSaveChanges() {
    return true;
}
bool CShowFiles::CanReplaceShow() {
    return {};
}
void CShowFiles::SetShowFile(const QString &) {}
void CShowFiles::ReportUniverseChange() {}
void CShowFiles::Replace(const QString &) {}
void CShowFiles::AddRecentFile(const QString &) {}
void CShowFiles::FillRecentFiles() {}
