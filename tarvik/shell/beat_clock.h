#pragma once

#include <QObject>

#include "tarvik/windows/main_wnd.h"

class CBeatDetector;
class CBPMWnd;
class CMainActions;

/// Beats step the scenes that follow them. They come from the sound input, from a tempo or from the user.
class CBeatClock : public QObject, public BeatClock {
    Q_OBJECT

public:
    CBeatClock(CBeatDetector &detector, CMainActions &actions, QWidget &window);

    void Start();  // as the settings say; adds its controls to the tool bar
    void Tick(int elapsedMs);

    void OnNewBeat() override;
    void ApplyBpmMode() override;
    void ApplyBpm(bool moveSlider) override;
    void OnThresholdChanged(qreal level) override;

    void OnBpm();     // on or off
    void OnBPMWnd();  // opens the window
    void CloseBPMWnd();
    CBPMWnd &Window();  // made hidden when a tap needs it

private:
    void RefreshSoundLevel(qreal level);

    CBeatDetector &detector;
    CMainActions &actions;
    QWidget &window;
    CBPMWnd *bpmWindow = nullptr;
    int beatCount = 0, tempoTimeMs = 0;
};
