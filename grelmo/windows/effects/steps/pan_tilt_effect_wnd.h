#pragma once

#include "common/effects/pan_tilt_player.h"
#include "grelmo/windows/effects/steps/preset_editor.h"

class CPanTiltWnd;
class QAction;
class QToolBar;

/// Edits the closed path of a pan/tilt effect and how the fixtures run along it.
class CPanTiltEffectWnd : public CPresetEditor {
public:
    /// The effect is a CPanTiltEffect. With autoPlay it plays as soon as it has fixtures.
    CPanTiltEffectWnd(std::unique_ptr<CPresetEffect> preset, bool autoPlay, QWidget *parent);

    void Load(const PresetFixtures &fixtures, const QVector<int> &matrices) override;
    void Tick(int elapsedMs) override;

private:
    QToolBar *CreateToolBar();
    QLayout *CreateSliders();
    void SetPlaying(bool on);
    void ShowDirection();
    void OnPathChanged();

    CPanTiltEffect &effect = *runtime.PanTilt();
    bool autoPlay;
    CPanTiltPlayer player;
    CPanTiltWnd *path;
    QAction *playAction, *directionAction;
};
