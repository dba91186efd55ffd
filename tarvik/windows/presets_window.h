#pragma once

#include "common/base/color_math.h"
#include "tarvik/windows/levels_window.h"

/// An effect editor that takes its colours from the colour control of the presets window.
class EffectColorEditor {
public:
    virtual ~EffectColorEditor() = default;

    /// A control serves the editor from now on, or the same one after the selection changed: answer with
    /// CPresetsWindow::ShowEffectColor.
    virtual void ColorControlChanged(bool hasWhite) = 0;
    /// The user chose it. Always red, green and blue, whatever the fixtures mix.
    virtual void EffectColorChanged(const Rgbw &color) = 0;
    /// 0: white is set by hand; else a WhiteMode.
    virtual void WhiteModeChanged(int mode) = 0;
};

/// The window with the presets of the selected fixtures, as the rest of the desk speaks to it.
class CPresetsWindow : public CLevelsWindow {
public:
    /// Deletes all controls, which point into profiles: call it before a profile goes or changes its channels. The next
    /// change of the selection, or UpdatePresets, builds them anew.
    virtual void Clear() = 0;
    /// Shows the controls that fit the selection. View::Selection does the same.
    virtual void UpdatePresets() = 0;
    /// No drawing tool is chosen any more; the fixtures window hears of that as of any other choice.
    virtual void ClearDrawModes() = 0;
    /// A trigger turns a control. With `toggles` it goes to 0 when it has the value already.
    virtual void TurnPreset(bool fine, int channelType, int index, int value, bool toggles) = 0;

    /// The editor hears of the first colour control, until null takes its place. Where the selection has none, the
    /// window shows one of its own for as long.
    virtual void SetColorEditor(EffectColorEditor *editor) = 0;
    /// Into the editor's control; the editor hears nothing back. A control that is picking goes back to its former
    /// drawing tool instead.
    virtual void ShowEffectColor(const Rgbw &color) = 0;
};
