#pragma once

#include "grelmo/effects/patterns/pattern_settings.h"
#include "grelmo/windows/effects/effect_wnd.h"
#include "grelmo/windows/effects/parts/direction_ctrl.h"

class CColorChooser;
class CVSliderCtrl;

/// Which controls a pattern answers to.
struct PatternControls {
    enum Fade { kNoFade, kFadeSwitch, kFadeAmount };
    enum Ways { kNoWay, kTwoWays, kFourWays };

    bool size, space;
    Fade fade;
    Ways ways;
    int fewestColors = 2, mostColors = kEffectColorCount;
    int largestSpace = 0;  // 0 for the longest side
};

/// What the editors of flat and spatial patterns share: the buttons of the patterns, the sliders, the arrows and the
/// colours. A subclass calls Build at the end of its constructor.
class CPatternEffectWnd : public CEffectWnd {
public:
    void Restart() override;

protected:
    using CEffectWnd::CEffectWnd;

    struct PatternButton {
        QString name;
        EffectIcon icon;
    };

    /// `beside` stands next to the arrows.
    void Build(PatternSettings &settings, const std::vector<PatternButton> &buttons, int columns, QLayout *beside);
    /// For a number that is no pattern, that of another one.
    virtual PatternControls ControlsOf(int type) const = 0;
    /// Sets the subclass's own controls up for the pattern.
    virtual void ShowOwnControls() = 0;
    virtual int LongestSide() const = 0;
    virtual void InitPattern(bool restart) = 0;
    virtual void OnDirectionChanged(Direction direction) = 0;
    virtual bool RestartsWithSize() const = 0;

    CDirectionCtrl *arrows = nullptr;

private:
    QLayout *CreateSliders();
    void SetupControls();
    void ShowFade();
    void OnSizeValueChanged(int value);

    PatternSettings *pattern = nullptr;
    CColorChooser *chooser = nullptr;
    CVSliderCtrl *size = nullptr, *space = nullptr, *fade = nullptr;
};
