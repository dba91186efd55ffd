#pragma once

#include <QObject>
#include <QVector>
#include <functional>

#include "tarvik/windows/beat_window.h"
#include "tarvik/windows/main_wnd.h"

class CBeatDetector;
class CMainActions;
class QAction;

/// Beats step the scenes that follow them. They come from the sound input, from a tempo or from the user.
class CBeatClock : public QObject, public BeatClock {
    Q_OBJECT

public:
    CBeatClock(CBeatDetector &detector, CMainActions &actions, QWidget &window);

    /// Without it the tool bar shows the clock, and nobody can tap.
    std::function<CBeatWindow *(QWidget *parent)> makeWindow;

    void Start();  // before all others: as the settings say; adds its controls to the tool bar
    void Tick(int elapsedMs);

    void OnNewBeat() override;
    void Tap() override;
    void PressBeat() override;
    void ApplyBpmMode() override;
    void ApplyBpm(bool moveSlider) override;
    void OnThresholdChanged(qreal level) override;
    void OnGainChanged(int gain) override;

    void OnBpm();  // on or off
    /// Opens it if it was open. Only over a main window that shows: else it would lie behind it.
    void RestoreWindow();
    void OnBPMWnd();  // opens the window
    void CloseBPMWnd();
    void RefreshWindow();     // the settings were changed elsewhere
    void StorePlace() const;  // the program closes; an open window opens again with the next start

private:
    void AddToToolBar();
    CBeatWindow *Window();  // made hidden when it is needed first
    const BeatControls &Shown() const;
    void OnTempoTyped(int bpm);
    void ShowLevel(qreal level);
    void ShowControls();  // those of the tool bar, or of the window
    void ShowTempo();

    CBeatDetector &detector;
    CMainActions &actions;
    QWidget &window;
    CBeatWindow *beatWindow = nullptr;  // of the main window
    BeatControls toolBar;
    QVector<QAction *> toolBarActions;
    double periodMs = 1000;  // of the tempo
    int beatCount = 0;
    double elapsedMs = 0;
};
