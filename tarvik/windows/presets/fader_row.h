#pragma once

#include "tarvik/windows/presets/preset_fader.h"

/// Faders of channels that belong together, side by side, with one more button below them that shows the state of all
/// and switches all.
class CFaderRow : public QWidget {
    Q_OBJECT

public:
    /// In place of a fader's number.
    static constexpr int kAll = -1;

    explicit CFaderRow(QWidget *parent);

    void AddFader(CPresetFader *fader);
    const QVector<CPresetFader *> &Faders() const { return faders; }

    void SetFineShown(bool on);
    /// By fader. The marks of the triggers follow too.
    void ShowStates(const QVector<PresetState> &states);
    void ShowEdited(int faderOrAll);
    virtual void SendFeedback() const;

signals:
    void moved(int fader, bool fine);
    void modeChanged(int faderOrAll, bool on);

private:
    void ShowCommonState();
    void OnCommonModeChanged(bool on);

    QVector<CPresetFader *> faders;
    QHBoxLayout *row;
    CPresetModeCtrl *commonMode;
};
