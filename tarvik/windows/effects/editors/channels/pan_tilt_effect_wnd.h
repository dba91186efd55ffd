#pragma once

#include "common/effects/pan_tilt_shape.h"
#include "tarvik/windows/effects/editors/effect_wnd.h"

class CPanTiltEffect;
class CPanTiltWnd;
class CProSliderCtrl;

/// The editor of the path that moving heads follow.
class CPanTiltEffectWnd : public CEffectWnd {
public:
    /// With `playsAtOnce` the preview starts as soon as the effect is bound.
    CPanTiltEffectWnd(std::unique_ptr<CEffect> edited, bool playsAtOnce);

    void SetTarget(CMatrix *matrix) override;
    void MarkChannels() override;
    void SetPosition(int frame, int offset) override;
    int GetFrame() const override;
    int GetOffset() const override;
    int Tick(int elapsedMs) override;
    EffectTools Tools() const override;
    void UseTool(EffectTool tool) override;

private:
    QWidget *NewShapeButtons();
    QWidget *NewDurationBox();
    QWidget *NewParametersBox();
    QWidget *NewOffsetBox();
    CProSliderCtrl *NewFader(const Form::CCaption &caption, std::pair<int, int> range, int value,
                             const std::function<void(int)> &change);

    void ChooseShape(const PanTiltShapeChoice &choice);
    void TakeShape();
    void TakeOffsets();
    void Changed();
    void Computed(CEffectRuntime &computed) override;
    void ShowLength();
    void TogglePlay();

    CPanTiltEffect &effect;
    CPanTiltWnd *panTilt;
    CProSliderCtrl *panOffset = nullptr, *tiltOffset = nullptr, *reference = nullptr;
    PanTiltShape knownShape;  // tells a point that was moved from one that was only selected
    bool playsAtOnce;
};
