#pragma once

#include <QDialog>

#include "grelmo/project/playing/scene_renderer.h"
#include "grelmo/project/scenes/matrix_scene.h"

class CEditSceneWnd;
class CEditorPane;
class CEffectWnd;
class CWorkingCopy;
class QScrollArea;

/// The editor of a scene of the project: its layers or, in their place, the editor of an effect or of the static
/// levels. It works on the scene itself and plays it on the current selection; when it is rejected, the scene is as it
/// was.
class CEditSceneDlg : public QDialog {
public:
    /// The scene must live until the dialog has finished, or has been given another.
    CEditSceneDlg(CMatrixScene &scene, QWidget *parent);
    ~CEditSceneDlg() override;

    const CMatrixScene &Scene() const { return *scene; }
    /// Takes over what it shows. Cancel goes back to here.
    void Keep();
    /// Keeps what was done to the one before. False when the user goes on with that.
    bool SwitchScene(CMatrixScene &newScene);
    /// The scene itself, which is one of the project, has done so.
    void FollowLayout(const LayoutChange &change);
    /// After the current selection has changed.
    void RefreshSubEditor();
    /// Paints the scene, or the effect that is edited, onto the project's frames.
    void Tick(int elapsedMs);
    /// What it shows, the scene or an effect, has no picture yet.
    bool IsWaiting() const;
    void OnNewBeat();

    void done(int result) override;

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void SetScene(CMatrixScene &newScene);
    void RebuildPreview();
    void PictureLayers();
    void ShowBlendMode(int layer);

    void OpenEffectEditor(EffectType type);
    void OpenDmxLevelsEditor();
    void ShowPane(CEditorPane *newPane);
    /// After the pane has been left.
    void ClosePane(bool keep);
    /// False when the user goes on editing.
    bool EndPane(bool keep);
    /// What is edited is of another kind than the layer's effect.
    bool WouldReplace() const;
    /// Else the user has only looked at another kind.
    bool IsMeant() const;
    bool MayReplace();
    void StoreScene();
    bool IsChanged() const;
    /// What is shown: an effect, or else the whole scene.
    void LeaveByKey();
    void ShowInArea(QWidget *widget, QWidget *buttons);
    void KeepButtonsInSight();

    CMatrixScene *scene = nullptr;
    CMatrixScene backup;
    std::unique_ptr<CSceneRenderer> preview;  // null when the scene can't play
    QScrollArea *area;
    QWidget *buttonBar = nullptr;  // of what it shows
    bool isSceneBarBelow = false;
    CEditSceneWnd *sceneView;
    CEditorPane *pane = nullptr;         // shown in its place
    CEffectWnd *effectEditor = nullptr;  // the same, when it edits an effect
    CMatrixScene opened;                 // the scene as the controls showed it first
    std::unique_ptr<CWorkingCopy> copy, paneCopy;
};
