#pragma once

#include "common/base/color_math.h"
#include "common/profiles/profile_tables.h"
#include "tarvik/windows/presets/preset_ctrl.h"

class CColorPresetBar;
class CColorSliders;
class CColorWheelCtrl;
class CDrawingTools;
class EffectColorEditor;
class QCheckBox;
struct SelectionInfo;

/// Sets the colour of the selected fixtures, with a wheel, faders, fixed colours and saved ones. While a drawing tool
/// is chosen it only says which colour that draws with.
class CColorPresetCtrl : public CPresetCtrl {
    Q_OBJECT

public:
    CColorPresetCtrl(const SelectionInfo &selection, const HeadChoice &heads, QWidget *parent);
    /// For an effect editor whose selection has no colours.
    explicit CColorPresetCtrl(QWidget *parent);

    bool HasWhite() const { return hasWhite; }
    /// It hears of what the user chooses, and the control shows its colours in place of the fixtures'. Null for none.
    void SetEditor(EffectColorEditor *newEditor) { editor = newEditor; }
    /// Changes nothing in the show. A control that is picking goes back to its former tool instead.
    void ShowColor(const Rgbw &color);
    /// From the fixtures view, in red, green and blue.
    void OnColorPicked(const HeadColor &color);
    void ClearDrawMode();

    bool ShowLevels(const CFixture &fixture, const CEditedLevels &edited) override;
    void ShowLight(const CFixture &fixture, const CEditedLevels &edited) override;
    void ShowStates(const QVector<CFixture *> &fixtures, const CEditedLevels &edited) override;
    void ShowEffect(const QVector<EffectChannels> &driven) override;
    void Turn(const PresetTurn &turn) override;
    void SelectionChanged() override;

protected:
    void ShowParts() override;
    int WantedWidth() const override;

private:
    void CreateColorBars();
    void CreateLayout();
    void ShowSavedColors();
    void ApplyWhiteMode();
    const ColorHead *HeadOf(const CFixture &fixture) const;

    void OnStoredColor(const Rgbw &color);
    void OnWheelColor(const Rgbw &color, bool isOnlyShown);
    void OnSliderMoved(int component, bool fine);
    void OnCheckWChanAuto(bool on);
    void OnModeChanged(int component, bool on);
    void MoveWheel(int component);
    bool PassToDrawing();
    bool ApplyComponent(int component);
    void ApplyColor();
    void TellEditor();

    const HeadChoice heads;
    const ColorModel model;
    const bool hasWhite;
    const bool needsWholeColors;  // for some of the fixtures one component alone means nothing
    bool isDriven = false;        // all components, by the effect whose colours the control chooses
    EffectColorEditor *editor = nullptr;
    std::pair<Rgbw, Rgbw> shownLight;  // and what the wheel makes of it

    CColorSliders *sliders;
    CColorWheelCtrl *wheel;
    QCheckBox *autoWhite;
    CDrawingTools *drawing = nullptr;
    CColorPresetBar *fixedColors;
    std::array<CColorPresetBar *, 2> savedColors{};  // a small control has room for the first
};
