#pragma once

#include <QElapsedTimer>

#include "tarvik/windows/beat_window.h"

class CHSlider;
class CTriggerSet;
class CVNSlider;
class QPushButton;
class QRadioButton;

/// The window of the beat clock: where beats come from, and their tempo.
class CBPMWnd : public CBeatWindow {
    Q_OBJECT

public:
    explicit CBPMWnd(QWidget *parent = nullptr);

    void Refresh() override;
    void MoveTempoSlider(int bpm) override;
    void OnManualBeat() override;
    void OnPressBeat() override;

protected:
    void reject() override { close(); }  ///< Escape must tell the clock too
    void closeEvent(QCloseEvent *event) override;

private:
    void BuildLayout();
    void Retranslate();
    void ChooseSource(int mode);
    void EnableManualControls();
    void OnBPMOnOff();
    void SetTempo(int bpm, bool moveSlider);
    void ShowState();

    QRadioButton *sources[3];  // automatic, threshold, manual
    CVNSlider *gainSlider;
    CHSlider *tempoSlider;
    QPushButton *tapButton, *beatButton, *onOffButton;

    int tapCount = 0;
    QElapsedTimer tapTimer, sinceTap;
};
