#pragma once

#include <memory>

#include "common/widgets/working_copy.h"
#include "tarvik/effects/effect.h"
#include "tarvik/windows/pages/editors/page_editor.h"
#include "tarvik/windows/scenes/scene_tool_bar.h"

class CEffectsList;
class CMasksWnd;
class CSceneHistory;
class CSceneProperties;
class CStepsTable;
class CUndoTable;
class QLabel;
class QScrollArea;
class QSplitter;

/// The editor of a scene: its steps with their undo history and its settings behind one tab, its masks behind the
/// other. It works on the scene itself, and the level windows write into the steps that are selected here. While the
/// scene plays nothing of its steps can be changed.
class CEditSceneWnd : public CPageEditor {
public:
    CEditSceneWnd(CPage &page, CScene &scene);
    ~CEditSceneWnd() override;

    void Opened() override { EditScene(*scene); }
    void Uncovered(bool accepted) override;
    void Tick(int elapsedMs) override;
    void TabChosen(int tab) override;
    bool KeyPressed(int key, bool ctrl) override;

    void KeepEdits() override;
    void SceneStarted(CPage &startedOn, CScene &started) override;
    void ScenesReleased() override { showStart = 0; }
    void PlaybackChanged(const TickResult &result) override;
    void ViewsOutdated(Views views) override;
    void StepsEdited(int kind, const QString &name) override;
    void PatchChanged() override;

    QSize minimumSizeHint() const override;

protected:
    void resizeEvent(QResizeEvent *event) override;
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    enum TabIndex { kStepsTab, kMasksTab };

    QWidget *NewStepsView();
    void ArrangePanes();
    void Connect();
    void Run(SceneCommand command);

    // Beginning and end
    void EditScene(CScene &next);
    bool IsChanged() const;
    bool Cancel();  // asks when something was changed; false when the user goes on editing
    void Revert();
    void Close(bool accepted);
    void Leave(bool accepted);
    bool Keep();
    void Drop();
    void EditNeighbour(int direction);

    // What it shows
    void RefreshSteps(int row);
    void OnSelStepChanged();
    void UpdateDuration();
    void UpdateButtons();

    // The steps
    void StepsChanged(int row, Text label);
    bool RefusesForVideo(Text message);
    int RowForNewSteps() const;
    void AddStep();
    void DelSteps();
    void CutSteps();
    void CopySteps();
    void PasteSteps();
    void TimeSteps();
    void EffectToSteps();
    void CopyLive();
    void Record();
    void EditEffect();
    void OpenEffect(EffectType type, bool existing);
    void PushUndo(int kind, const QString &label);
    void NewUndoEntry();
    void FollowHand(int elapsedMs);
    void Restore(int entry);

    // Playing
    bool IsScenePlaying() const;
    void FollowShow();
    void Play();
    void SetPlaying(bool on);
    void FollowPlayingStep();
    void PlayOn();

    CPage &page;
    CScene *scene;
    std::unique_ptr<CSceneHistory> history;  // null once it has closed
    bool playing = false;
    /// CPageScene::start of the scene while it plays for the show, even if the editor has stopped it; else 0.
    int showStart = 0;
    bool wasHeld = false;  // by a finger or a fader when the editor stopped it

    CSceneToolBar *toolBar;
    QLabel *playingNote;
    CStepsTable *steps;
    CEffectsList *effects;
    CUndoTable *undoTable;
    QScrollArea *propertiesArea;
    CSceneProperties *properties = nullptr;
    QSplitter *splitter;
    QWidget *stepsView;
    CMasksWnd *masks;
    CWorkingCopy copy{*this, [this] { return IsChanged(); }, [this] { return Keep(); }, [this] { Drop(); }};
};
