#pragma once

#include "common/windows/options/options_frame.h"
#include "tarvik/windows/main_wnd.h"

/// The one place where the desk's settings are edited.
class COptionsDlg : public COptionsFrame {
public:
    enum Row { General, Devices, AudioMidi, ArtNet, Network, Commands, Lock };

    COptionsDlg(const DeskEngine &engine, int firstRow, QWidget *parent = nullptr);

    void RefreshBpmButton();  // a trigger has switched the beat clock
};
