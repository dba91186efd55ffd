#pragma once

#include "tarvik/effects/kinds/color_pattern.h"
#include "tarvik/windows/effects/editors/color_effect_wnd.h"

class CEffectCheckBox;
class CEffectDirection;

/// A pattern that the user can choose, and the parameters that it has beside speed, intensity and fading in time.
struct EffectPattern {
    enum Parameter {
        Size = 1,
        Space = 2,
        Step = 4,
        Loop = 8,
        TwoWays = 16,
        FourWays = 32,
        FadeSwitch = 64,
        FadeWidth = 128,  ///< up to half the size
        FadeSteps = 256
    };

    Form::CCaption name;
    int parameters;
    int colors = 0;                       ///< how many it uses; 0 where the user chooses
    std::optional<Text> optionName = {};  ///< of a switch that only this pattern has
    bool *option = nullptr;
};

/// The editor of an effect that is one of many patterns. It shows the parameters of the chosen one.
class CPatternEffectWnd : public CColorEffectWnd {
public:
    void SetTarget(CMatrix *matrix) override;

protected:
    struct Setup {
        ColorPattern &fields;
        // Only on a matrix.
        int *space;
        bool *vertical;
        std::vector<EffectPattern> patterns;  ///< by their numbers
    };

    /// `describe` is given the effect.
    CPatternEffectWnd(std::unique_ptr<CEffect> effect, Setup (*describe)(CEffect &));

    virtual int LargestSize() const = 0;
    /// The pattern had more frames than there can be, and got only one.
    virtual bool HasOverflow(const CEffectRuntime &computed) const = 0;
    /// The user has chosen it; its parameters are shown afterwards.
    virtual void PatternChosen(const EffectPattern &pattern);
    void Computed(CEffectRuntime &computed) override;

    const Setup setup;
    ColorPattern &fields = setup.fields;

private:
    void BuildTiles();
    QWidget *NewParametersBox();
    CEffectSlider *NewField(Text label, Icon32 icon, std::pair<int, int> range, int &field);
    CEffectCheckBox *NewSwitch(Text label, Icon32 icon, const std::function<void(bool)> &change);

    const EffectPattern &Pattern() const;
    void ChoosePattern(int index);
    void SetSize(int cells);
    void SetDirection(int way);
    void ShowValues();
    void PlaceTiles() override;

    CColorChooser *colors = nullptr;
    QLabel *warning = nullptr;
    QGridLayout *tileGrid = nullptr;
    CEffectSlider *number, *sizeTile, *space = nullptr, *fadeWidth, *step, *speed, *intensity;
    CEffectCheckBox *loop, *option, *fadeSwitch, *timeFade;
    CEffectDirection *direction;
};
