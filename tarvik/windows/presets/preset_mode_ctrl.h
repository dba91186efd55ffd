#pragma once

#include <QWidget>
#include <optional>

/// Whether channels belong to what is being edited.
enum class PresetState {
    On,  ///< to the scene or mask
    Off,
    Mixed,  ///< some do
    Live,
    Effect  ///< the edited effect drives them
};

/// The state that a channel has once it was set by hand.
PresetState GetStateAfterEdit();

/// The one state of several channels.
class CCommonState {
public:
    void Add(PresetState state) { common = !common || *common == state ? state : PresetState::Mixed; }
    PresetState Get() const { return common.value_or(PresetState::Off); }

private:
    std::optional<PresetState> common;
};

/// Shows a PresetState; a press takes the channels into the edit or out of it.
class CPresetModeCtrl : public QWidget {
    Q_OBJECT

public:
    explicit CPresetModeCtrl(QWidget *parent = nullptr);

    PresetState State() const { return state; }
    void SetState(PresetState newState);  ///< without a signal

signals:
    void modeChanged(bool on);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    PresetState state = PresetState::Off;
};
