/*
 * Carries out what the file commands want done to the project: save, read, clear, or make a new
 * one from the user's choices. Both ways to a new project go through Replace, which has the
 * windows let go, makes the change and then has them load the result. Reading follows the same
 * order, with the farewell handed to the file code as a callback. The change count is kept out of
 * Replace and set by its callers where needed.
 */
#include "grelmo/shell/files/filed_project.h"

#include <QFileInfo>
#include <QScopedValueRollback>

#include "common/widgets/modal_boxes.h"
#include "common/windows/shell/shell_faces.h"
#include "grelmo/project/access.h"
#include "grelmo/project/layout/wiring.h"
#include "grelmo/project/playing/scene_renderer.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/shell/frame/main_actions.h"
#include "grelmo/shell/tick_runner.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/project/project_settings_dlg.h"

namespace {

void EmptyProject(CProject &project, bool keepsScenes, bool keepsTransitions) {
    ProjectContent &content = project.content;
    project.playback.Clear();  // while the lists still have what plays
    OwnedList<CMatrixScene> scenes;
    OwnedList<CTransition> transitions;
    // What is kept is swapped out, so that Clear finds these lists empty and can't take it along.
    // Without a wish to keep them, the local lists are empty, and so are the project's in the end.
    if (keepsScenes) {
        std::swap(scenes, content.scenes);
    }
    if (keepsTransitions) {
        std::swap(transitions, content.transitions);
    }
    project.Clear();
    content.scenes = std::move(scenes);
    content.transitions = std::move(transitions);
    content.view.background = {};
    project.SetModes(false, 0, kZForward);
}

/// The windows let go of the project, and show the new one afterwards.
void Replace(const std::function<void()> &change) {
    const CBusyGuard busy;
    // Puts the old change count back at the end, so whatever the windows and the change itself add
    // to it doesn't count as an edit.
    const QScopedValueRollback<CChangeCount> untouched(GetMapper().state.changes);
    CMapperWindows &windows = GetMainWnd().Windows();
    windows.ForEach(&CMapperWindow::ProjectClosing);
    change();
    // Named before the windows load the project, so that they find the name. The change must leave
    // at least one time line.
    GetProject()->content.timeLines.timeLines.front().name = Translate(Text::New);
    windows.ForEach(&CMapperWindow::ProjectLoaded, true);
}

}  // namespace

void CFiledProject::KeepEdits() {
    GetMainWnd().Windows().ForEach(&CMapperWindow::KeepEdits);
}

void CFiledProject::Write(const QString &path, Wish wish, const CFileSaver::Done &done) {
    GetProject()->files.Save(
        path, [this] { ticker.Breathe(); }, done, wish == Wish::Over);
}

FileReport CFiledProject::SaveAside(const QString &path) {
    return Saver().SaveAside(path, [this] { ticker.Breathe(); });
}

FileReport CFiledProject::Read(const QString &path) {
    const CBusyGuard busy;
    CMapperWindows &windows = GetMainWnd().Windows();
    const FileReport report =
        GetProject()->files.Open(path, [&windows] { windows.ForEach(&CMapperWindow::ProjectClosing); });
    // After a failed read neither fileOpened nor ProjectLoaded is called, and the report tells the
    // caller why.
    if (report.ok) {
        if (fileOpened) {
            fileOpened();
        }
        windows.ForEach(&CMapperWindow::ProjectLoaded, false);
        // Comes after ProjectLoaded, when the windows already know the scenes whose state is
        // announced.
        for (const auto &scene : GetProject()->content.scenes) {
            if (GetProject()->playSlots.UsesScene(*scene)) {
                GetMapper().SceneState(*scene, true);  // it was saved while it played
            }
        }
    }
    return report;
}

// False only comes from the way with questions; the plain reset always succeeds.
bool CFiledProject::Clear(bool asks) {
    if (asks) {
        return MakeAsChosen();
    }
    Replace([] { GetProject()->Reset(true, true); });
    return true;
}

bool CFiledProject::MakeAsChosen() {
    const CModalGuard guard;
    CProjectSettingsDlg choices(bool(askFirstMatrix), &window);
    if (choices.exec() != QDialog::Accepted) {
        return false;
    }
    // Shared by the ways with and without a first matrix. The project gets its mode before the
    // matrix is added.
    const auto make = [&](const std::function<void()> &addMatrix) {
        Replace([&] {
            CProject &project = *GetProject();
            EmptyProject(project, choices.KeepsScenes(), choices.KeepsTransitions());
            project.SetProjectMode(choices.HasDmxOutput());
            addMatrix();
            project.Reset(false, !choices.KeepsTransitions());
        });
        // Must follow Replace, which would otherwise put the old count back over it.
        Changes().SetSaved();
    };
    if (!askFirstMatrix) {
        make([] {});
        return true;
    }
    // The old project stays untouched until the callback runs, so it survives if the user gives up
    // while choosing the matrix.
    return askFirstMatrix(choices.HasDmxOutput(), [&](const std::function<void()> &addMatrix) {
        make(addMatrix);
        // After make, whose SetSaved would wipe it out. The new project then counts as changed.
        Changes().Add();  // he has patched it
    });
}

void CFiledProject::SetFile(const QString &, const QString &name) {
    CProject &project = *GetProject();
    // Only the last suffix goes: a file "show.v2.abc" gives the name "show.v2".
    project.name = QFileInfo(name).completeBaseName();
    window.setWindowTitle(
        QStringLiteral("%1 - %2 - Version %3").arg(ProductName(), project.name, GetBranding().version));
    commands.EnableFileActions(!IsHeld());  // the menu of recent files was made anew
}

CFileSaver &CFiledProject::Saver() {
    return GetProject()->files.Saver();
}

CChangeCount &CFiledProject::Changes() {
    return GetMapper().state.changes;
}

bool CFiledProject::IsReady() const {
    return isStarted && !GetMainWnd().IsBusy();
}

bool CFiledProject::IsHeld() const {
    return GetMainWnd().IsEditorOpen();
}

// A running time line is enough, and so is one item whose scene isn't a blackout. Blackouts alone
// don't count as playing.
bool CFiledProject::IsPlaying() const {
    bool isPlaying = GetMainWnd().IsTimeLinePlaying();
    GetProject()->playSlots.ForEachItem(
        [&isPlaying](const CSceneRenderer &item) { isPlaying |= !item.scene.blackOut; });
    return isPlaying;
}

bool CFiledProject::IsUnlocked() {
    return lock.CheckLock(kLockClose);
}
