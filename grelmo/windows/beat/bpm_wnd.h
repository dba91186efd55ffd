/*
 * Declares a window that works on one beat control, which it keeps by reference and which must
 * outlive the window's use of it.
 */
#pragma once

#include <QWidget>

class CBeatControl;
class CBPMButton;
class CHSlider;
class CMidiInManager;
class QButtonGroup;
class QComboBox;
class QLayout;
class QStackedWidget;

/// Chooses where beats come from, and shows the controls of that source.
class CBPMWnd : public QWidget {
public:
    CBPMWnd(CBeatControl &beats, CMidiInManager &midi, QWidget *parent = nullptr);

private:
    QLayout *NewSources();
    QWidget *NewSoundPage();
    QWidget *NewSpectrum();
    QWidget *NewManualPage();
    QWidget *NewMidiPage(CMidiInManager &midi);
    void UpdateMode();

    CBeatControl &beats;
    QButtonGroup *sources;  // by BpmMode
    QStackedWidget *pages;
    // Null until NewSoundPage has run; UpdateMode uses this and the two rows without a check.
    QComboBox *devices = nullptr;
    QWidget *levelRow = nullptr, *spectrumRow = nullptr;
    CHSlider *level, *tempo;
    CBPMButton *tap;
};
