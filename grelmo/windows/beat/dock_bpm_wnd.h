#pragma once

#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/beat/beat_control.h"
#include "grelmo/windows/mapper_window.h"

class CBeatFrequencyCtrl;
class CMidiInManager;
class CSoundLevelCtrl;

/// The dock of the beat: its switch, level, light and tempo in the title bar, and the choice of its source below.
class CDockBPMWnd : public OLDockWidget, public CMapperWindow {
public:
    CDockBPMWnd(CMidiInManager &midi, QWidget *parent);

    void OptionsChanged() override { beats.ApplyBpmMode(); }
    void AdvanceTime(int elapsedMs) override { beats.Tick(elapsedMs); }
    void ProcessTrigger(const TriggerEvent &event) override { beats.ProcessTrigger(event); }
    void ExternalBeat(int source) override { beats.detector.ExternalBeat(source); }

    CBeatControl beats;

private:
    QWidget *NewDisplays();
    void ShowOptions(bool on);
    void ShowMode();
    void ShowTempo(int bpm);

    QAction *onOffAction, *optionsAction;
    QWidget *options;
    CSoundLevelCtrl *level;
    CBeatFrequencyCtrl *tempo;
};
