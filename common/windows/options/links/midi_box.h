#pragma once

#include "common/widgets/form.h"

class CMidiInManager;
class CMidiOutManager;
class CMidiPortsWnd;

/// Where the program's settings keep what is done with MIDI time code.
struct TimeCodeChoices {
    bool &in;
    bool &out;
    int &rate;  ///< 0, 1, 2 for 24, 25, 30 frames a second
};

/// Which MIDI ports are open, and the time code.
class CMidiBox : public QGroupBox {
public:
    /// Without `help` there are no help buttons.
    CMidiBox(CMidiInManager &midiIn, CMidiOutManager &midiOut, const TimeCodeChoices &timeCode,
             const std::function<void()> &help = {});

    /// Also tells the user of the ports that can't be opened.
    void Apply();

private:
    void AddHeadButtons(CMidiPortsWnd *ports, const std::function<void()> &help);
    void RefreshMidi();

    CMidiInManager &midiIn;
    CMidiOutManager &midiOut;
    const TimeCodeChoices timeCode;
    CMidiPortsWnd *inputs;
    CMidiPortsWnd *outputs;
    QCheckBox *timeCodeIn;
    QCheckBox *timeCodeOut;
    QComboBox *rates;
};
