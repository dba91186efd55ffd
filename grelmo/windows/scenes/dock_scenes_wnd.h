#pragma once

#include "grelmo/project/playing/scene_renderer.h"
#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/mapper_window.h"

class CScenesWnd;

/// What the dock needs of the editor of scenes. The editor works on the scene itself, and ends with
/// CDockScenesWnd::EditorClosed.
class SceneEditor {
public:
    virtual ~SceneEditor() = default;
    virtual void Open(CMatrixScene &scene) = 0;
    /// False when the user goes on with the one before.
    virtual bool SwitchScene(CMatrixScene &scene) = 0;
    virtual void RefreshSubEditor() = 0;
};

/// The dock of the scene buttons, and the way in for all else that switches scenes.
class CDockScenesWnd : public OLDockWidget, public CMapperWindow {
public:
    explicit CDockScenesWnd(QWidget *parent);

    CScenesWnd &Panel() const { return *panel; }
    /// Editing is offered from now on. Not owned.
    void SetEditor(SceneEditor &sceneEditor);
    void EditorClosed(bool accepted);
    /// After the editor has written into the scene.
    void KeepEditedScene();
    /// After the current selection has changed.
    void RefreshScenes();
    void ReleaseAll();
    /// Remote clients count scenes from 1.
    void OnRemoteScene(int number, bool on);

    void ProjectClosing() override;
    void ProjectLoaded(bool isNew) override;
    void ProcessTrigger(const TriggerEvent &event) override;
    void SelectionChanged() override { RefreshScenes(); }
    void SceneState(CMatrixScene &scene, bool on) override;
    void ViewsOutdated(Views views) override;
    void ItemsRemoved() override;
    void SceneGone(CMatrixScene &scene) override;

private:
    void AddScene();
    void OnEditScene(int index);
    void SetPriority(bool on);

    CScenesWnd *panel;
    QAction *priorityAction;
    SceneEditor *editor = nullptr;
    int editedScene = -1;         // no scene is removed while the editor is open
    PlayItemId newestBefore = 0;  // of the items that played when it was opened
};
