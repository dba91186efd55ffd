#pragma once

#include <QDialog>

class CBeatFrequencyCtrl;
class CBeatViewerCtrl;
class CSoundLevelCtrl;

/// Where the beat clock shows what it does: in its window while that is open, else in the tool bar.
struct BeatControls {
    CSoundLevelCtrl *meter = nullptr;
    CBeatViewerCtrl *light = nullptr;
    CBeatFrequencyCtrl *tempo = nullptr;
};

/// The window of the beat clock, as the clock speaks to it. It also exists hidden, since triggers tap and beat too.
class CBeatWindow : public QDialog {
    Q_OBJECT

public:
    using QDialog::QDialog;

    virtual void Refresh() = 0;                 // shows the settings
    virtual void MoveTempoSlider(int bpm) = 0;  // within its range, unless the user holds it
    virtual void OnManualBeat() = 0;            // one tap of the tempo
    virtual void OnPressBeat() = 0;             // one beat

    BeatControls controls;  // its own; filled by the constructor

signals:
    void closed();
};
