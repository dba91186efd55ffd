#pragma once

#include <optional>

#include "tarvik/effects/effect_manager.h"
#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/windows/effects/editors/effect_wnd.h"
#include "tarvik/windows/presets_window.h"

class CColorChooser;
class CEffectPreview;

/// The editor of an effect that colours fixtures. It plays the frames into them, and takes the colours that the user
/// chooses in the presets window.
class CColorEffectWnd : public CEffectWnd, public EffectColorEditor {
public:
    /// An effect that needs a matrix keeps the one that it has when none is selected.
    void SetTarget(CMatrix *matrix) override;
    void MarkChannels() override;
    void SetPosition(int frame, int offset) override;
    int GetFrame() const override { return player.GetFrame(); }
    int GetOffset() const override { return player.GetOffset(); }
    int Tick(int elapsedMs) override;

    void ColorControlChanged(bool hasWhite) override;
    void EffectColorChanged(const Rgbw &color) override;
    void WhiteModeChanged(int mode) override;

protected:
    using CEffectWnd::CEffectWnd;

    /// For a change of the user's that needs other frames. With `rewind` they start from the first.
    void Changed(bool rewind = false);
    void Computed(CEffectRuntime &computed) override;
    void SetIntensity(int percent);

    /// From 1 to `fastest`, at which a frame takes the shortest time.
    CEffectSlider *NewSpeedSlider(int fastest);
    void SetFrameTime(int ms);
    CEffectSlider *NewIntensitySlider();
    CEffectSlider *NewSaturationSlider();
    /// Shows the effect's colours and writes into them.
    CColorChooser *NewChooser(const QVector<Rgbw *> &colors, int used);
    QWidget *NewPreviewBox();

    /// Of the effect, in ms; null where the frames have times of their own.
    int *FrameTime() const;
    static void ShowInColorControl(const Rgbw &color);

    static constexpr int kShortestFrameMs = 40;
    CMatrixEffectManager player{runtime};

private:
    CColorEffect &Colors() const { return static_cast<CColorEffect &>(Effect()); }
    void ApplyLevels();
    void ShowLength();

    CEffectPreview *preview = nullptr;
    CColorChooser *chooser = nullptr;
    QVector<Rgbw *> chosenColors;
    std::optional<std::pair<int, int>> wantedPosition;  // for the frames that are on their way
};
