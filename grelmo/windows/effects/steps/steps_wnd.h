#pragma once

#include <QWidget>

#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/effects/steps/step_history.h"

class CChannelSliders;
class CColorPicker;
class CStepsTable;
class QAction;
class QToolBar;

/// Edits the list of a step effect, and the colours and levels of the chosen steps within the current selection. The
/// current step's levels go out, over those that the project had when the window was made.
class CStepsWnd : public QWidget {
    Q_OBJECT

public:
    /// The effect must outlive it.
    CStepsWnd(CStepEffect &effect, QWidget *parent);

    CStepsTable &Table() const { return *table; }
    /// After the list has changed: chooses that row alone.
    void SelectStepRow(int row);
    /// After the current selection has changed.
    void RebuildChannels();
    /// What can be undone or pasted does so.
    void FollowLayout(const LayoutChange &change);
    const PresetFixtures &Fixtures() const { return fixtures; }
    const QVector<int> &Matrices() const;
    void Tick(int elapsedMs);
    /// Stops playing, takes over a time that is being typed, and shows the chosen steps again.
    void Settle();

signals:
    void curveEffect();
    void panTiltEffect();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    QToolBar *CreateStepBar();
    QToolBar *CreateModeBar();
    void ShowChannels(bool on);
    void UpdateActions();

    void OnSelStepChanged();
    void ShowStepLevels();
    void ShowSelectedStep();
    int InsertRow() const;

    void NewStep();
    void DelSteps();
    void BringBack(bool (CStepHistory::*how)());
    void MoveStep(int row, int target);
    void TimeSteps();
    void CutSteps();
    void CopySteps();
    void PasteSteps();
    void Play();
    void SetPlaying(bool on);

    void PaintSteps(const QColor &color);
    int GetChannelLevel(int matrix, int channel) const;
    void SetChannelLevel(int matrix, int channel, quint8 level);

    CStepEffect &effect;
    CStepList clipboard;
    CStepHistory history{effect};
    PresetFixtures fixtures;
    bool playing = false;
    CStepsTable *table;
    CColorPicker *picker;
    CChannelSliders *channels;
    QAction *playAction, *pasteAction, *colorAction, *channelsAction;
    std::vector<QAction *> stepActions;      // need a current step
    std::vector<QAction *> movementActions;  // need channels that carry no pixels
};
