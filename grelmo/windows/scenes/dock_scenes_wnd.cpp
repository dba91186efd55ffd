/*
 * Connects the panel of scene buttons with playback, triggers, remote clients and the scene
 * editor. Starts and stops are handed to the project's playback, and the panel is redrawn when a
 * change of state is reported. An editing session begins in OnEditScene(), may move on to other
 * scenes there, and ends in EditorClosed(); meanwhile panel->isEditing and editedScene tell what
 * is open. SetEditor() has to come first, as it installs the callback through which the panel asks
 * for editing.
 */
#include "grelmo/windows/scenes/dock_scenes_wnd.h"

#include <QAction>
#include <QGuiApplication>

#include "common/triggers/trigger_match.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/scenes_wnd.h"

namespace {

/// Returns whether it has started or stopped.
bool TriggerScene(CProject &project, int index, const TriggerEvent &event) {
    CMatrixScene &scene = *project.content.scenes.At(index);
    const PlayChange change = GetPlayChange(scene.triggers, event, project.playback.IsScenePlaying(scene));
    if (!change.mayStart && !change.mayStop) {
        return false;
    }
    CPlayback &playback = project.playback;
    // A press is told whether it may stop the scene; any other event names the state to go to, on
    // if a start is allowed.
    return change.isPress ? playback.PressScene(index, change.mayStop) : playback.SwitchScene(index, change.mayStart);
}

}  // namespace

CDockScenesWnd::CDockScenesWnd(QWidget *parent)
    : OLDockWidget("Effects", Text::Effects, parent), panel(new CScenesWnd(this)) {
    AddTitleAction(Icon32::Add, Text::Add, [this] { AddScene(); });
    AddTitleAction(Icon32::ReleaseAll, Text::ReleaseAll, [this] { ReleaseAll(); });
    priorityAction =
        AddTitleAction({}, Text::Priority, [this] { SetPriority(!GetProject()->playback.raisePlayedSlot); });
    AddTitleAction(Icon32::Align, Text::Align, [this] {
        if (GetMainWnd().Lock().CheckLock(kLockMoveButtons)) {
            panel->ClearPositions();
        }
    });
    AddTitleLabel();
    AddTitleButtons();
    SetScrolledWidget(panel);
    // The action was made without an icon; this gives it the one for the stored setting.
    SetPriority(GetProject()->playback.raisePlayedSlot);
}

void CDockScenesWnd::SetPriority(bool on) {
    GetProject()->playback.raisePlayedSlot = on;
    priorityAction->setIcon(CSkinManager::Picture(on ? Icon32::PriorityOn : Icon32::PriorityOff));
}

void CDockScenesWnd::AddScene() {
    const bool wantsEditor = QGuiApplication::keyboardModifiers().testFlag(Qt::ControlModifier);
    if (panel->AddScene() && wantsEditor && editor) {
        // With Ctrl held, the new scene opens in the editor at once. It is taken to be the last in
        // the list.
        OnEditScene(GetProject()->content.scenes.Count() - 1);
    }
}

void CDockScenesWnd::ReleaseAll() {
    GetProject()->playback.QueueReleaseAll();
}

void CDockScenesWnd::SetEditor(SceneEditor &sceneEditor) {
    editor = &sceneEditor;
    panel->editScene = [this](int index) { OnEditScene(index); };
}

void CDockScenesWnd::OnEditScene(int index) {
    CMatrixScene *scene = GetProject()->content.scenes.At(index);
    if (!scene || scene->blackOut) {
        return;
    }
    if (GetMainWnd().IsTimeLinePlaying()) {
        ShowInformation(this, scene->name, Translate(Text::TimelineBlocksEditing));
        return;
    }
    if (panel->isEditing && index != editedScene) {
        if (!editor->SwitchScene(*scene)) {
            // The user stays with the scene before, so the selection goes back to it.
            panel->Select(editedScene);
            return;
        }
        // Has to run before editedScene changes, since it restarts and selects the scene that is
        // being left.
        KeepEditedScene();
    }
    editedScene = index;
    panel->Select(index);
    // In a running session only the scene changes. The steps below belong to its start, and
    // newestBefore must keep its value from then.
    if (panel->isEditing) {
        return;
    }
    const CBusyGuard busy;
    GetMainWnd().EnableFileActions(false);
    panel->isEditing = true;
    // Becomes the highest id among the items in the play slots, or stays 0 if there are none.
    // EditorClosed() needs it after a cancel.
    newestBefore = 0;
    GetProject()->playSlots.ForEachItem(
        [this](const CSceneRenderer &item) { newestBefore = std::max(newestBefore, item.id); });
    editor->Open(*scene);
}

void CDockScenesWnd::EditorClosed(bool accepted) {
    panel->isEditing = false;
    panel->update();
    GetMainWnd().EnableFileActions(true);
    if (accepted) {
        KeepEditedScene();
    } else {
        GetMainWnd().Windows().ForEach(&CMapperWindow::ProjectEdited);  // they may show what was only tried out
        if (const CMatrixScene *scene = GetProject()->content.scenes.At(editedScene)) {
            // After a cancel the restart also gets the mark taken at the opening, unlike the one
            // in KeepEditedScene().
            GetProject()->playback.RestartScene(*scene, newestBefore);
        }
    }
    // Saving comes last, when KeepEditedScene() has marked the project as modified and the file
    // actions are enabled again.
    if (accepted) {
        GetMainWnd().AutoSave();
    }
}

/// Its button may have grown, and it may be playing.
void CDockScenesWnd::KeepEditedScene() {
    CProject &project = *GetProject();
    const CMatrixScene *scene = project.content.scenes.At(editedScene);
    if (scene) {
        project.playback.RestartScene(*scene);
    }
    panel->Select(editedScene);
    panel->ResolveOverlaps();
    GetMainWnd().SetModified();
}

void CDockScenesWnd::RefreshScenes() {
    panel->update();
    if (panel->isEditing) {
        editor->RefreshSubEditor();
    }
}

void CDockScenesWnd::OnRemoteScene(int number, bool on) {
    CProject &project = *GetProject();
    if (on) {
        // Clients count from 1 and the list from 0, so number 3 switches index 2.
        project.playback.SwitchScene(number - 1, true);
        return;
    }
    // Remote controls may still show what plays on a selection that was chosen before.
    if (const CMatrixScene *scene = project.content.scenes.At(number - 1)) {
        project.playback.StopEverywhere(*scene);
    }
}

void CDockScenesWnd::ProcessTrigger(const TriggerEvent &event) {
    CProject &project = *GetProject();
    // The loop goes on after a match, as one event may switch several scenes.
    for (int i = 0; i < project.content.scenes.Count(); ++i) {
        if (TriggerScene(project, i, event)) {
            panel->update();
        }
    }
}

void CDockScenesWnd::ProjectClosing() {
    panel->ForgetScene(nullptr);
}

void CDockScenesWnd::ProjectLoaded(bool) {
    panel->ForgetScene(nullptr);
    panel->Relayout();
}

void CDockScenesWnd::SceneGone(CMatrixScene &scene) {
    panel->ForgetScene(&scene);
}

void CDockScenesWnd::SceneState(CMatrixScene &, bool) {
    panel->update();
}

void CDockScenesWnd::ViewsOutdated(Views views) {
    // One call may name several views, so the flag is tested, not compared.
    if (views.testFlag(View::Scenes)) {
        panel->update();
    }
}

void CDockScenesWnd::ItemsRemoved() {
    panel->update();
}
