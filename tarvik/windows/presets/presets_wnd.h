#pragma once

#include <QWidget>

#include "tarvik/widgets/panels/pane_veil.h"
#include "tarvik/windows/presets_window.h"

class CColorPresetCtrl;
class CSelPresetsWnd;
class QHBoxLayout;

/// The tool with the presets of the selected fixtures. It keeps the controls of every set of profiles that was
/// selected, so that they come back at once and as they were. They follow the show once in a tick, however often it
/// changes, and also while the tool is hidden: triggers turn them there too.
class CPresetsWnd : public QWidget, public CPresetsWindow {
public:
    explicit CPresetsWnd(QWidget *parent = nullptr);

    /// Null while nothing is selected.
    CSelPresetsWnd *Current() const { return current; }

    void Clear() override;
    void UpdatePresets() override;
    void ClearDrawModes() override;
    void TurnPreset(bool fine, int channelType, int index, int value, bool toggles) override;
    void SetColorEditor(EffectColorEditor *editor) override;
    void ShowEffectColor(const Rgbw &color) override;

    bool IsShown() const override { return isVisible(); }
    void SetEditable(bool on) override { EnablePane(*this, on); }
    void ShowEffectChannels(const EffectChannels &channels) override;
    void ClearEffectChannels() override;

    void ShowClosing() override { Clear(); }
    void ShowLoaded() override { Rebuild(); }
    void PatchChanging() override { Clear(); }
    void PatchChanged() override { Rebuild(); }
    void ColorPicked(const HeadColor &rgb) override;
    void LanguageChanged() override;
    void TimerTick(int) override;
    void ViewsOutdated(Views views) override;
    void EditModeChanged(bool on) override;

private:
    void Rebuild();
    void SetCurrent(CSelPresetsWnd *window);
    CSelPresetsWnd *GetWindowOfSelection();
    void MergeChannels(int channelType, bool merge);
    void ShowEffect();
    void CatchUp();
    void ServeColorEditor();
    void ReleaseEditorControl();

    QHBoxLayout *row;
    QVector<CSelPresetsWnd *> windows;
    CSelPresetsWnd *current = nullptr;
    bool areLevelsOutdated = false, areStatesOutdated = false;

    QVector<EffectChannels> driven;
    EffectColorEditor *colorEditor = nullptr;
    CColorPresetCtrl *editorControl = nullptr;    // the one that serves it
    CColorPresetCtrl *ownColorControl = nullptr;  // made when a selection without colours needs it
};
