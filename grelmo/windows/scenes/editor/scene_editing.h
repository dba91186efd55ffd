#pragma once

#include <QObject>

#include "grelmo/windows/scenes/dock_scenes_wnd.h"

class CEditSceneDlg;

/// Opens and closes the scene editor for the dock of the scenes, whose child it is.
class CSceneEditing : public QObject, public SceneEditor, public CMapperWindow {
public:
    explicit CSceneEditing(CDockScenesWnd &dock);

    void Open(CMatrixScene &scene) override;
    bool SwitchScene(CMatrixScene &scene) override;
    void RefreshSubEditor() override;

    /// Moves the layers of the edited scene that follow beats.
    void OnNewBeat();

    /// The project's part of a tick while the editor is open: only what is edited plays. False when it isn't needed.
    bool PlayPreview(int elapsedMs);

    void KeepEdits() override;
    void StorePlaces() override;
    void ProjectClosing() override;
    void SceneGone(CMatrixScene &scene) override;
    void LayoutChanged(const LayoutChange &change) override;

private:
    void OnFinished(int result);
    bool IsWaiting() const;

    CDockScenesWnd &dock;
    CEditSceneDlg *editor = nullptr;
    bool isLeaving = false;  // its light stays until what plays now has pictures
    int waitedMs = 0;
};
