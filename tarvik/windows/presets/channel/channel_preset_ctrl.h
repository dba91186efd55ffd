#pragma once

#include "tarvik/windows/presets/channel/channel_groups.h"
#include "tarvik/windows/presets/preset_ctrl.h"
#include "tarvik/windows/presets/preset_mode_ctrl.h"

class CPresetFader;
class CPresetPreview;
class CScrollPresetList;

/// Sets one channel of the selected fixtures, or merged channels of one type: by its presets or with a fader. While a
/// preset is chosen the fader runs over that preset alone; for merged channels, whose ranges differ, in percent.
class CChannelPresetCtrl : public CPresetCtrl {
    Q_OBJECT

public:
    CChannelPresetCtrl(const ChannelGroup &group, QWidget *parent);

    bool ShowLevels(const CFixture &fixture, const CEditedLevels &edited) override;
    void ShowLight(const CFixture &fixture, const CEditedLevels &edited) override;
    void ShowStates(const QVector<CFixture *> &fixtures, const CEditedLevels &edited) override;
    void ShowEffect(const QVector<EffectChannels> &driven) override;
    void Turn(const PresetTurn &turn) override;

protected:
    void ShowParts() override;
    int WantedWidth() const override;

private:
    const CProfileChannel &Channel() const { return *group.channels.first(); }
    const CProfileChannel *ChannelOf(const CFixture &fixture) const;
    const CProfilePreset *SelectedPreset() const { return group.presets.value(selected); }
    bool IsInPercent() const { return group.isMerged && selected >= 0; }
    int DefaultValue(const CProfilePreset &preset) const;
    int Value() const;

    void CreateLayout();
    void OnDisplayAllPreset(bool on);
    void OnPresetChanged(int index, bool rightButton);
    void OnValueChanged();
    void OnMValueChanged();
    void OnModeChanged(bool on);
    void ApplyValue();
    void ApplyFine();
    void ShowWithoutPreset(int level);
    void ClearPreset();
    void UpdatePreview();

    const ChannelGroup group;
    int selected = -1;
    QVector<int> presetValues;  // where the fader stood last, by preset

    CPresetFader *fader;
    CScrollPresetList *picker;
    CPresetPreview *preview = nullptr;  // where levels have a picture or a colour
};
