/*
 * Copies scenes, moves them to other pages, and asks the user what is needed for that. The show
 * goes on during a question, so a copy is taken before its name is asked, and pages are looked up
 * again before they are changed. Each finished change is counted in showChanges and followed by a
 * new layout of the buttons. The offset dialog stays open between calls, so selection changes,
 * vanishing scenes and a closing show are passed on to it.
 */
#include "tarvik/windows/pages/scene_copies.h"

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/dialogs/add_scene_dlg.h"
#include "tarvik/windows/pages/dialogs/offset_scene_dlg.h"
#include "tarvik/windows/pages/page_wnd.h"

namespace {

bool MayAdd() {
    return GetMainWnd().Lock().CheckLock(kLockAddButtons);
}

// Without this a button would bring along the column and row it had before.
void TakePlace(ButtonLook &look) {
    look.column = look.row = -1;
}

std::unique_ptr<CScene> Copy(const CScene &scene) {
    auto copy = std::make_unique<CScene>(scene, CScene::PlaySettings | CScene::Steps);
    copy->releaseScenes = scene.releaseScenes;
    return copy;
}

// The page becomes the owner; the reference lets AddShifted go on changing the copy.
CScene &AddCopy(std::unique_ptr<CScene> copy, CPage &page) {
    TakePlace(copy->button);
    copy->KeepLinksAmong(page.scenes);
    return *page.scenes.Append(std::move(copy));
}

}  // namespace

// The name goes in as the suggestion and is left unchanged when the user cancels.
bool CSceneCopies::AskName(QString &name) const {
    const CModalGuard guard;
    CAddSceneDlg dialog(name, &window);
    if (dialog.exec() != QDialog::Accepted) {
        return false;
    }
    name = dialog.Name();
    return true;
}

void CSceneCopies::Duplicate(const CScene &scene, CPage &page) {
    // The show goes on while the user types: the scene may have ended then.
    auto copy = Copy(scene);
    // The page is searched by its address, and only after the dialog; a negative index means it
    // has gone, and the copy is dropped.
    if (!MayAdd() || !AskName(copy->name) || GetShow()->Content().pages.IndexOf(&page) < 0) {
        return;
    }
    AddCopy(std::move(copy), page);
    GetDesk().state.showChanges.Add();
    GetDesk().ViewsOutdated(View::PageButtons);
}

void CSceneCopies::Duplicate(const CEffectScene &scene) {
    auto copy = std::make_unique<CEffectScene>(scene, CScene::PlaySettings | CScene::Steps);
    if (!MayAdd() || !AskName(copy->name)) {
        return;
    }
    TakePlace(copy->button);
    GetShow()->Content().effectScenes.Append(std::move(copy));
    GetDesk().state.showChanges.Add();
    window.LayoutButtons();
}

void CSceneCopies::MoveTo(CScene &scene, CPage &page) {
    CShow &show = *GetShow();
    if (!GetMainWnd().Lock().CheckLock(kLockMoveButtons)) {
        return;
    }
    // Collects names, so the question lists who refers to the scene. Without any, nothing is
    // asked.
    QStringList linked;
    for (const CScene *other : show.pages.ScenesLinkedTo(scene)) {
        linked += other->name;
    }
    if (!linked.isEmpty() && !AskToRemove(&window, NameThings(Translate(Text::JumpsAndReleaseLists), linked))) {
        return;
    }
    // The show has gone on meanwhile.
    if (!show.pages.PageOf(scene) || show.Content().pages.IndexOf(&page) < 0 || show.playback.IsScenePlaying(&scene)) {
        return;
    }
    TakePlace(scene.button);
    show.pages.MoveSceneToPage(scene, page);
    GetMainWnd().Windows().ForEach(&CDeskWindow::SceneRenamed, scene);  // windows name its page too
    GetDesk().state.showChanges.Add();
    window.LayoutButtons();
}

void CSceneCopies::AskOffset(CScene &scene) {
    // One dialog at a time: further calls do nothing while it is open.
    if (offsetDialog || !MayAdd()) {
        return;
    }
    offsetDialog = new COffsetSceneDlg(scene, &window);
    offsetDialog->setAttribute(Qt::WA_DeleteOnClose);
    // Qt deletes a closed dialog later, from the event loop, so it can still be read here.
    QObject::connect(offsetDialog, &QDialog::accepted, &window, [this] { AddShifted(*offsetDialog); });
    offsetDialog->show();
    offsetDialog->raise();
    offsetDialog->activateWindow();  // window managers leave the keyboard where it is when a tool window opens
}

void CSceneCopies::AddShifted(const COffsetSceneDlg &dialog) {
    CPage &page = *GetShow()->Content().currentPage;
    const CScene &scene = dialog.Scene();
    // The page is the one current at this moment. If the user has switched away from the scene's
    // page, nothing is added.
    if (page.scenes.IndexOf(&scene) < 0 || scene.steps.IsEmpty()) {
        return;
    }
    AddCopy(Copy(scene), page).OffsetScene(dialog.Source(), dialog.Target());
    GetDesk().state.showChanges.Add();
    GetDesk().ViewsOutdated(View::PageButtons);
}

void CSceneCopies::SelectionChanged() {
    if (offsetDialog) {
        offsetDialog->FillTarget();
    }
}

void CSceneCopies::SceneGone(const CScene &scene) {
    if (offsetDialog && &offsetDialog->Scene() == &scene) {
        // Closing counts as rejecting, so no shifted copy is made.
        offsetDialog->close();
    }
}

void CSceneCopies::ShowClosing() {
    // Deleted at once, since it refers to a scene of the show that is closing.
    delete offsetDialog;
}
