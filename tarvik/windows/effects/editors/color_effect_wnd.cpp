/*
 * Keeps the frames of a colour effect in step with the user's changes and plays them. A change
 * that needs other frames goes through Changed to Recompute, and the result comes back in
 * Computed. Intensity, saturation and white mode go through ApplyLevels, which rescales the
 * present frames where that is quick. Tick plays the frames, and colours travel between the effect
 * and the presets window by way of the chooser.
 */
#include "tarvik/windows/effects/editors/color_effect_wnd.h"

#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/matrix_color_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/colors/color_chooser.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/effects/controls/effect_preview.h"
#include "tarvik/windows/main_wnd.h"

namespace {

/// So much is scaled in a millisecond or two.
constexpr int kMostCellsAtOnce = 2000;
// Limits frames times cells: 400 frames of 500 cells make 200000 and are still scaled in place,
// 401 frames are computed anew.
constexpr qint64 kMostLevelsAtOnce = 200000;

}  // namespace

void CColorEffectWnd::SetTarget(CMatrix *matrix) {
    if (!matrix && Effect().IsMatrixEffect()) {
        return;
    }
    // Binding comes first: it stops a running computation, and Recompute then clones the effect
    // with its new target.
    Bind(matrix);
    Recompute();
}

void CColorEffectWnd::MarkChannels() {
    CEffectMarks &marks = GetShow()->effectMarks;
    marks.drivesColor = true;
    marks.MarkColorEffectChannels(Colors());
    ShowEffectChannels(EffectChannels::OfColorTarget(Colors().channel));
}

// --- The frames

int *CColorEffectWnd::FrameTime() const {
    if (Effect().IsMatrixEffect()) {
        return &static_cast<CMatrixColorEffect &>(Effect()).frameTime;
    }
    // Null for a gradient, so NewSpeedSlider and SetFrameTime, which write through the pointer
    // unasked, need a matrix or Rgb effect.
    return Effect().Type() == EffectType::Rgb ? &static_cast<CTrichroEffect &>(Effect()).frameTime : nullptr;
}

void CColorEffectWnd::Changed(bool rewind) {
    Effect().modified = true;
    if (rewind) {
        wantedPosition = {0, 0};
    }
    Recompute();
}

void CColorEffectWnd::Computed(CEffectRuntime &computed) {
    const int length = Effect().length;  // the user's, or for another speed than the present one
    if (!runtime.TakeComputed(computed)) {
        DropFrames();  // nothing to show: no text, no file, no fixtures
    }
    Effect().length = length;
    player.Reset();
    player.Start(false);
    if (const auto position = std::exchange(wantedPosition, std::nullopt)) {
        player.SetFrame(position->first, position->second);
    }
    ShowLength();
}

void CColorEffectWnd::ShowLength() {
    const int *frameTime = FrameTime();
    if (frameTime && runtime.CellCount() > 0) {
        // Multiplied in 64 bits and capped: 3000000 frames of 1000 ms would be more than an int
        // holds and become INT_MAX.
        Effect().length = int(qBound<qint64>(0, qint64(*frameTime) * runtime.FrameCount(), INT_MAX));
    }
    emit effectLenChanged(Effect().length);
}

void CColorEffectWnd::ApplyLevels() {
    // A running computation works on a copy with the old levels, so scaling the present frames
    // would not reach its result; Recompute queues another run instead.
    if (IsComputing() || runtime.CellCount() > kMostCellsAtOnce ||
        qint64(runtime.FrameCount()) * runtime.CellCount() > kMostLevelsAtOnce) {
        Recompute();
    } else {
        runtime.ApplyLevels();  // a random pattern stays as it is
    }
}

void CColorEffectWnd::SetPosition(int frame, int offset) {
    wantedPosition = {frame, offset};
}

int CColorEffectWnd::Tick(int elapsedMs) {
    // Read at each tick, so a moved speed slider acts from the next one on. Where it is null, the
    // player keeps the time that the subclass gave it.
    if (const int *frameTime = FrameTime()) {
        player.frameTime = *frameTime;
        player.blends = Colors().blendsFrames;
    }
    const bool writes = GetOptions()->dmxEditOutput;
    if (Effect().Matrix()) {
        player.Step(writes, elapsedMs);
    } else {
        player.CTrichroEffectManager::Step(writes, elapsedMs);
    }
    if (preview) {
        preview->update();
    }
    return -1;
}

// --- Controls that several kinds have

CEffectSlider *CColorEffectWnd::NewSpeedSlider(int fastest) {
    // Speed and frame time run against each other in steps of 40 ms. With `fastest` 25, a time of
    // 120 ms gives 26 - 3 = 23, and speed 23 gives (26 - 23) * 40 = 120 ms back.
    return NewSlider(Text::Speed, Icon32::Speed, {1, fastest}, fastest + 1 - *FrameTime() / kShortestFrameMs,
                     [this, fastest](int speed) { SetFrameTime((fastest + 1 - speed) * kShortestFrameMs); });
}

// Needs no new frames: they stay the same, only the length changes with their time.
void CColorEffectWnd::SetFrameTime(int ms) {
    *FrameTime() = ms;
    Effect().modified = true;
    ShowLength();
}

void CColorEffectWnd::SetIntensity(int percent) {
    Colors().intensity = percent;
    Effect().modified = true;
    ApplyLevels();
}

CEffectSlider *CColorEffectWnd::NewIntensitySlider() {
    return NewSlider(Text::Intensity, Icon32::Intensity, {1, 100}, Colors().intensity,
                     [this](int percent) { SetIntensity(percent); });
}

CEffectSlider *CColorEffectWnd::NewSaturationSlider() {
    return NewSlider(Text::Saturation, Icon32::Saturation, {0, 100}, Colors().saturation, [this](int percent) {
        Colors().saturation = percent;
        Effect().modified = true;
        ApplyLevels();
    });
}

QWidget *CColorEffectWnd::NewPreviewBox() {
    preview = new CEffectPreview(runtime, player, this);
    return NewEffectBox(Text::Preview, NewEffectRow({preview}));
}

// --- The colours

CColorChooser *CColorEffectWnd::NewChooser(const QVector<Rgbw *> &colors, int used) {
    // Item i of the chooser stands for pointer i. The colours must stay where they are in memory
    // for as long as the chooser is used.
    chosenColors = colors;
    chooser = new CColorChooser(false, colors.size(), used, this);
    for (int i = 0; i < colors.size(); ++i) {
        chooser->SetColor(i, *colors[i]);
    }
    connect(chooser, &CColorChooser::selChanged, this, [this](int i) { ShowInColorControl(*chosenColors[i]); });
    return chooser;
}

void CColorEffectWnd::ShowInColorControl(const Rgbw &color) {
    if (CPresetsWindow *presets = GetMainWnd().Windows().presets) {
        presets->ShowEffectColor(color);
    }
}

void CColorEffectWnd::ColorControlChanged(bool hasWhite) {
    if (chooser) {
        chooser->SetWhiteEnabled(hasWhite);
        // With several colours chosen, the first is shown.
        ShowInColorControl(*chosenColors[chooser->Selection().first()]);
    }
}

void CColorEffectWnd::EffectColorChanged(const Rgbw &color) {
    if (!chooser) {
        return;
    }
    chooser->SetSelectedColor(color);
    for (const int i : chooser->Selection()) {
        *chosenColors[i] = color;
    }
    Changed();
}

void CColorEffectWnd::WhiteModeChanged(int) {
    ApplyLevels();
}
