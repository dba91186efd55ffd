#pragma once

#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/windows/presets/preset_mode_ctrl.h"

class CSliderTriggerCtrl;
class CTriggerSet;
class QHBoxLayout;

/// The preset triggers that turn a fader.
struct TriggerPlace {
    int channelType = 0;
    int index = 0;           ///< among the controls of that type
    bool isEditable = true;  ///< else the fader only sends its levels there, and hears none
};

/// A preset trigger fired.
struct PresetTurn {
    bool fine = false;
    int channelType = 0, index = 0;
    int value = 0;
    bool toggles = false;  ///< to 0 when the fader has the value already
};

/// One channel in a preset control: its slider, that of its fine half, the button of its triggers and that of its
/// state. It changes nothing in the show; its owner does.
class CPresetFader : public QWidget {
    Q_OBJECT

public:
    static constexpr int kSpacing = 2;

    /// Without a fine caption there is no fine slider. It is hidden at first.
    CPresetFader(const QString &caption, const QString &fineCaption, const TriggerPlace &place,
                 QWidget *parent = nullptr);

    /// At the left of the sliders, above the buttons.
    void AddBeside(QWidget *widget);
    /// A CProSlider::ColumnColor or a QColor.
    template <class Color>
    void SetColor(const Color &color) {
        slider->SetColumnColor(color);
        if (fineSlider) {
            fineSlider->SetColumnColor(color);
        }
    }
    void SetFineShown(bool on);
    void SetSliderEnabled(bool on);
    /// An effect drives the channel: its sliders stay at 0 and can't be used.
    void SetLocked(bool on);
    bool IsLocked() const { return isLocked; }

    bool HasFine() const { return fineSlider != nullptr; }
    quint8 Level() const { return quint8(slider->Value()); }
    quint8 Fine() const { return fineSlider ? quint8(fineSlider->Value()) : quint8(0); }
    PresetState State() const { return mode->State(); }

    // None of these gives a signal.
    void ShowLevel(int level, int minimum = 0, int maximum = 255);
    void ShowFine(int fine);
    void ShowState(PresetState state) { mode->SetState(state); }
    /// Takes the state that a channel has once it was set, unless an effect drives it.
    void ShowEdited();
    void ShowTriggerMarks();
    bool Hears(const PresetTurn &turn) const;
    void ShowTurn(const PresetTurn &turn);

    // Feedback for controllers.
    void Send(bool fine, int value) const;
    void SendLevel(int level) const { Send(false, level); }
    void SendFine() const;
    void SendBoth() const;

signals:
    void levelMoved();
    void fineMoved();
    void modeChanged(bool on);

private:
    const CTriggerSet *FindTriggers(bool fine) const;
    void OnTriggerPressed();
    void EditTriggers(bool fine);
    void EnableSliders();

    const TriggerPlace place;
    bool isSliderEnabled = true, isLocked = false;
    CProSlider *slider;
    CProSlider *fineSlider = nullptr;
    CSliderTriggerCtrl *triggerButton;
    CPresetModeCtrl *mode;
    QHBoxLayout *sliderRow;
};
