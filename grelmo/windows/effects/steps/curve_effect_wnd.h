#pragma once

#include "common/effects/curve_player.h"
#include "common/widgets/editors/curve_channels.h"
#include "grelmo/project/output/universe_store.h"
#include "grelmo/windows/effects/steps/preset_editor.h"

class CDrawCurveCtrl;
class CVSliderCtrl;
class OLButtonsWnd;

/// Gives channels of the fixtures periodic curves, and plays those that are switched on.
class CCurveEffectWnd : public CPresetEditor, private ICurveChannels {
public:
    /// The effect is a CCurveEffect.
    CCurveEffectWnd(std::unique_ptr<CPresetEffect> preset, QWidget *parent);

    void Load(const PresetFixtures &fixtures, const QVector<int> &matrices) override;
    void Tick(int elapsedMs) override;

private:
    QVector<Range> Ranges() const override;
    CurveEntry &Entry(int channel) override { return effect.entries[channel]; }
    QString Name(int channel) const override;
    bool &GroupTicked(int group) override { return effect.groupTicked[size_t(group)]; }
    bool &GroupFolded(int group) override { return effect.groupFolded[size_t(group)]; }

    OLButtonsWnd *CreateShapeButtons();
    QLayout *CreateSliders();
    /// Of every channel that is edited.
    void Change(const std::function<void(CurveEntry &)> &change);
    void OnSelChanged();
    void Regenerate();
    /// The first that is edited, or null.
    const CurveEntry *ShownEntry() const;

    CCurveEffect &effect = *runtime.Curve();
    CCurvePlayer player;
    LevelBank levelsBefore;  // what a channel gets back when its curve is switched off
    CurveSamples shownSamples{};
    OLButtonsWnd *shapes;
    CCurveChannelTable *table;
    CDrawCurveCtrl *preview;
    std::vector<CVSliderCtrl *> sliders;
};
