#pragma once

#include "tarvik/windows/effects/editors/channels/curve_channel_list.h"
#include "tarvik/windows/effects/editors/channels/curve_preview.h"
#include "tarvik/windows/effects/editors/effect_wnd.h"

class CDirectionPad;
class CDrawCurveCtrl;
class CDurationEdit;

/// The editor of the curves that single channels follow. Its controls show the first of the channels that are selected
/// in its table, and change all of them.
class CCurveEffectWnd : public CEffectWnd {
public:
    explicit CCurveEffectWnd(std::unique_ptr<CEffect> edited);

    void SetTarget(CMatrix *matrix) override;
    void MarkChannels() override;
    void SetPosition(int frame, int offset) override { preview.player.SetPosition(frame, offset); }
    int GetFrame() const override { return preview.player.Sample(); }
    int GetOffset() const override { return preview.player.Offset(); }
    int Tick(int elapsedMs) override;
    void LimitLength(int ms) override;

private:
    /// A tile for a number of the selected channels.
    struct Field {
        CEffectSlider *tile;
        int CurveEntry::*value;
    };

    QWidget *NewCurveBox();
    QWidget *NewParametersBox();
    CEffectSlider *NewField(const Form::CCaption &label, Icon32 icon, int most, int CurveEntry::*value);
    void PlaceTiles() override;
    void Computed(CEffectRuntime &computed) override;

    void ShowSelected();
    void ShowCurve();
    void ChangeSelected(const std::function<void(CurveEntry &)> &change);
    void Changed();
    void SetDirection(int way);
    void SwitchChannels(const QVector<int> &switched, bool on);

    CCurveEffect &effect;
    CCurveChannelList channels;
    CCurvePreview preview;
    CurveSamples shownSamples{};

    CCurveChannelTable *table;
    CDrawCurveCtrl *view;
    CDurationEdit *length;
    CDirectionPad *direction;
    QComboBox *shape = nullptr;
    CEffectSlider *ratio = nullptr, *lag = nullptr;
    std::vector<Field> fields;
    QVector<QWidget *> tiles;
    QGridLayout *tileGrid = nullptr;
};
