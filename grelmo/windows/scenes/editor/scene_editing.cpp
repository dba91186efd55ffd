/*
 * Owns at most one scene editor for the dock and passes project events on to it. A null `editor`
 * means that none is open: SwitchScene and RefreshSubEditor need an open one, while the other
 * forwarding methods do nothing without it. Every way of closing it ends in OnFinished, which
 * hands over to `isLeaving`, so that PlayPreview can hold the last light until the scenes that
 * play next have pictures.
 */
#include "grelmo/windows/scenes/editor/scene_editing.h"

#include <QTimer>

#include "common/widgets/program/window_places.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/scenes/editor/edit_scene_dlg.h"
#include "grelmo/windows/views/beside_view.h"

namespace {

constexpr int kLongestWaitMs = 1000;  // for a picture: some never come

}  // namespace

CSceneEditing::CSceneEditing(CDockScenesWnd &dock) : QObject(&dock), dock(dock) {
    dock.SetEditor(*this);
}

void CSceneEditing::Open(CMatrixScene &scene) {
    // It stays when the dock is floated or closed.
    editor = new CEditSceneDlg(scene, dock.parentWidget() ? dock.parentWidget() : &dock);
    connect(editor, &QDialog::finished, this, &CSceneEditing::OnFinished);
    PlaceBesideView(*editor, GetOptions()->sceneEditorRect);
    // Building and showing it would together take longer than a tick.
    QTimer::singleShot(1, editor, [this, opened = editor] {
        // The timer ends with its dialog, but a closed dialog lives until deleteLater is served.
        // The comparison keeps such a one from being shown again.
        if (editor == opened) {
            editor->show();
            editor->raise();
            editor->activateWindow();
        }
    });
}

bool CSceneEditing::SwitchScene(CMatrixScene &scene) {
    return editor->SwitchScene(scene);
}

void CSceneEditing::RefreshSubEditor() {
    editor->RefreshSubEditor();
}

void CSceneEditing::OnNewBeat() {
    if (editor) {
        editor->OnNewBeat();
    }
}

bool CSceneEditing::PlayPreview(int elapsedMs) {
    if (!editor && !isLeaving) {
        return false;
    }
    CProject &project = *GetProject();
    // Until a video has its first picture, what was there stays.
    waitedMs = IsWaiting() ? waitedMs + elapsedMs : 0;
    // With ticks of 40 ms the old light is held from 40 up to 960 and given up at 1000.
    const bool stays = waitedMs > 0 && waitedMs < kLongestWaitMs;
    const Frames before = stays ? project.frames : Frames();
    const auto levelsBefore = stays ? std::make_unique<LevelBank>(project.universes.output) : nullptr;
    if (editor) {
        project.frames.Clear();
        editor->Tick(elapsedMs);
    } else {
        project.Tick(elapsedMs);
        isLeaving = stays;
    }
    if (stays) {
        // The tick above runs even while waiting; only its result is replaced by the copies taken
        // before it.
        project.frames = before;
        project.universes.output = *levelsBefore;
    }
    project.RenderDmxFrame();
    return true;
}

/// What is edited, or after that the scenes that start anew with what was edited.
bool CSceneEditing::IsWaiting() const {
    if (editor) {
        return editor->IsWaiting();
    }
    bool isWaiting = false;
    GetProject()->playSlots.ForEachItem([&isWaiting](const CSceneRenderer &item) { isWaiting |= item.IsWaiting(); });
    return isWaiting;
}

void CSceneEditing::OnFinished(int result) {
    StorePlaces();
    // The pointer is cleared first, so that the dock finds no open editor in EditorClosed.
    // Deletion is deferred because this runs inside the dialog's own signal.
    std::exchange(editor, nullptr)->deleteLater();
    isLeaving = true;
    dock.EditorClosed(result == QDialog::Accepted);
}

void CSceneEditing::KeepEdits() {
    if (editor) {
        editor->Keep();
        dock.KeepEditedScene();
    }
}

void CSceneEditing::StorePlaces() {
    if (editor) {
        GetOptions()->sceneEditorRect = CWindowPlaces::PlaceOf(*editor);
    }
}

void CSceneEditing::ProjectClosing() {
    if (editor) {
        editor->reject();
    }
    // Must follow reject(), since OnFinished sets the flag; otherwise the light of the closing
    // project would be held.
    isLeaving = false;
}

void CSceneEditing::SceneGone(CMatrixScene &scene) {
    if (editor && &editor->Scene() == &scene) {
        editor->reject();
    }
}

void CSceneEditing::LayoutChanged(const LayoutChange &change) {
    if (editor) {
        editor->FollowLayout(change);
    }
}
