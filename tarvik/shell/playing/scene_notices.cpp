/*
 * Spreads the news that a scene or a command on a page has changed. The three scene notices share
 * Tell, which informs windows and remote clients and marks the playing state as changed. Start and
 * ending also switch the output of the scene's start trigger.
 */
#include "tarvik/shell/playing/scene_notices.h"

#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/links/remote_link.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"

void CSceneNotices::SceneStarted(CPage &page, CScene &scene) {
    Tell(&CDeskWindow::SceneStarted, page, scene);
    GetMainWnd().Feedback().SendTriggerOutput(scene.triggers[CScene::StartTrigger], true);
}

void CSceneNotices::SceneEnding(CPage &page, CScene &scene) {
    Tell(&CDeskWindow::SceneEnding, page, scene);
    // The lamp goes out when the scene begins to end; SceneEnded sends nothing more to it.
    GetMainWnd().Feedback().SendTriggerOutput(scene.triggers[CScene::StartTrigger], false);
}

void CSceneNotices::SceneEnded(CPage &page, CScene &scene) {
    Tell(&CDeskWindow::SceneEnded, page, scene);
}

void CSceneNotices::Tell(void (CDeskWindow::*notice)(CPage &, CScene &), CPage &page, CScene &scene) {
    // The notice is a pointer to a member of CDeskWindow, called on the windows with the same page
    // and scene.
    windows.ForEach(notice, page, scene);
    remote.ScenesChanged();
    GetDesk().state.playingChanged = true;
    if (GetOptions()->autoSave) {  // the file keeps what plays, but nobody is asked about what keys and remotes do
        GetDesk().state.showChanges.AddPassing();
    }
}

void CSceneNotices::CommandRun(CPage &page, CTriggerButtonData &button, bool on) {
    // Doesn't go through Tell, as there is no scene to pass; the playing state isn't marked
    // either.
    windows.ForEach(&CDeskWindow::CommandRun, page, button, on);
    remote.ScenesChanged();
    GetMainWnd().Feedback().SendTriggerOutput(button.triggers, on);
}
