#pragma once

#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/windows/effects/editors/effect_wnd.h"

class QListWidget;

/// The editor of an effect that moves channels or presets between two limits. It offers those of all profiles of the
/// show.
class CPresetEffectWnd : public CEffectWnd {
public:
    explicit CPresetEffectWnd(std::unique_ptr<CEffect> edited);

    void SetTarget(CMatrix *) override {}
    void MarkChannels() override;

private:
    /// The limits in one unit.
    struct Limits {
        QRadioButton *radio;
        QComboBox *least, *most;
        int &minimum, &maximum;
    };

    void FillChannels();
    void FillPresets();
    QWidget *NewLimitsBox(const Form::CCaption &name, const char *unit, int largest, int &minimum, int &maximum);
    void ShowLimits();

    void TakeChannels();
    void TakePresets();
    void DeselectRivalsOf(const CPresetEffect::PresetEntry &chosen);

    CPresetEffect &effect;
    QListWidget *channelList, *presetList;
    // For each item of the lists.
    std::vector<CPresetEffect::ChannelEntry> channels;
    std::vector<CPresetEffect::PresetEntry> presets;
    std::vector<Limits> limits;  // percent, then DMX
};
