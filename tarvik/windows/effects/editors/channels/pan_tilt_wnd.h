#pragma once

#include <QWidget>
#include <array>

#include "common/effects/pan_tilt_player.h"
#include "tarvik/document/editing/pan_tilt_edit.h"

class CPanTiltEffect;
class CPanTiltGrid;
class CProSliderCtrl;

/// The shape of a pan/tilt effect on its grid, with faders for the selected point. The fixtures follow a point that is
/// picked on the grid, or the whole effect while its preview plays.
class CPanTiltWnd : public QWidget {
    Q_OBJECT

public:
    /// The effect is the runtime's; both have to outlive the window.
    CPanTiltWnd(const CEffectRuntime &runtime, CPanTiltEffect &effect, QWidget *parent = nullptr);

    CPanTiltGrid &Grid() const { return *grid; }
    CPanTiltPlayer &Player() { return player; }
    void ShowFineControls(bool on);
    /// The faders take the point that the grid has selected.
    void ShowPosition();
    /// The selected fixtures go to the selected point, fanned out as the effect says. Not during the preview.
    void ApplyFan();

    void StartPreview();
    void StopPreview();
    /// The runtime must hold the frames of the effect as it is.
    void PreviewTick(int elapsedMs);

signals:
    /// A point was selected or moved, or the shape was made anew.
    void posChanged();

private:
    enum Fader { kPan, kTilt, kFinePan, kFineTilt, kFaders };

    void TakeFaders();
    void WriteHeads() const;

    const CEffectRuntime &runtime;
    CPanTiltEffect &effect;
    CPanTiltPlayer player;
    CPanTiltGrid *grid;
    std::array<CProSliderCtrl *, kFaders> faders{};
    bool isFaderMoving = false;
};
